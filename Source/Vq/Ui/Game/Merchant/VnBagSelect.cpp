#include "Vq/Ui/Game/Merchant/VnBagSelect.h"

#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/ItemParts/VnBagPref.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

class CBagSelect final : public CUiPanel {
    static constexpr uint32_t WORN = ITEM_BAG_SLOTS;
    static constexpr uint32_t BAGS[] = {WORN, 0, 1, 2, 3, ITEM_BAG_SLOT_BASIC_LAST};

public:
    void OnFrameCreate() {
        for (const uint32_t bag : BAGS) {
            constexpr uint32_t states = 4;
            const uint32_t kind = bag == WORN ? 4 : bag % ITEM_BAG_SLOT_BASIC_LAST;
            const GmPictureCells cells = {.sheet = PICTURE_VN_BAGS,
                                          .pushed = 1,
                                          .checked = 2,
                                          .disabled = 1,
                                          .checkedPushed = 3,
                                          .first = kind * states};
            const FrameId button = Create(bag, GmCtlPictureBtnProc({cells}), CTL_BTN_STYLE_CHECK);
            FrameSetTipPlacement(button, FRAME_TIP_LEFT | FRAME_TIP_TOP, FRAME_TIP_LEFT | FRAME_TIP_BOTTOM);
        }
        FrameSetTip(Child(WORN), 0, UiTipTextProc(TextEncodeId(TEXT_VN_WORN)));
        CtlBtnSetChecked(Child(WORN), HasStyle(VN_BAG_SELECT_STYLE_WORN));
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_BAG_ADDED, UI_MSG_BAG_REMOVED, UI_MSG_BAGS_SWAPPED);
    }

    void Arrange(CFrameMargins& margins) override {
        for (const uint32_t bag : BAGS)
            margins.Place(Child(bag), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(VN_BAG_SELECT_MSG_IS_SHOWN, [&](uint32_t bag, bool& isShown) {
            isShown = Child(bag) && FrameIsEnabled(Child(bag)) && CtlBtnIsChecked(Child(bag));
        });
        // GmBags.cpp has already set a new bag's preference to shown.
        if (msg.Is(UI_MSG_BAG_ADDED) || msg.Is(UI_MSG_BAG_REMOVED) || msg.Is(UI_MSG_BAGS_SWAPPED)) {
            Refresh();
            FrameNotify(m_frame, VN_BAG_SELECT_NOTIFY_CHANGED);
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const uint32_t bag = notify.childCode;
        const auto choose = [&](bool isShown) {
            if (bag != WORN) PrefSetFlag(VnBagGetShowPref(bag), isShown);
            FrameNotify(m_frame, VN_BAG_SELECT_NOTIFY_CHANGED);
        };
        notify.On(bag, CTL_BTN_NOTIFY_CHECKED, [&] { choose(true); });
        notify.On(bag, CTL_BTN_NOTIFY_UNCHECKED, [&] { choose(false); });
    }

private:
    void Refresh() const {
        for (const uint32_t bag : BAGS) {
            if (bag == WORN) continue;
            const ItemId bagItem = ItemCliBagGetItemId(bag);
            FrameEnable(Child(bag), bagItem);
            CtlBtnSetChecked(Child(bag), bagItem && PrefGetFlag(VnBagGetShowPref(bag)));
            if (bagItem)
                FrameSetTip(Child(bag), 0, UiTipTextProc(ItemCliGetName(bagItem, ITEM_NAME_WITH_QUANTITY)));
            else
                FrameClearTip(Child(bag));
        }
    }
};

}  // namespace

constinit const TFrameProc<> VnBagSelectProc = FrameProcOf<CBagSelect>("VnBagSelect");
