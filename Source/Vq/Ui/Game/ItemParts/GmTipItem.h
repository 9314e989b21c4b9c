// Tips that describe items. They follow changes of the item, and close when it is gone.
//
//     FrameSetTip(m_frame, 0, GmTipItemProc({{item}}));
//     FrameSetTip(m_frame, 0, GmTipItemStackProc({item, lot}));
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"

extern const TFrameProc<GmItemTip> GmTipItemProc;
// Describes armour that grows with its wearer's level at that level, otherwise for all levels.
constexpr uint32_t TIP_ITEM_STYLE_WEARER_LEVEL = 0x1000;

// An item that is traded in lots of stackSize. The tip also says how many lots the player has.
struct TipItemStack {
    ItemId item;
    uint32_t stackSize;  // not 0
};
extern const TFrameProc<TipItemStack> GmTipItemStackProc;
// For an item that can only be unlocked, and so has neither a use nor a price.
extern const TFrameProc<ItemId> GmTipItemLockedProc;
// Both items of a weapon set, one below the other.
extern const TFrameProc<ItemWeaponSet> GmTipItemPairProc;
// For a kind of material, below ITEM_ELEMENTS.
extern const TFrameProc<uint32_t> GmTipItemElementProc;
