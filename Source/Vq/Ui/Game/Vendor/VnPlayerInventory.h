// What the player could give a merchant: the things that he wears and those in his bags, each under its
// heading, with buttons that choose the bags, and his gold. It follows the bags. For its page it is the list
// of VnPage.h: it notifies, answers for its selection and refreshes as GmCtlGroupList.h tells.
//
//     AddInventory({SellItemProc});
//     AddInventory({.makeRow = CustomizeItemProc, .isListed = ItemCliIsCustomizable, .showsWorn = true});
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"

struct VnPlayerInventory {
    CGmListMaker makeRow;
    std::function<bool(ItemId)> isListed = {};  // none: all are
    bool showsWorn = false;                     // at first
};
extern const TFrameProc<VnPlayerInventory> VnPlayerInventoryProc;

// All that it lists now, whenever that may have changed.
inline constexpr TFrameNotify<TArray<ItemId>> VN_INVENTORY_NOTIFY_LISTED{20};
