// How somebody looks in what he wears, kept so that he can be shown again without it.
//
//     const ItemLook look = ItemGetLook(worn, CHAR_PROFESSION_MASON);
#pragma once

#include "Vq/Const/ConstAppearance.h"
#include "Vq/Item/ItemData.h"

// By piece, in the order of their slots from ITEM_EQUIP_CHEST on.
struct ItemLook {
    std::array<uint32_t, 5> models = {};  // a composite id, and above it the material that takes the dye
    std::array<uint32_t, 5> colors = {};  // the dyes
};

// By EItemEquipSlot; null where there is nothing, or nothing that he shows. A costume covers the rest.
using ItemsWorn = std::array<const ItemData*, ITEM_EQUIP_SLOTS>;
ItemLook ItemGetLook(const ItemsWorn& worn, uint32_t profession);
