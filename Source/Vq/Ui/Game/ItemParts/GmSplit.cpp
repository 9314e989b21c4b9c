#include "Vq/Ui/Game/ItemParts/GmSplit.h"

#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Text/Assets.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiAmount.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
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
        m_count.AddBox({COUNT, SPINNER, u"EditValue", u"Spinner"});
        AddButton(OK, split.button, {CTL_BTN_STYLE_DEFAULT, u"BtnOk", UI_CTL_BTN_SMALL});
        AddButton(ALL, TEXT_ID_EMPTY, {0, u"BtnMax", UI_CTL_BTN_SMALL});
        AddButton(CANCEL, TEXT_CANCEL, {CTL_BTN_STYLE_CANCEL, u"BtnCancel", UI_CTL_BTN_SMALL});
        FrameSetForm(m_frame, u"GmItemSplit");
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_CHANGED, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_DELETED);
        ReadMax();
        Set(1);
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
        if (m_count.Take(notify)) ShowState();
        notify.On(ALL, CTL_BTN_NOTIFY_CLICKED, [&] { Set(m_count.GetMax()); });
        notify.On(OK, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameNotify(m_frame, SPLIT_NOTIFY_CHOSEN, {m_item, m_count.Get()});
            FrameDestroy(m_frame);
        });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
    }

private:
    void ReadMax() {
        const uint32_t all = ItemCliValidate(m_item) ? ItemCliGetQuantity(m_item) : 0;
        m_count.SetMax(all);
        CtlBtnSetCodedText(Child(ALL), TextEncodeId(TEXT_SPLIT_ALL, all));
        ShowState();
    }
    void Set(uint32_t count) {
        m_count.Set(count);
        ShowState();
        FrameSetFocus(Child(COUNT));
    }
    void ShowState() const { FrameEnable(Child(OK), m_count.IsValid()); }

    ItemId m_item = 0;
    CUiAmount m_count{m_frame, 1};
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
        FrameSendMsg(Child(AMOUNT), GOLD_EDIT_MSG_SET_MIN, 1);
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
            FrameNotify(m_frame, SPLIT_NOTIFY_CHOSEN,
                        {0, FrameSendMsg(Child(AMOUNT), GOLD_EDIT_MSG_GET_VALUE)});
            FrameDestroy(m_frame);
        });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
    }

private:
    void ShowState() const { FrameEnable(Child(OK), FrameSendMsg(Child(AMOUNT), GOLD_EDIT_MSG_IS_VALID)); }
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
