// The five bags that the player carries, each in a slot, and the trash can.
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Inventory/InvParts.h"
#include "Vq/Ui/Game/ItemParts/GmItemActions.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

class CBagsBar final : public CUiPanel {
    static constexpr struct {
        std::u16string_view name;
        EInvPlace style;
    } PLACES[] = {
        {u"Slot1", INV_PLACE_BACKPACK}, {u"Slot2", INV_PLACE_POUCH}, {u"Slot3", INV_PLACE_BAG},
        {u"Slot4", INV_PLACE_BAG},      {u"Slot5", INV_PLACE_POUCH},
    };
    static constexpr uint32_t BAGS = std::size(PLACES);
    enum : uint32_t { TRASH = BAGS };  // lower codes are bag slots

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        for (uint32_t bagSlot = 0; bagSlot < BAGS; ++bagSlot) {
            const FrameId place = Create(bagSlot, InvSlotProc(), 0, PLACES[bagSlot].name);
            FrameSendMsg(
                place, INV_SLOT_MSG_SET_FLAGS,
                INV_SLOT_FLAG_TAKES_EMPTY_BAG | INV_SLOT_FLAG_TAKES_FULL_BAG | INV_SLOT_FLAG_TAKES_ITEM);
        }
        Create(TRASH, InvTrashProc(), 0, u"Trash");
        FrameSetForm(m_frame, u"Inventory-Bags");
        FrameRegisterMsg(m_frame, UI_MSG_BAG_ADDED, UI_MSG_BAGS_SWAPPED, UI_MSG_BAG_REMOVED,
                         FRAME_MSG_KEY_REMAP);
        Refresh();
        ShowKeys();
    }

    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override { landing.redirect = Child(0); }
    void OnFrameKeyRemap() override { ShowKeys(); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(INV_BAGS_MSG_SET_CURRENT, [&](uint32_t bagSlot) {
            m_current = bagSlot;
            Refresh();
        });
        msg.On(UI_MSG_BAG_ADDED, [&] { Refresh(); });
        msg.On(UI_MSG_BAGS_SWAPPED, [&] { Refresh(); });
        msg.On(UI_MSG_BAG_REMOVED, [&] { Refresh(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const uint32_t bagSlot = notify.childCode;
        if (bagSlot >= BAGS) return;
        notify.On(INV_SLOT_NOTIFY_CLICK, [&] { FrameNotify(m_frame, INV_BAGS_NOTIFY_CHOSEN, bagSlot); });
        notify.On(INV_SLOT_NOTIFY_HOVER, [&] { FrameNotify(m_frame, INV_BAGS_NOTIFY_HOVERED, bagSlot); });
        notify.On(INV_SLOT_NOTIFY_ITEM_DROP, [&](const InvItemDrop& drop) { Take(drop, bagSlot); });
    }

private:
    void Refresh() const {
        for (uint32_t bagSlot = 0; bagSlot < BAGS; ++bagSlot) {
            FrameSendMsg(Child(bagSlot), INV_SLOT_MSG_SET_ITEM, ItemCliBagGetItemId(bagSlot));
            FrameSendMsg(Child(bagSlot), INV_SLOT_MSG_SET_STYLE,
                         bagSlot == m_current ? INV_PLACE_CURRENT_BAG : PLACES[bagSlot].style);
        }
    }

    // The four general bags have a key. The fifth, for equipment, has none.
    void ShowKeys() const {
        for (uint32_t bagSlot = 0; bagSlot < ITEM_BAG_SLOT_BASIC_LAST; ++bagSlot)
            FrameSendMsg(Child(bagSlot), GM_CTL_ITEM_MSG_SET_LABEL,
                         UiInputGetKey(CONST_KEY_BACKPACK + bagSlot));
    }

    static void Take(const InvItemDrop& drop, uint32_t bagSlot) {
        if (!ItemCliValidate(drop.item)) return;
        const ItemId hanging = ItemCliBagGetItemId(bagSlot);
        if (ItemCliGetData(drop.item).type == ITEM_TYPE_BAG) {
            const ItemBagInUse bag = ItemCliGetBagSlot(drop.item);
            if (bag.bagSlot == ITEM_BAG_SLOTS && !hanging) return ItemCliEquipBag(drop.item, bagSlot);
            if (bag.bagSlot != ITEM_BAG_SLOTS) {
                // An empty bag is put into the other. A full one changes places with it.
                if (!bag.itemCount && hanging) return ItemCliUnequipBag(drop.item, bagSlot, ITEM_SLOT_ANY);
                return ItemCliSwapBags(bag.bagSlot, bagSlot);
            }
        }
        if (const EItemEquipSlot worn = ItemCliGetEquipSlot(drop.item); worn != ITEM_EQUIP_NONE)
            return GmItemUnequipToBag(GmItemGetInventoryAgent(ItemCliGetInventoryOf(drop.item)), worn,
                                      bagSlot, ITEM_SLOT_ANY);
        FrameBroadcastMsg(UI_MSG_ITEM_MOVE, {drop.item, bagSlot, ITEM_SLOT_ANY, drop.isSplit});
    }

    uint32_t m_current = ITEM_BAG_SLOTS;
};

}  // namespace

constinit const TFrameProc<> InvBagsProc = FrameProcOf<CBagsBar>("InvBags");
