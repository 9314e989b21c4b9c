#include "Vq/Item/Cli/ItemInventories.h"

#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

constexpr size_t INVENTORIES_MAX = 256;

template <class Map>
auto* FindIn(Map& map, uint32_t id) {
    const auto found = map.find(id);
    return found == map.end() ? nullptr : &found->second;
}

bool IsHand(const ItemBag& bag, uint32_t slot) {
    return bag.type == ITEM_BAG_TYPE_EQUIP && slot <= ITEM_EQUIP_SECONDARY_HAND;
}

}  // namespace

ItemInventory* CItemInventories::Find(InventoryId id) { return FindIn(m_inventories, id); }
ItemBag* CItemInventories::FindBag(ItemBagId id) { return FindIn(m_bags, id); }

ItemBag* CItemInventories::FindBagAt(const ItemInventory* inventory, uint32_t bagSlot) {
    return inventory && bagSlot <= ITEM_BAG_SLOTS ? FindBag(inventory->bags[bagSlot]) : nullptr;
}

ItemInventory* CItemInventories::Expect(InventoryId id) {
    ItemInventory* inventory = Find(id);
    if (!inventory) ItemRefuse("Inventory %u is unknown", id);
    return inventory;
}

void CItemInventories::Create(const ItemMsgInventoryCreate& message) {
    const InventoryId id = message.inventory;
    if (Find(id) || m_inventories.size() == INVENTORIES_MAX)
        return ItemRefuse("Inventory %u can't be made", id);
    m_inventories[id].id = id;
    if (!message.isOther) SetPlayer(id);
}

void CItemInventories::Destroy(InventoryId id) {
    ItemInventory* inventory = Expect(id);
    if (!inventory) return;
    if (id == m_player) SetPlayer(0);
    for (const ItemBagId bagId : inventory->bags)
        if (ItemBag* bag = FindBag(bagId)) Discard(*bag);
    m_inventories.erase(id);
}

void CItemInventories::Reset() {
    SetPlayer(0);
    m_inventories.clear();
    m_bags.clear();
}

void CItemInventories::SetPlayer(InventoryId id) {
    m_player = id;
    m_sets = {};
    m_activeSet = 0;
}

void CItemInventories::ChangeGold(InventoryId id, int64_t amount, bool isStorage) {
    ItemInventory* inventory = Expect(id);
    if (!inventory) return;
    uint32_t& gold = isStorage ? inventory->storageGold : inventory->gold;
    const int64_t sum = gold + amount;
    if (sum < 0 || sum > INT32_MAX) return ItemRefuse("Inventory %u can't have %d gold", id, sum);
    gold = static_cast<uint32_t>(sum);
    FrameBroadcastMsg(isStorage ? UI_MSG_STORAGE_GOLD_CHANGED : UI_MSG_GOLD_CHANGED, {id, gold});
}

void CItemInventories::SetBundle(const ItemMsgSetBundle& message) {
    ItemInventory* inventory = Expect(message.inventory);
    if (!inventory) return;
    inventory->bundle = m_items.Find(message.item) ? message.item : 0;
    TellHand(*inventory, ITEM_EQUIP_PRIMARY_HAND);
    TellHand(*inventory, ITEM_EQUIP_SECONDARY_HAND);
}

void CItemInventories::SetEquipSpec(const ItemMsgEquipSpec& message) {
    ItemInventory* inventory = Find(message.inventory);
    if (!inventory || !inventory->wantsEquipSpec) return;
    ItemEquipSpec& spec = inventory->equipSpec.emplace();
    for (const ItemMsgSpecEntry& from : message.entries) {
        auto& entry =
            spec.entries[spec.count++] = {from.equipSlot, from.pvpItem, from.unlockCount, {}, from.color};
        std::copy_n(from.unlocks.begin(), entry.unlockCount, entry.unlockIds.begin());
    }
    FrameBroadcastMsg(UI_MSG_PVP_LOADOUT, inventory->id);
}

// Items in slots

ItemBag* CItemInventories::ExpectRoom(const ItemMsgPlacing& to) {
    ItemBag* bag = ExpectBag(to.inventory, to.bag);
    if (!bag) return nullptr;
    if (to.slot < bag->slots.Count() && (!bag->slots[to.slot] || bag->slots[to.slot] == to.item)) return bag;
    ItemRefuse("Bag %u has no free slot %u", bag->id, to.slot);
    return nullptr;
}

Item* CItemInventories::ExpectInBag(InventoryId inventory, ItemId id) {
    Item* item = Expect(inventory) ? m_items.Expect(id) : nullptr;
    if (!item || item->bagParent) return item;
    ItemRefuse("Item %u lies in no bag", id);
    return nullptr;
}

bool CItemInventories::Place(const ItemMsgPlacing& to) {
    Item* item = m_items.Expect(to.item);
    ItemBag* bag = item ? ExpectRoom(to) : nullptr;
    if (!bag) return false;
    if (item->IsInInventory()) {
        ItemRefuse("Item %u has a place already", item->id);
        return false;
    }
    PutIn(*item, *bag, to.slot);
    return true;
}

void CItemInventories::Move(const ItemMsgMoved& message) {
    Item* item = m_items.Expect(message.to.item);
    ItemBag* bag = item ? ExpectRoom(message.to) : nullptr;
    if (!bag) return;
    if (item->bag) return ItemRefuse("Item %u is a bag in use", item->id);
    if (item->bagParent) TakeOut(*item);
    PutIn(*item, *bag, message.to.slot);
    if (bag->type == ITEM_BAG_TYPE_STORAGE) LeaveSets(item->id);
}

void CItemInventories::Remove(const ItemMsgRemoved& message) {
    Item* item = m_items.Find(message.item) ? ExpectInBag(message.inventory, message.item) : nullptr;
    if (!item) return;
    TakeOut(*item);
    LeaveSets(item->id);
}

void CItemInventories::Swap(const ItemMsgSwapped& message) {
    Item* first = ExpectInBag(message.inventory, message.first);
    Item* second = first ? ExpectInBag(message.inventory, message.second) : nullptr;
    if (!second || first == second) return;
    ItemBag &firstBag = *FindBag(first->bagParent), &secondBag = *FindBag(second->bagParent);
    const uint32_t firstSlot = first->slot, secondSlot = second->slot;
    if (secondBag.type == ITEM_BAG_TYPE_STORAGE) LeaveSets(first->id);
    if (firstBag.type == ITEM_BAG_TYPE_STORAGE) LeaveSets(second->id);
    TakeOut(*first);
    TakeOut(*second);
    PutIn(*first, secondBag, secondSlot);
    PutIn(*second, firstBag, firstSlot);
}

void CItemInventories::Forget(Item& item) {
    if (item.bagParent) TakeOut(item);
    if (item.bag) Detach(*FindBag(item.bag));
    LeaveSets(item.id);
    for (const auto& [id, inventory] : m_inventories)
        if (inventory.bundle == item.id) SetBundle({id, 0});
}

void CItemInventories::PutIn(Item& item, ItemBag& bag, uint32_t slot) {
    bag.slots[slot] = item.id;
    item.bagParent = bag.id;
    item.slot = slot;
    if (bag.type != ITEM_BAG_TYPE_EQUIP)
        return FrameBroadcastMsg(UI_MSG_ITEM_IN_BAG, {bag.inventory, item.id, bag.bagSlot, slot});
    const ItemInventory& inventory = *Find(bag.inventory);
    TellEquipped(inventory, slot);
    if (!IsHand(bag, slot)) return;
    TellHand(inventory, 1 - slot);
    FollowHands(bag);
}

void CItemInventories::TakeOut(Item& item) {
    ItemBag& bag = *FindBag(std::exchange(item.bagParent, 0));
    const uint32_t slot = std::exchange(item.slot, 0);
    bag.slots[slot] = 0;
    if (bag.type == ITEM_BAG_TYPE_EQUIP)
        FrameBroadcastMsg(UI_MSG_ITEM_UNEQUIPPED, {bag.inventory, item.id, slot});
    if (IsHand(bag, slot)) TellHand(*Find(bag.inventory), 1 - slot);
    FrameBroadcastMsg(UI_MSG_ITEM_OUT_OF_BAG, {bag.inventory, item.id, bag.bagSlot, slot});
    if (IsHand(bag, slot)) FollowHands(bag);
}

ItemEquipped CItemInventories::GetEquipped(const ItemInventory& inventory, uint32_t equipSlot) {
    const ItemBag* bag = FindBagAt(&inventory, ITEM_BAG_SLOTS);
    const ItemId item = bag ? bag->GetAt(equipSlot) : 0;
    if (!item) return {};
    if (!IsHand(*bag, equipSlot)) return {item, true};
    const Item* weapon = m_items.Find(bag->GetAt(ITEM_EQUIP_PRIMARY_HAND));
    const bool isDisplaced =
        equipSlot == ITEM_EQUIP_SECONDARY_HAND && weapon && weapon->data.flags & ITEM_FLAG_TWO_HANDED;
    return {item, !inventory.bundle && !isDisplaced};
}

void CItemInventories::TellEquipped(const ItemInventory& inventory, uint32_t equipSlot) {
    const auto [item, isVisible] = GetEquipped(inventory, equipSlot);
    if (item) FrameBroadcastMsg(UI_MSG_ITEM_EQUIPPED, {inventory.id, item, equipSlot, isVisible});
}

void CItemInventories::TellHand(const ItemInventory& inventory, uint32_t hand) {
    TellEquipped(inventory, hand);
    const Item* bundle = hand == ITEM_EQUIP_PRIMARY_HAND ? m_items.Find(inventory.bundle) : nullptr;
    if (bundle && bundle->data.type == ITEM_TYPE_BUNDLE)
        FrameBroadcastMsg(UI_MSG_ITEM_EQUIPPED, {inventory.id, bundle->id, hand, true});
}

// Weapon sets

uint32_t CItemInventories::GetSetMask(ItemId item) const {
    uint32_t mask = 0;
    for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
        if (m_sets[set].mainHand == item || m_sets[set].offHand == item) mask |= 1 << set;
    return mask;
}

void CItemInventories::SetWeaponSet(const ItemMsgWeaponSet& message) {
    if (!Expect(message.inventory) || message.inventory != m_player) return;
    const auto known = [&](ItemId item) { return m_items.Find(item) ? item : 0; };
    WriteSet(message.set, {known(message.mainHand), known(message.offHand)});
}

void CItemInventories::SetActiveSet(const ItemMsgActiveSet& message) {
    if (!Expect(message.inventory) || message.inventory != m_player || message.set == m_activeSet) return;
    m_activeSet = message.set;
    FrameBroadcastMsg(UI_MSG_WEAPON_SET_ACTIVE, {m_player, m_activeSet});
}

void CItemInventories::WriteSet(uint32_t set, ItemWeaponSet items) {
    const auto tellMask = [&](ItemId item) {
        if (item) FrameBroadcastMsg(UI_MSG_ITEM_SET_MASK, {m_player, item, GetSetMask(item)});
    };
    for (const auto hand : {&ItemWeaponSet::mainHand, &ItemWeaponSet::offHand}) {
        if (m_sets[set].*hand == items.*hand) continue;
        tellMask(std::exchange(m_sets[set].*hand, items.*hand));
        tellMask(items.*hand);
    }
    FrameBroadcastMsg(UI_MSG_WEAPON_SET_ITEMS, {m_player, set});
}

void CItemInventories::FollowHands(const ItemBag& equipment) {
    if (equipment.inventory != m_player) return;
    WriteSet(m_activeSet,
             {equipment.GetAt(ITEM_EQUIP_PRIMARY_HAND), equipment.GetAt(ITEM_EQUIP_SECONDARY_HAND)});
}

void CItemInventories::LeaveSets(ItemId item) {
    const auto unlessIt = [&](ItemId held) { return held == item ? 0 : held; };
    for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
        if (GetSetMask(item) & 1 << set)
            WriteSet(set, {unlessIt(m_sets[set].mainHand), unlessIt(m_sets[set].offHand)});
}
