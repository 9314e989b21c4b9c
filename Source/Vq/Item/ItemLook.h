// A character's look in his armour, stored so that he can be shown again without the items.
//
//     const ItemLook look = ItemGetLook(worn, CHAR_PROFESSION_MASON);
#pragma once

#include "Vq/Const/ConstAppearance.h"
#include "Vq/Item/ItemData.h"

// Indexed by piece, in the order of the slots from ITEM_EQUIP_CHEST on.
struct ItemLook {
    std::array<uint32_t, 5> models = {};  // composite ids, with the dyed material in the upper half
    std::array<uint32_t, 5> colors = {};  // the dyes
};

// Indexed by EItemEquipSlot. Null for empty and hidden slots. A costume covers the other items.
using ItemsWorn = std::array<const ItemData*, ITEM_EQUIP_SLOTS>;
ItemLook ItemGetLook(const ItemsWorn& worn, uint32_t profession);
