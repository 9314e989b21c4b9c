// Whether merchants' pages show what is in a bag: the player chooses that by buttons, and a new bag is shown.
//
//     if (PrefGetFlag(VnBagGetShowPref(bagSlot))) Add(ItemCliBagGetItems(bagSlot));
#pragma once

#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Pref/PrefIds.h"

// PREF_FLAGS for what is no basic bag.
constexpr EPrefFlag VnBagGetShowPref(uint32_t bagSlot) {
    if (bagSlot < ITEM_BAG_SLOT_BASIC_LAST) return EPrefFlag{PREF_FLAG_MERCHANT_BAG_0 + bagSlot};
    return bagSlot == ITEM_BAG_SLOT_BASIC_LAST ? PREF_FLAG_MERCHANT_BAG_4 : PREF_FLAGS;
}
