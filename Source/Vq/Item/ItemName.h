// Composes an item's name and tooltip from its base name, flags and code words. The results are coded
// strings, valid until the end of the frame. On the interactive thread.
//
//     const ItemNames names = ItemNameCompose({.baseName = name, .type = ITEM_TYPE_BOW, .codes = codes});
#pragma once

#include "Engine/Text/CodedString.h"
#include "Vq/Const/ConstItemCode.h"
#include "Vq/Item/ItemData.h"

enum EItemNameStyle : uint32_t {
    ITEM_NAME_COLORED = 0x1,
    ITEM_NAME_WITH_QUANTITY = 0x2,
    ITEM_NAME_CUSTOM_TEXT = 0x4,
    ITEM_NAME_QUOTE = 0x8,
    ITEM_NAME_DEDICATION = 0x10,
    ITEM_NAME_USAGE = 0x20,  // how it is used, in the last line
    ITEM_NAME_KIND = 0x40,   // its type, in the first line
    ITEM_NAME_VALUE = 0x80,
    ITEM_NAME_FULL = 0xFF,
    ITEM_NAME_WITHOUT_UPGRADES = 0x100,
    ITEM_NAME_REQUIREMENT_UNMET = 0x200,
    ITEM_NAME_COUNT_ONE_TOO = 0x400,
};

struct ItemNameInput {
    CodedView baseName;  // must not be empty
    uint32_t quantity = 1;
    EItemType type = ITEM_TYPE_NONE;
    uint32_t level = 0;  // the wearer's level, for armour that grows; 0 shows the range
    uint32_t style = ITEM_NAME_FULL;
    uint32_t flags = 0, value = 0, quote = 0;
    // May come unchecked from a server: a modifier with an invalid table index is ignored.
    ItemCodes codes = {};
};
struct ItemNames {
    CodedView name, singular;
    CodedView tooltip;  // may be empty
};
ItemNames ItemNameCompose(const ItemNameInput& input);

// The name of a skill type in modifiers' texts. TEXT_ID_NONE if it has none.
TextId ItemNameGetTypeText(uint32_t skillType);
