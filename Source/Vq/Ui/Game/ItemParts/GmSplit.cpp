#include "Vq/Ui/Game/ItemParts/GmSplit.h"

#include "Base/Rtl/Str.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Text/Assets.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/ItemParts/GmGoldEdit.h"

namespace {

class CItemSplit final : public CUiPanel {
    enum : uint32_t { PROMPT, COUNT, SPINNER, OK, ALL, CANCEL };

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(const GmSplit& split) {
        ASSERT(split.item);
        m_item = split.item;
        AddText(PROMPT, split.question, {.name = u"TxtPrompt"});
        CtlEditSetMaxLength(Create(COUNT, UiCtlEditProc(), CTL_EDIT_STYLE_NUMERIC, u"EditValue"), 7);
        CtlScrollSetRange(Create(SPINNER, UiCtlScrollProc(), CTL_SCROLL_STYLE_BUTTONS_ONLY, u"Spinner"),
                          {0, 1});
        AddButton(OK, split.button, {CTL_BTN_STYLE_DEFAULT, u"BtnOk", UI_CTL_BTN_SMALL});
        AddButton(ALL, TEXT_ID_EMPTY, {0, u"BtnMax", UI_CTL_BTN_SMALL});
        AddButton(CANCEL, TEXT_CANCEL, {CTL_BTN_STYLE_CANCEL, u"BtnCancel", UI_CTL_BTN_SMALL});
        FrameSetForm(m_frame, u"GmItemSplit");
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_CHANGED, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_DELETED);
        ReadMax();
        Set(1);
        FrameSetFocus(Child(COUNT));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_ITEM_CHANGED, [&](ItemId item) {
            if (item == m_item) ReadMax();
        });
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) {
            if (gone.item == m_item) FrameDestroy(m_frame);
        });
        msg.On(UI_MSG_ITEM_DELETED, [&](ItemId item) {
            if (item == m_item) FrameDestroy(m_frame);
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(COUNT, CTL_EDIT_NOTIFY_CHANGED, [&] { OnTyped(); });
        // A scroll bar's lower button scrolls forward. Here it lowers the count.
        notify.On(SPINNER, CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] { Step(m_count - 1); });
        notify.On(SPINNER, CTL_SCROLL_NOTIFY_LINE_BACK, [&] { Step(m_count + 1); });
        notify.On(ALL, CTL_BTN_NOTIFY_CLICKED, [&] {
            Set(m_max);
            FrameSetFocus(Child(COUNT));
        });
        notify.On(OK, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameNotify(m_frame, SPLIT_NOTIFY_CHOSEN, {m_item, m_count});
            FrameDestroy(m_frame);
        });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
    }

private:
    void ReadMax() {
        m_max = ItemCliValidate(m_item) ? ItemCliGetQuantity(m_item) : 0;
        CtlBtnSetCodedText(Child(ALL), TextEncodeId(TEXT_SPLIT_ALL, m_max));
        if (m_count > m_max) Set(m_max);
    }

    void OnTyped() {
        const std::u16string text = CtlEditGetText(Child(COUNT));
        std::u16string_view digits = text;
        const uint32_t typed = StrToUnsigned(digits, 0).value_or(0);
        Set(typed > m_max ? m_count : typed);
    }
    void Step(uint32_t count) {
        if (count && count <= m_max) Set(count);
    }

    void Set(uint32_t count) {
        m_count = count;
        // What says the right thing already keeps its cursor.
        const std::u16string text = count ? StrPrintf(u"%u", count) : u"";
        if (CtlEditGetText(Child(COUNT)) != text) CtlEditSetText(Child(COUNT), text);
        FrameEnable(Child(OK), count != 0);
    }

    ItemId m_item = 0;
    uint32_t m_count = 0, m_max = 0;
};

class CGoldSplit final : public CUiPanel {
    enum : uint32_t { PROMPT, AMOUNT, ALL, OK, CANCEL };

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(const GmSplit& split) {
        AddText(PROMPT, split.question, {.name = u"TxtPrompt"});
        AddButton(ALL, TEXT_ID_EMPTY, {.name = u"BtnMax"});
        AddButton(OK, split.button, {CTL_BTN_STYLE_DEFAULT | FRAME_STYLE_DISABLED, u"BtnOk"});
        AddButton(CANCEL, TEXT_CANCEL, {CTL_BTN_STYLE_CANCEL, u"BtnCancel"});
        constexpr uint32_t others = GOLD_EDIT_STYLE_DEPOSIT | GOLD_EDIT_STYLE_WITHDRAW;
        const uint32_t style = HasStyle(others) ? FrameTestStyles(m_frame, others) : GOLD_EDIT_STYLE_CARRIED;
        FrameSetFocus(Create(AMOUNT, GmGoldEditProc(), style, u"GoldEdit"));
        FrameSetForm(m_frame, u"GmGoldSplit");
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(AMOUNT, GOLD_EDIT_NOTIFY_CHANGED, [&] { ShowState(); });
        notify.On(AMOUNT, GOLD_EDIT_NOTIFY_MAX, [&](uint32_t max) {
            CtlBtnSetCodedText(Child(ALL), TextEncodeId(TEXT_SPLIT_ALL_GOLD, ItemFormatGold(max, true)));
        });
        notify.On(AMOUNT, GOLD_EDIT_NOTIFY_UNUSABLE, [&] { FrameDestroy(m_frame); });
        notify.On(ALL, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameSendMsg(Child(AMOUNT), GOLD_EDIT_MSG_SET_TO_MAX);
            ShowState();
        });
        notify.On(OK, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameNotify(m_frame, SPLIT_NOTIFY_CHOSEN, {0, GetAmount()});
            FrameDestroy(m_frame);
        });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
    }

private:
    uint32_t GetAmount() const { return FrameSendMsg(Child(AMOUNT), GOLD_EDIT_MSG_GET_VALUE); }
    void ShowState() const { FrameEnable(Child(OK), GetAmount() != 0); }
};

}  // namespace

constinit const TFrameProc<GmSplit> GmItemSplitProc = FrameProcOf<CItemSplit>("GmItemSplit");
constinit const TFrameProc<GmSplit> GmGoldSplitProc = FrameProcOf<CGoldSplit>("GmGoldSplit");

FrameId GmSplitShow(FrameId parent, uint32_t childCode, const GmSplit& split, uint32_t styles) {
    FrameDestroy(FrameGetChild(parent, childCode));
    const FrameId prompt = FrameCreate(parent, styles | FRAME_STYLE_POPUP | FRAME_STYLE_MODAL, childCode,
                                       split.item ? GmItemSplitProc(split) : GmGoldSplitProc(split));
    FrameAddClass(prompt, UiCtlDlgProc());
    return prompt;
}
