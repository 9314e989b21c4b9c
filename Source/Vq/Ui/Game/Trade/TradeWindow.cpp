// The window of a trade: first the question whether the player wants to trade, then both offers. It shows the
// trade client's state, and makes every change through it.
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Fnt/GrFont.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Trade/Cli/TradeCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/ItemParts/GmGoldEdit.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Game/Trade/Assets.h"
#include "Vq/Ui/Game/Trade/GmTrade.h"
#include "Vq/Ui/Game/Trade/TradeCart.h"
#include "Vq/Ui/Game/Trade/TradeText.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

bool Contains(const TradeOffer& offer, ItemId item) {
    return std::ranges::find(offer.items, item, &TradeItem::item) != offer.items.end();
}

class CTradeWindow final : public CUiPanel {
    enum : uint32_t {
        MODIFY,
        CANCEL,
        ACCEPT,
        PARTNER_TITLE,
        PARTNER_STATUS,
        PARTNER_WARNING,
        OWN_TITLE,
        PARTNER_CART,
        OWN_CART,
        PARTNER_GOLD,
        OWN_GOLD,
        QUESTION,
        PROMPT,
        DECLINE,
        VIEW
    };

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(const UiTradeStart& trade) {
        m_partner = trade.partner;
        // The partner's name is kept, since he may have left by the time that it is last shown.
        const CodedView name = CharCliPlayerGetName(m_partner);
        m_partnerName = name.IsEmpty() ? TextEncodeId(TEXT_ID_UNKNOWN) : name;
        FrameSetTitle(m_frame, TextEncodeId(TEXT_TRADE_WITH, m_partnerName));
        FrameRegisterMsg(m_frame, UI_MSG_TRADE_CLOSED, UI_MSG_TRADE_COMPLETED, UI_MSG_TRADE_PARTNER_OFFERED,
                         UI_MSG_TRADE_PARTNER_NOTICE, UI_MSG_TRADE_PARTNER_CHANGED,
                         UI_MSG_TRADE_BOTH_ACCEPTED, UI_MSG_TRADE_STATUS, UI_MSG_TRADE_REQUEST_FAILED,
                         UI_MSG_TRADE_REQUEST_DONE);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_CHANGED, UI_MSG_ITEM_DELETED);
        trade.wasAsked ? BuildPrompt() : Build();
    }
    void OnFrameDestroy() override { TradeCliSetPartnerName({}); }

    // The window closes only when the server has confirmed the end of the trade.
    void OnFrameClose(bool& refuse) override {
        if (!TradeCliIsOpen()) return;
        refuse = true;
        Send(TradeCliCancel);
    }

    void OnMessage(FrameMsg& msg) override {
        // The window doesn't take the focus when it comes to the front: the player may be typing elsewhere.
        msg.On(FRAME_MSG_ACTIVATE, [&] { Stop(); });
        msg.On(TRADE_MSG_ACCEPT_PROMPT, [&] { View(); });
        msg.On(TRADE_MSG_IS_TRADING, [&](bool& isTrading) { isTrading = IsTrading(); });
        msg.On(TRADE_MSG_GET_PARTNER, [&](uint32_t& partner) { partner = m_partner; });
        OnTradeNews(msg);
        OnItemNews(msg);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const uint32_t button : {CANCEL, DECLINE})
            notify.On(button, CTL_BTN_NOTIFY_CLICKED, [&] { FrameClose(m_frame); });
        notify.On(VIEW, CTL_BTN_NOTIFY_CLICKED, [&] { View(); });
        notify.On(MODIFY, CTL_BTN_NOTIFY_CLICKED, [&] { Modify(); });
        notify.On(ACCEPT, CTL_BTN_NOTIFY_CLICKED, [&] { AskBeforeAccepting(); });
        notify.On(QUESTION, DLG_MSG_NOTIFY_YES, [&] {
            if (CanAccept()) Send(TradeCliAccept);
        });
        notify.On(OWN_CART, TRADE_CART_NOTIFY_PUT_IN, [&](const TradeItem& item) {
            if (!CanCompose()) return;
            m_added = item;
            Send([&] { return TradeCliOfferItem(item.item, item.quantity); });
        });
        notify.On(OWN_CART, TRADE_CART_NOTIFY_TAKEN_OUT, [&](ItemId item) { Revoke(item); });
        notify.On(OWN_GOLD, GOLD_EDIT_NOTIFY_CHANGED, [&](uint32_t gold) {
            if (GetState() > TRADE_STATE_COMPOSING && gold < TradeCliGetPlayerOffer().gold) Revoke(GOLD);
        });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float promptWidth = 300;
        float width = -GetGap();  // one gap less than buttons
        for (const uint32_t button : {CANCEL, MODIFY, ACCEPT, DECLINE, VIEW})
            if (const FrameId frame = Child(button))
                width += std::max(FrameMeasureUnbounded(frame).x, LEAST_BUTTON) + GetGap();
        width = std::max(width, IsTrading() ? FrameMeasureUnbounded(Child(OWN_CART)).x : promptWidth);
        CUiPanel::OnFrameMeasure({width, available.y}, desired);
        desired.x = width;
    }
    void Arrange(CFrameMargins& margins) override {
        const float gap = GetGap();
        const auto addGap = [&] { margins.Shrink(gap, FRAME_MARGINS_TOP); };
        if (!IsTrading()) {
            margins.PlaceRow(Child(PROMPT));
            addGap();
            UiCtlBtnPlaceRow(margins, {Child(DECLINE), Child(VIEW)}, gap, FrameAtLeast(LEAST_BUTTON));
            return;
        }
        if (FrameIsShown(Child(PARTNER_STATUS))) {
            margins.PlaceRow(Child(PARTNER_STATUS));
            addGap();
        }
        if (FrameIsShown(Child(PARTNER_CART))) {
            constexpr float leastCoin = 14;
            ArrangeTitle(margins, PARTNER_TITLE, PARTNER_GOLD, leastCoin);
            addGap();
            CFrameMargins cover = margins;
            const float height = margins.PlaceRow(Child(PARTNER_CART)).Height();
            if (!margins.IsMeasuring())
                cover.Place(Child(PARTNER_WARNING), FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X,
                            {.height = FrameExactly(height)});
            addGap();
        }
        ArrangeTitle(margins, OWN_TITLE, OWN_GOLD, FrameMeasureUnbounded(Child(OWN_GOLD)).y);
        addGap();
        margins.PlaceRow(Child(OWN_CART));
        addGap();
        UiCtlBtnPlaceRow(margins, {Child(CANCEL), Child(MODIFY), Child(ACCEPT)}, gap,
                         FrameAtLeast(LEAST_BUTTON));
    }

private:
    static constexpr ItemId GOLD = 0;  // stands for gold in m_revokeQueue
    static constexpr float LEAST_BUTTON = 100;
    float GetGap() const { return FrameGetFontHeight(m_frame) / 2; }

    static ETradeState GetState() { return TradeCliGetStatus().state; }
    static bool CanCompose() { return !TradeCliIsRequestPending() && GetState() == TRADE_STATE_COMPOSING; }
    static bool CanAccept() {
        return !TradeCliIsRequestPending() && GetState() == TRADE_STATE_OFFERED &&
               TradeCliGetStatus().hasPartnerOffered;
    }
    bool IsTrading() const { return static_cast<bool>(Child(OWN_CART)); }

    void BuildPrompt() const {
        AddText(PROMPT, TextEncodeId(TEXT_TRADE_ASKED, m_partnerName), {.name = u"TxtPrompt"});
        AddButton(VIEW, TEXT_TRADE_VIEW, {.name = u"BtnView"});
        AddButton(DECLINE, TEXT_TRADE_DECLINE, {.name = u"BtnDecline"});
    }

    void Build() {
        TradeCliSetPartnerName(CharCliPlayerGetCharName(m_partner));
        AddText(PARTNER_TITLE, TextEncodeId(TEXT_TRADE_PARTNER_OFFERS, m_partnerName),
                {.styles = CTLTEXT_STYLE_VCENTER, .name = u"TxtPartnerOffer"});
        Create(PARTNER_GOLD, GmGoldProc(), FRAME_STYLE_MEASURED | GOLD_STYLE_SINGLE, u"GoldPartner");
        Create(PARTNER_CART, TradeCartProc(), FRAME_STYLE_MEASURED | TRADE_CART_STYLE_READ_ONLY,
               u"CartPartner");
        constexpr uint32_t inTheMiddle = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_CENTER;
        FrameAddClass(
            AddText(PARTNER_STATUS, TEXT_ID_EMPTY, {.styles = inTheMiddle, .name = u"TxtPartnerModifying"}),
            UiCtlTipProc());
        const FrameId warning =
            Create(PARTNER_WARNING, UiCtlTextShyProc(TextEncodeId(TEXT_TRADE_WAS_CHANGED)),
                   FRAME_STYLE_MEASURED | inTheMiddle, u"TxtWarnModified");
        FrameAddClass(warning, UiCtlTipProc());
        FrameSetLayer(warning, 1);
        CtlTextSetColor(warning, UI_COLOR_ERROR);
        CtlTextSetFontFlags(warning, GR_FONT_FLAG_OUTLINE);
        UiCtlTextShyWatch(warning, PARTNER_CART);

        AddText(OWN_TITLE, TEXT_TRADE_YOU_OFFER,
                {.styles = CTLTEXT_STYLE_VCENTER, .name = u"TxtPlayerOffer"});
        const FrameId gold = Create(OWN_GOLD, GmGoldEditProc(),
                                    FRAME_STYLE_MEASURED | GOLD_EDIT_STYLE_CARRIED, u"GoldEditPlayer");
        FrameSendMsg(gold, GOLD_EDIT_MSG_SET_VALUE, TradeCliGetPlayerOffer().gold);
        Create(OWN_CART, TradeCartProc(), FRAME_STYLE_MEASURED, u"CartPlayer");
        AddButton(MODIFY, TEXT_TRADE_SUBMIT, {.name = u"BtnModify"});
        AddButton(CANCEL, TEXT_CANCEL, {.name = u"BtnCancel"});
        AddButton(ACCEPT, TEXT_ACCEPT, {.name = u"BtnAccept"});
        Refresh();
    }

    void View() {
        if (IsTrading() || TradeCliIsRequestPending()) return;
        TradeCliTakeUp();
        FrameNotify(m_frame, TRADE_NOTIFY_ACCEPTED_PROMPT);
    }

    void ArrangeTitle(CFrameMargins& margins, uint32_t title, uint32_t gold, float leastHeight) const {
        const float height = std::max(FrameMeasureUnbounded(Child(title)).y, leastHeight);
        CFrameMargins row = margins;
        row.Place(Child(gold), FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X,
                  {.height = FrameExactly(height)});
        row.Place(Child(title), FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X, {.height = FrameExactly(height)});
        margins.Shrink(height, FRAME_MARGINS_TOP);
    }

    // Changes

    void Send(const std::function<bool()>& request) {
        if (request()) Refresh();
    }

    void Modify() {
        switch (GetState()) {
            case TRADE_STATE_COMPOSING:
                return Send([&] {
                    return TradeCliSubmitOffer(FrameSendMsg(Child(OWN_GOLD), GOLD_EDIT_MSG_GET_VALUE));
                });
            case TRADE_STATE_OFFERED: return Send(TradeCliWithdrawOffer);
            case TRADE_STATE_ACCEPTED: return Send(TradeCliCancelAccept);
            default: return;
        }
    }

    void AskBeforeAccepting() {
        if (!CanAccept()) return;
        const CodedString warning = TradeFormatWarning(TradeCliGetPartnerOffer());
        if (warning.IsEmpty()) return Send(TradeCliAccept);
        UiQuestionShow(m_frame, QUESTION, warning, DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_ICON_INFO);
    }

    void Revoke(ItemId item) {
        if (GetState() == TRADE_STATE_COMPLETING) return;
        m_revokeQueue.Add(item);
        ProcessRevokeQueue();
        Refresh();
    }

    // Takes back what the player has removed, one request at a time. An offer that has been made must be
    // withdrawn first.
    void ProcessRevokeQueue() {
        if (TradeCliIsRequestPending()) return;
        // Drops entries that need no request any more: gold is named anew with the next offer, and an item
        // may have been refused.
        const auto isOffered = [&](ItemId item) {
            return item == GOLD ? GetState() > TRADE_STATE_COMPOSING
                                : Contains(TradeCliGetPlayerOffer(), item);
        };
        while (!m_revokeQueue.IsEmpty() && !isOffered(m_revokeQueue[0])) m_revokeQueue.RemoveAt(0);
        if (m_revokeQueue.IsEmpty()) return;
        switch (GetState()) {
            case TRADE_STATE_COMPOSING: m_isRevoking = TradeCliRemoveItem(m_revokeQueue[0]); break;
            case TRADE_STATE_OFFERED: m_isRevoking = TradeCliWithdrawOffer(); break;
            case TRADE_STATE_ACCEPTED: m_isRevoking = TradeCliCancelAccept(); break;
            default: m_revokeQueue.Clear(); break;
        }
    }

    // News

    void OnTradeNews(const FrameMsg& msg) {
        const auto onAnswer = [&](bool isDone) {
            // A removal that the server refuses isn't tried again.
            if (std::exchange(m_isRevoking, false) && !isDone) m_revokeQueue.RemoveAt(0);
            m_added.reset();
            ProcessRevokeQueue();
            Refresh();
        };
        msg.On(UI_MSG_TRADE_REQUEST_DONE, [&] { onAnswer(true); });
        msg.On(UI_MSG_TRADE_REQUEST_FAILED, [&] { onAnswer(false); });
        msg.On(UI_MSG_TRADE_STATUS, [&] { Refresh(); });
        msg.On(UI_MSG_TRADE_BOTH_ACCEPTED, [&] {
            if (IsTrading()) FrameSendMsg(Child(OWN_GOLD), GOLD_EDIT_MSG_FOLLOW, false);
            Refresh();
        });
        for (const auto* news : {&UI_MSG_TRADE_PARTNER_OFFERED, &UI_MSG_TRADE_PARTNER_CHANGED})
            msg.On(*news, [&] { OnOtherOffer(); });
        msg.On(UI_MSG_TRADE_PARTNER_NOTICE, [&] {
            CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_TRADE_PARTNER_ACCEPTS, m_partnerName));
        });
        msg.On(UI_MSG_TRADE_CLOSED, [&] {
            CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_TRADE_CALLED_OFF));
            End(SOUND_TRADE_CALLED_OFF);
        });
        msg.On(UI_MSG_TRADE_COMPLETED, [&] {
            const auto tell = [&](auto text, const TradeOffer& offer) {
                if (const CodedString list = TradeFormatOffer(offer); !list.IsEmpty())
                    CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(text, m_partnerName, list));
            };
            tell(TEXT_TRADE_RECEIVED, TradeCliGetPartnerOffer());
            tell(TEXT_TRADE_GIVEN, TradeCliGetPlayerOffer());
            End(SOUND_TRADE_DONE);
        });
    }

    // A question about the partner's offer closes when that changes.
    void OnOtherOffer() const {
        FrameDestroy(Child(QUESTION));
        Refresh();
    }

    void End(const FilePath& sound) {
        UiPlaySound(sound);
        if (IsTrading()) FrameNotify(m_frame, TRADE_NOTIFY_COMPLETED);
        FrameDestroy(m_frame);
    }

    // An offered item that has changed or left its bag is taken back: the partner has been shown something
    // else.
    void OnItemNews(const FrameMsg& msg) {
        const auto onGone = [&](ItemId item) {
            if (Contains(TradeCliGetPlayerOffer(), item) || (m_added && m_added->item == item))
                Revoke(item);
            else if (Contains(TradeCliGetPartnerOffer(), item))
                OnOtherOffer();
        };
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) { onGone(gone.item); });
        msg.On(UI_MSG_ITEM_DELETED, onGone);
        msg.On(UI_MSG_ITEM_CHANGED, onGone);
    }

    // Appearance

    void Refresh() const {
        const bool isWaiting = TradeCliIsRequestPending();
        if (!IsTrading()) {
            for (const uint32_t button : {VIEW, DECLINE}) FrameEnable(Child(button), !isWaiting);
            return;
        }
        ShowPartner(TradeCliGetStatus());
        FrameSendMsg(Child(OWN_CART), TRADE_CART_MSG_SHOW, GetOwnItems());
        FrameSendMsg(Child(OWN_CART), TRADE_CART_MSG_LOCK, !CanCompose());
        FrameEnable(Child(OWN_GOLD), CanCompose());
        CtlBtnSetCodedText(Child(MODIFY), TextEncodeId(GetState() < TRADE_STATE_OFFERED ? TEXT_TRADE_SUBMIT
                                                                                        : TEXT_TRADE_CHANGE));
        for (const uint32_t button : {MODIFY, CANCEL}) FrameEnable(Child(button), !isWaiting);
        FrameEnable(Child(ACCEPT), CanAccept());
        if (!CanAccept()) FrameDestroy(Child(QUESTION));
    }

    void ShowPartner(const TradeStatus& status) const {
        for (const uint32_t child : {PARTNER_TITLE, PARTNER_GOLD, PARTNER_CART})
            FrameShow(Child(child), status.hasPartnerOffered);
        FrameShow(Child(PARTNER_WARNING), status.hasPartnerOffered && status.hasPartnerChanged);
        FrameShow(Child(PARTNER_STATUS), !status.hasPartnerOffered);
        const auto text = status.hasPartnerChanged ? TEXT_TRADE_PARTNER_CHANGES : TEXT_TRADE_PARTNER_COMPOSES;
        CtlTextSetCodedText(Child(PARTNER_STATUS),
                            TextEncodeId(text, m_partnerName, status.partnerItemCount));
        const TradeOffer& offer = TradeCliGetPartnerOffer();
        FrameSendMsg(Child(PARTNER_GOLD), GOLD_MSG_SET_AMOUNT, offer.gold);
        FrameSendMsg(Child(PARTNER_CART), TRADE_CART_MSG_SHOW, offer.items);
    }

    // The player's offer as it will be when the server has answered.
    TArray<TradeItem> GetOwnItems() const {
        TArray<TradeItem> items = TradeCliGetPlayerOffer().items;
        if (m_added) items.Add(*m_added);
        items.RemoveIf([&](const TradeItem& item) {
            return std::ranges::find(m_revokeQueue, item.item) != m_revokeQueue.end();
        });
        return items;
    }

    uint32_t m_partner = 0;
    CodedString m_partnerName;
    std::optional<TradeItem> m_added;  // until the server has answered
    TArray<ItemId> m_revokeQueue;      // items to take back, or GOLD
    bool m_isRevoking = false;         // a request for the first entry of m_revokeQueue is under way
};

}  // namespace

constinit const TFrameProc<UiTradeStart> GmTradeProc = FrameProcOf<CTradeWindow>("GmTrade");
