// The preferences by which merchants' pages list what is in a bag or leave it out. Buttons change them, and a
// new bag is listed.
//
//     if (PrefGetFlag(VnBagGetShowPref(bagSlot))) Add(ItemCliBagGetItems(bagSlot));
#pragma once

#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Pref/PrefIds.h"

// PREF_FLAGS for a slot that isn't one of the basic bags.
constexpr EPrefFlag VnBagGetShowPref(uint32_t bagSlot) {
    if (bagSlot < ITEM_BAG_SLOT_BASIC_LAST) return EPrefFlag{PREF_FLAG_MERCHANT_BAG_0 + bagSlot};
    return bagSlot == ITEM_BAG_SLOT_BASIC_LAST ? PREF_FLAG_MERCHANT_BAG_4 : PREF_FLAGS;
}
