// All that a player has, as a value: a rule changes a copy, which is then saved and told to his client as a
// whole, or dropped (Owner.h).
#pragma once

#include "Base/Rtl/Result.h"
#include "Net/Auth/NetTypes.h"
#include "Sandbox/Server/Items/Items.h"
#include "Vq/Const/ConstGold.h"

struct Held {
    ItemId id = 0;  // a new one has none yet
    Ware ware = {};

    explicit operator bool() const { return bool(ware); }
    bool operator==(const Held&) const = default;
};

struct Bag {
    uint32_t id;
    InventoryId inventory;
    EItemBagType type;
    uint32_t bagSlot;
    Held item = {};  // a basic bag is an item, too
    TArray<Held> slots = {};

    bool IsStored() const { return type == ITEM_BAG_TYPE_STORAGE || type == ITEM_BAG_TYPE_EXTRA; }
    bool IsEmpty() const { return std::ranges::none_of(slots, &Held::operator bool); }
    // The fifth bag is for equipment.
    bool Takes(const Ware& ware) const;
    Held* FindFree();
    // Puts the ware onto stacks first, and then into a free slot if that is allowed. Takes from the ware what
    // has found room.
    void Fill(Ware& ware, bool mayBeginStack);
    bool operator==(const Bag&) const = default;
};

// A slot. Good until a bag is added or removed.
struct Pocket {
    Bag* bag = nullptr;
    uint32_t slot = 0;

    explicit operator bool() const { return bag; }
    Held& operator*() const { return bag->slots[slot]; }
    Held* operator->() const { return &**this; }
    bool IsIn(EItemBagType type) const { return bag && bag->type == type; }
};

struct Belongings {
    TArray<Bag> bags;  // the basic ones by their bag slots
    uint32_t gold = 0, storedGold = 0;
    using WeaponSet = std::array<ItemId, 2>;
    std::array<WeaponSet, ITEM_PLAYER_EQUIP_SETS> sets = {};
    uint32_t activeSet = 0;
    Held bundle;                               // stays behind when he leaves
    InventoryId bundleHolder = INVENTORY_OWN;  // or that of the hero who carries it

    Bag* FindBag(uint32_t id);
    Bag* FindBagAt(uint32_t bagSlot, InventoryId inventory = INVENTORY_OWN);
    Bag* FindBagOfItem(ItemId bagItem);
    Bag& GetWorn() { return *FindBagAt(ITEM_BAG_SLOTS); }
    Bag& AddBag(EItemBagType type, uint32_t bagSlot, uint32_t slotCount,
                InventoryId inventory = INVENTORY_OWN);
    void RemoveBag(const Bag& bag);

    Pocket Find(ItemId item);
    // These four know only the basic bags.
    Held* FindFree(const Ware& forWare);
    [[nodiscard]] bool Add(Ware ware);
    uint32_t Count(const Ware& like) const;
    [[nodiscard]] bool Take(const Ware& ware);

    [[nodiscard]] bool AddGold(int64_t amount);
    // Adds what mustn't be lost. Without room for it he has yet to accept it, and what is too much even for
    // that is stored, as is gold. False when some of it found no room at all.
    [[nodiscard]] bool Receive(Ware ware);
    // Numbers what is new, sorts the bags, and brings the weapon sets into line with the slots.
    void Settle(ItemId& lastId);
    bool operator==(const Belongings&) const = default;
};

// Leaves an empty slot when it takes them all.
void HeldTake(Held& held, uint32_t quantity);

// Makes belongings with only the bags that are no items.
Belongings BelongingsMakeEmpty();
// Storage belongs to the account, and the rest to the character. One who has never been saved has nothing.
Result<void> BelongingsCreateTables(CDatabase& database);
Result<Belongings> BelongingsLoad(CDatabase& database, const NetGuid& account, const NetGuid& character,
                                  ItemId& lastId);
Result<void> BelongingsSave(CDatabase& database, const NetGuid& account, const NetGuid& character,
                            const Belongings& belongings);

// What has come, gone, and been stored or taken out, as a list in words. Empty when nothing has.
CodedWords BelongingsCompare(const Belongings& before, const Belongings& now);

// The messages that bring a client from the one to the other. `known` may be blank. Returns the items that
// are gone: the client has them nowhere now, but has yet to delete them.
TArray<ItemId> BelongingsTell(IMsgConn& to, std::u16string_view owner, Belongings known,
                              const Belongings& now);
