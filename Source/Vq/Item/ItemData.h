// What is needed to show an item. ConstItemDefs.h has its types and flags.
#pragma once

#include <array>

#include "Base/File/FilePath.h"
#include "Vq/Const/ConstItemDefs.h"

struct ItemData {
    FileId fileId = 0;  // the model file; with ITEM_FLAG_COMPOSITE a composite id
    EItemType type = {};
    uint8_t material = 0;  // affects how dyes look
    uint16_t dye = 0;      // see ConstItemColor.h
    uint32_t value = 0;    // in gold, for a single piece
    uint32_t flags = 0;

    bool operator==(const ItemData&) const = default;
};
static_assert(sizeof(ItemData) == 16);

// A character's PvP equipment, with all that is needed to create it again.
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
