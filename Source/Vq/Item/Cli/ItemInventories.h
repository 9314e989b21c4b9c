// Inventories, their bags and the player's weapon sets. Each operation checks what the server asks for, and
// tells the interface.
//
// An item lies in at most one slot, which it knows. Every bag hangs in an inventory. The active weapon set
// follows what the player's hands hold.
#pragma once

#include <map>

#include "Vq/Item/Cli/ItemTable.h"

struct ItemBag {
    ItemBagId id;
    InventoryId inventory;
    EItemBagType type;
    uint32_t bagSlot;
    ItemId item;  // the bag's own item, or 0
    TArray<ItemId> slots;

    ItemId GetAt(uint32_t slot) const { return slot < slots.Count() ? slots[slot] : 0; }
    uint32_t GetItemCount() const {
        return static_cast<uint32_t>(slots.Count()) - uint32_t(std::ranges::count(slots, 0u));
    }
};

struct ItemInventory {
    InventoryId id = 0;
    std::array<ItemBagId, ITEM_BAG_SLOTS + 1> bags = {};  // the last is the equipment
    ItemId bundle = 0;
    uint32_t gold = 0, storageGold = 0;
    bool wantsEquipSpec = false;
    std::optional<ItemEquipSpec> equipSpec;
};

class CItemInventories {
public:
    explicit CItemInventories(CItemTable& items) : m_items(items) {}

    ItemInventory* Find(InventoryId id);
    ItemInventory* FindPlayer() { return Find(m_player); }
    ItemBag* FindBag(ItemBagId id);
    ItemBag* FindBagAt(const ItemInventory* inventory, uint32_t bagSlot);  // both may be null
    ItemEquipped GetEquipped(const ItemInventory& inventory, uint32_t equipSlot);
    uint32_t GetActiveSet() const { return m_activeSet; }
    ItemWeaponSet GetSet(uint32_t set) const { return m_sets[set]; }
    uint32_t GetSetMask(ItemId item) const;

    void Create(const ItemMsgInventoryCreate& message);
    void Destroy(InventoryId id);
    void Reset();
    void ChangeGold(InventoryId id, int64_t amount, bool isStorage);
    void SetBundle(const ItemMsgSetBundle& message);
    void SetEquipSpec(const ItemMsgEquipSpec& message);

    void AddBag(const ItemMsgBagAdd& message);
    void EquipBag(const ItemMsgBagEquipped& message);
    void UnequipBag(const ItemMsgBagUnequipped& message);
    void RemoveBag(const ItemMsgBagRemove& message);
    void SwapBags(const ItemMsgBagsSwapped& message);
    void CompactBag(const ItemMsgBagCompact& message);
    void ResizeBag(const ItemMsgBagResize& message);

    bool Place(const ItemMsgPlacing& to);
    void Move(const ItemMsgMoved& message);
    void Remove(const ItemMsgRemoved& message);
    void Swap(const ItemMsgSwapped& message);
    // Takes the item out of its bag, the weapon sets and the inventories' bundles. Call it before the item is
    // deleted.
    void Forget(Item& item);

    void SetWeaponSet(const ItemMsgWeaponSet& message);
    void SetActiveSet(const ItemMsgActiveSet& message);

private:
    // The Expect functions log what is missing.
    ItemInventory* Expect(InventoryId id);
    ItemBag* ExpectBag(InventoryId inventory, ItemBagId id);
    ItemBag* ExpectRoom(const ItemMsgPlacing& to);
    Item* ExpectInBag(InventoryId inventory, ItemId id);
    bool ExpectFreeBagSlot(const ItemInventory& inventory, uint32_t bagSlot, ItemBagId id);

    void Attach(ItemBag bag, uint32_t slotCount);
    void Detach(ItemBag& bag);
    void Discard(ItemBag& bag);

    void PutIn(Item& item, ItemBag& bag, uint32_t slot);
    void TakeOut(Item& item);
    void TellEquipped(const ItemInventory& inventory, uint32_t equipSlot);
    void TellHand(const ItemInventory& inventory, uint32_t hand);

    void WriteSet(uint32_t set, ItemWeaponSet items);
    void FollowHands(const ItemBag& equipment);
    void LeaveSets(ItemId item);
    void SetPlayer(InventoryId id);

    CItemTable& m_items;
    std::map<InventoryId, ItemInventory> m_inventories;
    std::map<ItemBagId, ItemBag> m_bags;

    InventoryId m_player = 0;
    std::array<ItemWeaponSet, ITEM_PLAYER_EQUIP_SETS> m_sets = {};
    uint32_t m_activeSet = 0;
};
