#include "Vq/Ui/Game/Merchant/VnPage.h"

#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Item/ItemType.h"
#include "Vq/Protocol/CharMerchantCodes.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

enum : uint32_t { GOLD_LABEL = 0x1000, GOLD };  // child codes above those of the pages

}  // namespace

// Building

void CVnPage::OnFrameCreate(const VnServiceParam& offer) {
    m_service = offer.service;
    Build(offer);
    m_isBuilt = true;
    FrameRegisterMsg(m_frame, UI_MSG_VENDOR_TRANSACT_DONE, UI_MSG_VENDOR_TRANSACT_FAILED,
                     UI_MSG_GOLD_CHANGED);
    Refresh();
}

void CVnPage::AddHelp(TextId text) const { AddMarkup(HELP, text, {.name = u"TxtHelp"}); }

void CVnPage::AddPurse() const {
    AddText(
        GOLD_LABEL, TEXT_VN_GOLD,
        {.color = UI_COLOR_GOLD, .styles = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_RIGHT, .name = u"TxtGold"});
    Create(GOLD, GmGoldProc(), GOLD_STYLE_CARRIED | GOLD_STYLE_NO_DRAG, u"GoldInv");
}

void CVnPage::AddList(CGmListMaker makeRow, uint32_t styles) const {
    const FrameId list = Create(LIST, UiCtlViewProc({styles, GmCtlGroupListProc({std::move(makeRow)})}),
                                CTL_VIEW_STYLE_SCROLL_ON_RIGHT, u"ListItems");
    FrameAddClass(list, UiCtlPanelProc());
    GmCtlGroupListRefreshOn(list, UI_MSG_ITEM_DELETED);
}

void CVnPage::AddInventory(const VnPlayerInventory& inventory) const {
    Create(LIST, VnPlayerInventoryProc(inventory), 0, u"PlayerInventory");
}

void CVnPage::AddDetail(const FrameRecipe& recipe, std::u16string_view name) const {
    Create(DETAIL, recipe, VN_DETAIL_STYLE | FRAME_STYLE_HIDDEN, name);
}

void CVnPage::AddButtons(const VnAction& action) {
    m_action = action;
    AddButton(ACT, action.caption, {FRAME_STYLE_DISABLED, action.name});
    AddExit();
}
void CVnPage::AddExit() const { AddButton(EXIT, TEXT_VN_EXIT, {.name = u"BtnExit"}); }

void CVnPage::PlaceList(CFrameMargins& margins, float detailHeight, float leastListHeight) const {
    const bool hasRoom = margins.GetRect().Height() >= detailHeight + DETAIL_GAP + leastListHeight;
    if (Child(DETAIL)) FrameShow(Child(DETAIL), hasRoom && m_chosen);
    if (Child(DETAIL) && hasRoom) {
        margins.PlaceBottomRow(Child(DETAIL), {.height = FrameExactly(detailHeight)});
        margins.Shrink(DETAIL_GAP, FRAME_MARGINS_BOTTOM);
    }
    margins.Place(Child(LIST), FRAME_MARGINS_FILL);
}

// Choosing and pressing

void CVnPage::OnFrameNotify(FrameNotifyMsg& notify) {
    notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL, [&](TArray<GmCtlGroup>& groups) { List(groups); });
    for (const auto* selection : {&CTL_FRAMELIST_NOTIFY_SELECTED, &CTL_FRAMELIST_NOTIFY_DESELECTED})
        notify.On(LIST, *selection, [&] { Choose(); });
    notify.On(LIST, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& row) {
        row.On(row.childCode, GM_CTL_ROW_NOTIFY_ACTIVATED, [&] {
            if (!m_action.ignoresRows) Press();
        });
    });
    notify.On(DETAIL, VN_DETAIL_NOTIFY_CHANGED, [&] { Refresh(); });
    notify.On(ACT, CTL_BTN_NOTIFY_CLICKED, [&] { Press(); });
    notify.On(EXIT, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, VN_PAGE_NOTIFY_CLOSE); });
    notify.On(QUESTION, DLG_MSG_NOTIFY_YES, [&] { Confirm(); });
    OnPageNotify(notify);
}

void CVnPage::Choose() {
    const uint32_t chosen = CtlFrameListGetSelection(Child(LIST)).value_or(0);
    if (std::exchange(m_chosen, chosen) == chosen) return;
    FrameDestroy(Child(QUESTION));  // the next entry may have the same name
    if (const FrameId detail = Child(DETAIL)) {
        FrameSendMsg(detail, VN_DETAIL_MSG_SHOW, chosen);
        FrameShow(detail, chosen);
        FrameInvalidateLayout(m_frame);
    }
    OnChosen();
    Refresh();
}

void CVnPage::Press() {
    if (!CanPress()) return;
    m_question = CodedString(GetQuestion());
    m_question.IsEmpty() ? Confirm() : Ask(m_question);
}

void CVnPage::Ask(CodedView question) const { UiQuestionShow(m_frame, QUESTION, question); }

void CVnPage::Confirm() {
    if (!CanPress()) return;
    Send([&] { return Act(); });
}

void CVnPage::Refresh() {
    if (!m_isBuilt) return;
    if (Child(ACT)) FrameEnable(Child(ACT), CanPress());
    if (Child(QUESTION) && !(CanPress() && GetQuestion() == m_question)) FrameDestroy(Child(QUESTION));
    ShowState();
}

// Sending and waiting

void CVnPage::Send(const std::function<bool()>& send) {
    ++m_sentCount;
    m_request.Begin();
    if (!send()) Settle();
}

void CVnPage::Settle() {
    if (!m_sentCount) return;
    if (--m_sentCount)
        Refresh();
    else
        m_request.End();
}

void CVnPage::Forget() {
    if (!m_sentCount) return;
    ++m_forgottenCount;
    Settle();
}

void CVnPage::Succeed() {
    UiPlaySound(m_action.doneSound);
    Settle();
    OnDone();
}

// A request also ends by itself, after a time-out or a cut line. Then no answer will come for any that was
// sent.
void CVnPage::OnRequest() {
    if (!m_request.IsWaiting()) {
        if (std::exchange(m_sentCount, 0)) {
            m_forgottenCount = 0;
            OnUnanswered();
        }
        const CodedView refusal = m_request.GetRefusal();
        if (refusal != TextEncodeId(TEXT_ID_EMPTY)) ShowRefusal(refusal);
    }
    Refresh();
}

CodedView CVnPage::GetRefusal(uint32_t error) const {
    return TextEncodeId(VnGetTransactionErrorText(m_service, error));
}
void CVnPage::ShowRefusal(CodedView why) const { UiMsgBoxCreate(m_frame, REFUSAL, why); }

void CVnPage::OnMessage(FrameMsg& msg) {
    OnPageMessage(msg);
    msg.On(UI_MSG_VENDOR_TRANSACT_DONE, [&](ECharTransaction service) {
        if (service == m_service && IsDealing()) Succeed();
    });
    msg.On(UI_MSG_VENDOR_TRANSACT_FAILED, [&](const UiMerchantFailure& failure) {
        if (failure.service != m_service || TakeForgotten() || !IsWaiting()) return;
        ShowRefusal(GetRefusal(failure.error));
        Settle();
        OnRefused(failure.error);
    });
    if (msg.IsBroadcast()) Refresh();
}

TextId VnGetTransactionErrorText(ECharTransaction service, uint32_t error) {
    switch (error) {
        case CHAR_TRANSACT_ERROR_NAME_TAKEN: return TEXT_VN_ERROR_NAME_TAKEN;
        case CHAR_TRANSACT_ERROR_REFUSED:
            return service == CHAR_TRANSACTION_ACCT_NAME_SET    ? TEXT_VN_ERROR_NAME
                   : service == CHAR_TRANSACTION_GUILD_REGISTER ? TEXT_VN_ERROR_GUILD
                                                                : TEXT_VN_ERROR_REFUSED;
        case CHAR_TRANSACT_ERROR_GOLD: return TEXT_VN_ERROR_GOLD;
        case CHAR_TRANSACT_ERROR_TOO_RICH: return TEXT_VN_ERROR_TOO_RICH;
        case CHAR_TRANSACT_ERROR_ROOM: return TEXT_VN_ERROR_ROOM;
        case CHAR_TRANSACT_ERROR_ITEM_GONE: return TEXT_VN_ERROR_ITEM_GONE;
        case CHAR_TRANSACT_ERROR_BOUND: return TEXT_VN_ERROR_BOUND;
        case CHAR_TRANSACT_ERROR_MATERIALS: return TEXT_VN_ERROR_MATERIALS;
        case CHAR_TRANSACT_ERROR_SOLD_OUT: return TEXT_VN_ERROR_SOLD_OUT;
        case CHAR_TRANSACT_ERROR_UNWANTED: return TEXT_VN_ERROR_UNWANTED;
        case CHAR_TRANSACT_ERROR_GUILD_TAG: return TEXT_VN_ERROR_GUILD_TAG;
        case CHAR_TRANSACT_ERROR_SKILL_POINTS: return TEXT_VN_ERROR_SKILL_POINTS;
        case CHAR_TRANSACT_ERROR_DISTANCE: return TEXT_VN_ERROR_DISTANCE;
        case CHAR_TRANSACT_ERROR_FACTION: return TEXT_VN_ERROR_FACTION;
        case CHAR_TRANSACT_ERROR_RANK: return TEXT_VN_ERROR_RANK;
        default: return TEXT_VN_ERROR_REFUSED;
    }
}
