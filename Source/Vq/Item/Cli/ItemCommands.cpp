#include "Net/Msg/MsgConn.h"
#include "Vq/Item/Cli/ItemContext.h"
#include "Vq/Net/Cli/NetGameClient.h"

namespace {

void Send(const auto& message) { MsgConnSend(NetGameClientGetGameConn(), message); }

ItemId Known(ItemId item) {
    ASSERT(ItemCliValidate(item));
    return item;
}
InventoryId KnownInventory(InventoryId inventory) {
    ASSERT(ItemCliInventoryValidate(inventory));
    return inventory;
}
uint8_t Byte(uint32_t value) { return static_cast<uint8_t>(value); }
uint16_t GetBagId(uint32_t bagSlot) {
    return static_cast<uint16_t>(bagSlot == ITEM_BAG_SLOTS ? 0 : ItemCliBagGetId(bagSlot));
}

// Returns the id of the target's bag, or 0 if there is none, or if the item is in that slot already.
uint16_t FindTargetBag(ItemId id, uint32_t bagSlot, uint32_t slot) {
    if (bagSlot == ITEM_BAG_SLOT_ANY) {
        bagSlot = ITEM_BAG_SLOT_BASIC_FIRST;
        while (ItemCliBagGetItemCount(bagSlot) == ItemCliBagGetSlotCount(bagSlot))
            if (!ItemCliIsBasicBagSlot(++bagSlot)) return 0;
    }
    const Item& item = ItemContextGet().items.Get(id);
    const uint16_t bag = GetBagId(bagSlot);
    return item.bagParent == bag && item.slot == slot ? 0 : bag;
}

}  // namespace

bool ItemCliMoveItem(ItemId item, uint32_t bagSlot, uint32_t slot) {
    const uint16_t bag = FindTargetBag(item, bagSlot, slot);
    if (bag) Send(ItemMsgMove{item, bag, Byte(slot)});
    return bag;
}

bool ItemCliMoveItemQuantity(ItemId item, uint32_t quantity, uint32_t bagSlot, uint32_t slot) {
    const uint16_t bag = quantity <= ItemCliGetQuantity(item) ? FindTargetBag(item, bagSlot, slot) : 0;
    if (bag) Send(ItemMsgMoveQuantity{item, quantity, bag, Byte(slot)});
    return bag;
}

void ItemCliDestroyItem(ItemId item) { Send(ItemMsgDestroy{Known(item)}); }
void ItemCliSetGold(uint32_t gold, uint32_t storageGold) { Send(ItemMsgSetGold{gold, storageGold}); }

void ItemCliAcceptAll(uint32_t bagSlot) {
    if (bagSlot == ITEM_BAG_SLOT_AUX && GetBagId(bagSlot)) Send(ItemMsgAcceptAll{GetBagId(bagSlot)});
}

void ItemCliEquipBag(ItemId bagItem, uint32_t bagSlot) {
    const Item& item = ItemContextGet().items.Get(bagItem);
    ASSERT(item.data.type == ITEM_TYPE_BAG && !item.bag);
    Send(ItemMsgEquipBag{bagItem, Byte(bagSlot + 1)});
}

void ItemCliUnequipBag(ItemId bagItem, uint32_t bagSlot, uint32_t slot) {
    const Item& item = ItemContextGet().items.Get(bagItem);
    ASSERT(item.data.type == ITEM_TYPE_BAG && item.bag);
    Send(ItemMsgUnequipBag{bagItem, GetBagId(bagSlot), Byte(slot + 1)});
}

void ItemCliSwapBags(uint32_t bagSlot, uint32_t otherBagSlot) {
    if (otherBagSlot != ITEM_BAG_SLOT_ANY && GetBagId(bagSlot))
        Send(ItemMsgSwapBags{Byte(bagSlot), Byte(otherBagSlot)});
}

void ItemCliUseItem(ItemId item) { Send(ItemMsgUse{Known(item)}); }
void ItemCliOpenItem(ItemId item) { Send(ItemMsgOpen{Known(item)}); }
void ItemCliApplyKit(ItemId kit, ItemId target) { Send(ItemMsgApplyKit{Known(kit), Known(target)}); }
void ItemCliUseTome(ItemId tome, uint32_t skill) { Send(ItemMsgUseTome{Known(tome), skill}); }

void ItemCliDyeItem(ItemId target, std::span<const ItemId> dyes) {
    ASSERT(!dyes.empty() && std::ranges::all_of(dyes, ItemCliValidate));
    Send(ItemMsgDye{Known(target), dyes});
}

void ItemCliBookAction(ItemId book) { Send(ItemMsgBookAction{Known(book)}); }

void ItemCliBookAddPage(ItemId book, ItemId pageItem, uint32_t page) {
    ASSERT(page < ITEM_BOOK_PAGES);
    Send(ItemMsgBookAddPage{Known(book), Known(pageItem), page});
}

void ItemCliBookTakePage(ItemId book, uint32_t page, uint32_t bagSlot, uint32_t slot) {
    ASSERT(page < ITEM_BOOK_PAGES);
    const bool isAnywhere = bagSlot == ITEM_BAG_SLOT_ANY || bagSlot == ITEM_BAG_SLOTS;
    if (isAnywhere || GetBagId(bagSlot))
        Send(ItemMsgBookTakePage{Known(book), page, GetBagId(bagSlot), Byte(slot)});
}

void ItemCliSalvageItem(InventoryId targetInventory, ItemId kit, ItemId target) {
    Send(ItemMsgSalvage{KnownInventory(targetInventory), Known(kit), Known(target)});
}
void ItemCliSalvageMaterials() { Send(ItemMsgSalvageMaterials{}); }
void ItemCliSalvageComponent(uint32_t place) { Send(ItemMsgSalvageComponent{place}); }
void ItemCliSalvageCancel() { Send(ItemMsgSalvageCancel{}); }
void ItemCliSalvageContinue() { Send(ItemMsgSalvageContinue{}); }

void ItemCliSelectUpgradeTarget(InventoryId targetInventory, ItemId target) {
    Send(ItemMsgUpgradeTarget{KnownInventory(targetInventory), Known(target)});
}
void ItemCliApplyUpgrade(uint32_t choice, ItemId upgrade) {
    Send(ItemMsgUpgradeApply{Byte(choice), Known(upgrade)});
}
void ItemCliUpgradeConfirm() { Send(ItemMsgUpgradeConfirm{}); }
void ItemCliUpgradeCancel() { Send(ItemMsgUpgradeCancel{}); }

void ItemCliSendEquipColor(uint32_t equipSlot, uint32_t color) {
    ASSERT(equipSlot < ITEM_EQUIP_SLOTS && color < ITEM_COLORS);
    Send(ItemMsgEquipColor{equipSlot, color});
}

void ItemCliRequestEquipSpec(InventoryId id) {
    ItemInventory& inventory = *ItemContextGet().inventories.Find(KnownInventory(id));
    inventory.wantsEquipSpec = true;
    inventory.equipSpec.reset();
    Send(ItemMsgAskEquipSpec{id});
}

void ItemCliPvpItemCreate(InventoryId inventory, uint32_t pvpItemIndex, std::span<const uint32_t> unlockIds,
                          uint32_t color, uint32_t equipSlot, uint8_t option) {
    ASSERT(pvpItemIndex < ITEM_PVP_ITEM_COUNT && unlockIds.size() <= ITEM_UPGRADE_SLOTS &&
           equipSlot <= ITEM_EQUIP_SLOTS);
    ItemMsgPvpCreate message = {KnownInventory(inventory), pvpItemIndex, {}, Byte(color), equipSlot, option};
    for (const uint32_t unlock : unlockIds) {
        ASSERT(unlock < ITEM_PVP_UNLOCK_COUNT);
        message.unlocks.Add(unlock);
    }
    Send(message);
}
