// Tips that say what an item is. They follow it while they are open, and close when it goes.
//
//     FrameSetTip(m_frame, 0, GmTipItemProc({{item}}));
//     FrameSetTip(m_frame, 0, GmTipItemStackProc({item, lot}));
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"

extern const TFrameProc<GmItemTip> GmTipItemProc;
// As it is on whoever carries it, whose level some armour grows with; otherwise over all levels.
constexpr uint32_t TIP_ITEM_STYLE_WEARER_LEVEL = 0x1000;

// Also how many lots the player has of what changes hands only so many at a time.
struct TipItemStack {
    ItemId item;
    uint32_t stackSize;  // not 0
};
extern const TFrameProc<TipItemStack> GmTipItemStackProc;
// Of what can only be unlocked, and so has neither a use nor a price.
extern const TFrameProc<ItemId> GmTipItemLockedProc;
// Both items, one below the other.
extern const TFrameProc<ItemWeaponSet> GmTipItemPairProc;
// A kind of material, below ITEM_ELEMENTS.
extern const TFrameProc<uint32_t> GmTipItemElementProc;
