#include "Vq/Item/Cli/ItemInventories.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

std::optional<uint32_t> GetBagSlot(EItemBagType type, uint32_t named) {
    switch (type) {
        case ITEM_BAG_TYPE_EQUIP: return ITEM_BAG_SLOTS;
        case ITEM_BAG_TYPE_AUX: return ITEM_BAG_SLOT_AUX;
        case ITEM_BAG_TYPE_EXTRA: return ITEM_BAG_SLOT_EXTRA;
        case ITEM_BAG_TYPE_BASIC:
            if (ItemCliIsBasicBagSlot(named)) return named;
            break;
        case ITEM_BAG_TYPE_STORAGE:
            if (named >= ITEM_BAG_SLOT_STORAGE_FIRST && named < ITEM_BAG_SLOTS) return named;
            break;
    }
    return std::nullopt;
}

// An equipment bag must have slots for both hands, and no slot unknown to the interface.
bool MayHaveSlots(EItemBagType type, uint32_t count) {
    return type != ITEM_BAG_TYPE_EQUIP || (count > ITEM_EQUIP_SECONDARY_HAND && count <= ITEM_EQUIP_SLOTS);
}

bool ExpectBagItem(const Item& item) {
    if (item.data.type != ITEM_TYPE_BAG) ItemRefuse("Item %u is no bag", item.id);
    return item.data.type == ITEM_TYPE_BAG;
}

}  // namespace

ItemBag* CItemInventories::ExpectBag(InventoryId inventory, ItemBagId id) {
    if (!Expect(inventory)) return nullptr;
    ItemBag* bag = FindBag(id);
    if (!bag) ItemRefuse("Bag %u is unknown", id);
    return bag;
}

bool CItemInventories::ExpectFreeBagSlot(const ItemInventory& inventory, uint32_t bagSlot, ItemBagId id) {
    const bool isFree = !inventory.bags[bagSlot] || inventory.bags[bagSlot] == id;
    if (!isFree) ItemRefuse("Inventory %u has a bag in slot %u already", inventory.id, bagSlot);
    return isFree;
}

void CItemInventories::AddBag(const ItemMsgBagAdd& message) {
    const ItemInventory* inventory = Expect(message.inventory);
    if (!inventory) return;
    const ItemBagId id = message.bag;
    const auto bagSlot = GetBagSlot(message.type, message.bagSlot);
    if (!bagSlot || !MayHaveSlots(message.type, message.slotCount))
        return ItemRefuse("Bag %u doesn't fit its type", id);
    const Item* item = m_items.Find(message.bagItem);
    if (item && !ExpectBagItem(*item)) return;
    if (item && item->IsInInventory() && item->bag != id)
        return ItemRefuse("Item %u has a place already", item->id);
    if (ExpectFreeBagSlot(*inventory, *bagSlot, id))
        Attach({id, inventory->id, message.type, *bagSlot, item ? item->id : 0, {}}, message.slotCount);
}

void CItemInventories::EquipBag(const ItemMsgBagEquipped& message) {
    Item* item = ExpectInBag(message.inventory, message.bagItem);
    if (!item || !ExpectBagItem(*item)) return;
    if (!ExpectFreeBagSlot(*Find(message.inventory), message.bagSlot, message.bag)) return;
    TakeOut(*item);
    LeaveSets(item->id);
    Attach({message.bag, message.inventory, ITEM_BAG_TYPE_BASIC, message.bagSlot, item->id, {}},
           message.slotCount);
}

void CItemInventories::UnequipBag(const ItemMsgBagUnequipped& message) {
    Item* item = m_items.Expect(message.to.item);
    ItemBag* target = item ? ExpectRoom(message.to) : nullptr;
    if (!target) return;
    ItemBag* own = FindBag(item->bag);
    if (!own || own->type != ITEM_BAG_TYPE_BASIC || own == target)
        return ItemRefuse("Item %u is no bag that can go there", item->id);
    Detach(*own);
    PutIn(*item, *target, message.to.slot);
}

void CItemInventories::RemoveBag(const ItemMsgBagRemove& message) {
    if (ItemBag* bag = ExpectBag(message.inventory, message.bag)) Detach(*bag);
}

void CItemInventories::SwapBags(const ItemMsgBagsSwapped& message) {
    const auto [id, first, second] = message;
    ItemInventory* inventory = Expect(id);
    if (!inventory || *first == *second) return;
    if (!inventory->bags[first]) return ItemRefuse("Inventory %u has no bag in slot %u", *id, *first);
    std::swap(inventory->bags[first], inventory->bags[second]);
    for (const uint32_t bagSlot : {*first, *second})
        if (ItemBag* bag = FindBagAt(inventory, bagSlot)) bag->bagSlot = bagSlot;
    FrameBroadcastMsg(UI_MSG_BAGS_SWAPPED, {id, first, second});
}

void CItemInventories::CompactBag(const ItemMsgBagCompact& message) {
    ItemBag* bag = ExpectBag(message.inventory, message.bag);
    if (!bag) return;
    if (bag->type == ITEM_BAG_TYPE_EQUIP) return ItemRefuse("Equipment keeps its slots");
    uint32_t next = 0;
    for (ItemId& slot : bag->slots)
        if (const ItemId item = std::exchange(slot, 0)) {
            m_items.Get(item).slot = next;
            bag->slots[next++] = item;
        }
    if (bag->type == ITEM_BAG_TYPE_BASIC)
        FrameBroadcastMsg(UI_MSG_BAG_CONTENTS, {bag->inventory, bag->bagSlot});
}

void CItemInventories::ResizeBag(const ItemMsgBagResize& message) {
    ItemBag* bag = ExpectBag(message.inventory, message.bag);
    if (!bag) return;
    if (!MayHaveSlots(bag->type, message.slotCount))
        return ItemRefuse("Bag %u doesn't fit its type", bag->id);
    for (size_t slot = message.slotCount; slot < bag->slots.Count(); ++slot)
        if (bag->slots[slot]) Remove({bag->inventory, bag->slots[slot]});
    bag->slots.SetCount(message.slotCount);
    FrameBroadcastMsg(UI_MSG_BAG_RESIZED, {bag->inventory, bag->bagSlot, message.slotCount});
}

// Replaces an existing bag with the same id.
void CItemInventories::Attach(ItemBag bag, uint32_t slotCount) {
    if (ItemBag* old = FindBag(bag.id)) Detach(*old);
    bag.slots.SetCount(slotCount);
    Find(bag.inventory)->bags[bag.bagSlot] = bag.id;
    if (bag.item) m_items.Get(bag.item).bag = bag.id;
    m_bags.emplace(bag.id, bag);
    if (bag.type == ITEM_BAG_TYPE_BASIC)
        FrameBroadcastMsg(UI_MSG_BAG_ADDED, {bag.inventory, bag.bagSlot, bag.item});
}

void CItemInventories::Detach(ItemBag& bag) {
    const ItemBag was = bag;
    Discard(bag);
    if (was.type != ITEM_BAG_TYPE_BASIC) return;
    for (uint32_t slot = 0; slot < was.slots.Count(); ++slot)
        if (was.slots[slot])
            FrameBroadcastMsg(UI_MSG_ITEM_OUT_OF_BAG, {was.inventory, was.slots[slot], was.bagSlot, slot});
    FrameBroadcastMsg(UI_MSG_BAG_REMOVED, {was.inventory, was.bagSlot});
}

// The bag's items are kept, but are in no bag afterwards.
void CItemInventories::Discard(ItemBag& bag) {
    for (const ItemId id : bag.slots)
        if (id) LeaveSets(id);
    for (const ItemId id : bag.slots)
        if (Item* item = m_items.Find(id)) item->bagParent = item->slot = 0;
    if (bag.item) m_items.Get(bag.item).bag = 0;
    Find(bag.inventory)->bags[bag.bagSlot] = 0;
    m_bags.erase(ItemBagId{bag.id});
}
