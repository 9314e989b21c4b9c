// The base of all windows that show the slots of one bag. It keeps no list of its own: after each broadcast
// that may concern the bag, and whenever the window is shown, the slots are updated from the item client. On
// the interactive thread.
//
//     class CWaiting final : public CInvPlaces {
//     public:
//         void OnFrameCreate() { Follow(ITEM_BAG_SLOT_AUX); }
//         void OnFrameLayout(const FrameMsgLayout& layout) override { ... GetPlace(slot) ... }
//     private:
//         void ShowItem(FrameId place, ItemId item) override { FrameSendMsg(place, INV_SLOT_MSG_SET_ITEM, item); }
//     };
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"

// Takes an item into this bag, to wherever there is room.
inline constexpr TFrameMsg<InvItemDrop> INV_BAG_MSG_TAKE;
inline constexpr TFrameNotify<> INV_BAG_NOTIFY_DRAG_DONE;  // an item has been dragged out of a slot
inline constexpr TFrameNotify<> INV_BAG_NOTIFY_RESIZED;

class CInvPlaces : public CUiPanel {
public:
    void OnFrameShow(bool show) override;
    void OnMessage(FrameMsg& msg) override;

protected:
    void Follow(uint32_t bagSlot);
    void Refresh();

    uint32_t GetBagSlot() const { return m_bagSlot; }
    ItemId GetItem(uint32_t slot) const;  // 0 beyond the bag's slots
    uint32_t GetPlaceCount() const { return m_placeCount; }
    FrameId GetPlace(uint32_t slot) const { return Child(PLACE_FIRST + slot); }
    // The slot that has sent the notification.
    static uint32_t GetSlot(const FrameNotifyMsg& notify) { return notify.childCode - PLACE_FIRST; }

private:
    static constexpr uint32_t PLACE_FIRST = 2;

    virtual uint32_t CountPlaces() const;  // usually one for each of the bag's slots
    virtual FrameRecipe MakePlace(uint32_t /*slot*/) const { return InvSlotProc(); }  // or none
    virtual void ShowItem(FrameId place, ItemId item) = 0;

    uint32_t m_bagSlot = 0, m_placeCount = 0;
};
