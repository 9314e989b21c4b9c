// What the player could give a merchant: the things that he wears and those in his bags, each under its
// heading, with buttons that choose the bags, and his gold. It follows the bags. On a page (VnPage.h) it
// takes the list's place, and it has the notifications, selection and refresh of GmCtlGroupList.h.
//
//     AddInventory({SellItemProc});
//     AddInventory({.makeRow = CustomizeItemProc, .isListed = ItemCliIsCustomizable, .showsWorn = true});
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Frame/FrameNotify.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"

struct VnPlayerInventory {
    CGmListMaker makeRow;
    std::function<bool(ItemId)> isListed = {};  // none: everything is listed
    bool showsWorn = false;                     // lists worn things at first
};
extern const TFrameProc<VnPlayerInventory> VnPlayerInventoryProc;

// The items that are listed now, after each filling of the list.
inline constexpr TFrameNotify<TArray<ItemId>> VN_INVENTORY_NOTIFY_LISTED;
