// Items that wait for the player until he has room for them.
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/Inventory/InvPlaces.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

class CWaitingItems final : public CInvPlaces {
    enum { ACCEPT_ALL };
    static constexpr Coord2f PLACE = {39, 48}, PITCH = {41, 50};
    static constexpr uint32_t COLUMNS = 4;
    static constexpr float WIDTH = 184, BUTTON_ROOM = 40;  // where the form puts the button

public:
    void OnFrameCreate() {
        AddButton(ACCEPT_ALL, TEXT_ACCEPT_ALL, {.name = u"AcceptAll"});
        FrameSetForm(m_frame, u"Inventory-Aux");
        Follow(ITEM_BAG_SLOT_AUX);
    }

    void OnMessage(FrameMsg& msg) override {
        CInvPlaces::OnMessage(msg);
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) {
            if (gone.bagSlot == ITEM_BAG_SLOT_AUX && !ItemCliBagGetItemCount(ITEM_BAG_SLOT_AUX))
                FrameClose(m_frame);
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ACCEPT_ALL, CTL_BTN_NOTIFY_CLICKED, [] {
            if (ItemCliBagGetItemCount(ITEM_BAG_SLOT_AUX)) ItemCliAcceptAll();
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float left = (layout.size.x - PITCH.x * COLUMNS) / 2;
        for (uint32_t slot = 0; slot < GetPlaceCount(); ++slot)
            FrameSetPosSize(GetPlace(slot),
                            {left + PITCH.x * static_cast<float>(slot % COLUMNS),
                             layout.size.y - PLACE.y - PITCH.y * static_cast<float>(slot / COLUMNS)},
                            PLACE);
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        const uint32_t rows = (GetPlaceCount() + COLUMNS - 1) / COLUMNS;
        desired = {WIDTH, PITCH.y * static_cast<float>(rows) + BUTTON_ROOM};
    }

private:
    void ShowItem(FrameId place, ItemId item) override {
        FrameSendMsg(place, INV_SLOT_MSG_SET_ITEM, item);
        FrameSendMsg(place, INV_SLOT_MSG_SET_FLAGS, INV_SLOT_FLAG_SHOW_QUANTITY);
    }
};

}  // namespace

constinit const TFrameProc<> InvAuxProc = FrameProcOf<CWaitingItems>("InvAux");
