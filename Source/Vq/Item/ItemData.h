// What everyone may know of an item: enough to show it. Its types and flags stand in ConstItemDefs.h.
#pragma once

#include <array>

#include "Base/File/FilePath.h"
#include "Vq/Const/ConstItemDefs.h"

struct ItemData {
    FileId fileId = 0;  // its model, or with ITEM_FLAG_COMPOSITE its composite
    EItemType type = {};
    uint8_t material = 0;  // how it takes a dye
    uint16_t dye = 0;      // see ConstItemColor.h
    uint32_t value = 0;    // in gold, of one
    uint32_t flags = 0;

    bool operator==(const ItemData&) const = default;
};
static_assert(sizeof(ItemData) == 16);

// A character's PvP equipment, as what it takes to make it again.
struct ItemEquipSpec {
    static constexpr uint32_t ENTRIES_MAX = 7;
    struct Entry {
        uint32_t equipSlot, pvpItemIndex, unlockCount;
        std::array<uint32_t, ITEM_UPGRADE_SLOTS> unlockIds;
        uint32_t color;
    };

    uint32_t count = 0;
    std::array<Entry, ENTRIES_MAX> entries = {};
};
