#include "Base/Rtl/ByteCursor.h"
#include "Sandbox/Server/Items/Belongings.h"
#include "Sandbox/Server/Store/Database.h"

namespace {

constexpr uint32_t AUX_SLOTS = 20, STORAGE_PANES = 2, PANE_SLOTS = 25;

// A record is its head, and then rows. A bag's own row comes before those of its slots.
struct Head {
    uint32_t gold, activeSet;
};
struct Row {
    static constexpr uint8_t THE_BAG_ITSELF = 255;

    Ware ware;
    uint8_t inventory, bagSlot, slot;
    uint8_t setMask;
};
static_assert(std::has_unique_object_representations_v<Row>);

ByteArray Write(const Belongings& belongings, bool isStorage) {
    ByteArray bytes;
    const auto append = [&](const auto& record) { bytes.Append(std::as_bytes(std::span(&record, 1))); };
    append(isStorage ? Head{belongings.storedGold, 0} : Head{belongings.gold, belongings.activeSet});
    for (const Bag& bag : belongings.bags) {
        if (bag.IsStored() != isStorage) continue;
        const auto appendRow = [&](const Held& held, size_t slot) {
            Row row = {held.ware, uint8_t(bag.inventory), uint8_t(bag.bagSlot), uint8_t(slot), 0};
            for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
                if (held && std::ranges::count(belongings.sets[set], held.id))
                    row.setMask |= uint8_t(1 << set);
            append(row);
        };
        if (bag.item || bag.inventory != INVENTORY_OWN) appendRow(bag.item, Row::THE_BAG_ITSELF);
        for (size_t slot = 0; slot < bag.slots.Count(); ++slot)
            if (bag.slots[slot]) appendRow(bag.slots[slot], slot);
    }
    return bytes;
}

bool ReadRow(const Row& row, Belongings& belongings, ItemId id) {
    Bag* bag = belongings.FindBagAt(row.bagSlot, row.inventory);
    if (row.slot == Row::THE_BAG_ITSELF && row.inventory > INVENTORY_OWN && row.bagSlot == ITEM_BAG_SLOTS &&
        !bag)
        return belongings.AddBag(ITEM_BAG_TYPE_EQUIP, row.bagSlot, ITEM_EQUIP_SLOTS, row.inventory).id;
    if (!WareIsValid(row.ware)) return false;
    if (row.slot == Row::THE_BAG_ITSELF) {
        if (bag || row.bagSlot > ITEM_BAG_SLOT_BASIC_LAST) return false;
        belongings.AddBag(ITEM_BAG_TYPE_BASIC, row.bagSlot, row.ware.amount).item = {id, row.ware};
        return true;
    }
    if (!bag || row.slot >= bag->slots.Count()) return false;
    bag->slots[row.slot] = {id, row.ware};
    const bool isOffHand = WareGetEquipSlot(row.ware) == ITEM_EQUIP_SECONDARY_HAND;
    for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
        if (row.setMask & 1 << set) belongings.sets[set][isOffHand] = id;
    return true;
}

Result<Head> Read(CDatabase& database, const char* query, const NetGuid& key, Belongings& belongings,
                  ItemId& lastId) {
    const TArray<DbRow> found = TRY(database.Query(query, {key}));
    if (found.IsEmpty()) return Head{};
    ByteArray bytes;
    found[0].Read(bytes);
    ByteCursor cursor(bytes);
    const auto head = cursor.Read<Head>();
    if (!head || head->activeSet >= ITEM_PLAYER_EQUIP_SETS || (bytes.Count() - sizeof(Head)) % sizeof(Row))
        return Fail("the record is damaged");
    while (const auto row = cursor.Read<Row>())
        if (!ReadRow(*row, belongings, ++lastId)) return Fail("an item is damaged");
    return *head;
}

}  // namespace

Result<void> BelongingsCreateTables(CDatabase& database) {
    TRY(
        database.Run("CREATE TABLE IF NOT EXISTS Belongings ("
                     "character BLOB PRIMARY KEY REFERENCES Characters ON DELETE CASCADE, bytes BLOB)"));
    return database.Run("CREATE TABLE IF NOT EXISTS Storage (account BLOB PRIMARY KEY, bytes BLOB)");
}

Belongings BelongingsMakeEmpty() {
    Belongings belongings;
    belongings.AddBag(ITEM_BAG_TYPE_EQUIP, ITEM_BAG_SLOTS, ITEM_EQUIP_SLOTS);
    belongings.AddBag(ITEM_BAG_TYPE_AUX, ITEM_BAG_SLOT_AUX, AUX_SLOTS);
    belongings.AddBag(ITEM_BAG_TYPE_EXTRA, ITEM_BAG_SLOT_EXTRA, ITEM_ELEMENTS);
    for (uint32_t pane = 0; pane < STORAGE_PANES; ++pane)
        belongings.AddBag(ITEM_BAG_TYPE_STORAGE, ITEM_BAG_SLOT_STORAGE_FIRST + pane, PANE_SLOTS);
    return belongings;
}

Result<Belongings> BelongingsLoad(CDatabase& database, const NetGuid& account, const NetGuid& character,
                                  ItemId& lastId) {
    Belongings belongings = BelongingsMakeEmpty();
    const Head carried = TRY(
        Read(database, "SELECT bytes FROM Belongings WHERE character = ?", character, belongings, lastId));
    const Head stored =
        TRY(Read(database, "SELECT bytes FROM Storage WHERE account = ?", account, belongings, lastId));
    belongings.gold = carried.gold;
    belongings.activeSet = carried.activeSet;
    belongings.storedGold = stored.gold;
    belongings.Settle(lastId);
    return belongings;
}

Result<void> BelongingsSave(CDatabase& database, const NetGuid& account, const NetGuid& character,
                            const Belongings& belongings) {
    return database.Together([&]() -> Result<void> {
        TRY(database.Run("INSERT OR REPLACE INTO Belongings VALUES (?, ?)",
                         {character, Write(belongings, false)}));
        return database.Run("INSERT OR REPLACE INTO Storage VALUES (?, ?)",
                            {account, Write(belongings, true)});
    });
}
