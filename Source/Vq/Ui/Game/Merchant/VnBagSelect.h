// Buttons that choose which of the player's bags a merchant's page lists, and whether it lists what he wears.
// The choice of bags is kept as a preference. On the interactive thread.
//
//     Create(BAGS, VnBagSelectProc(), VN_BAG_SELECT_STYLE_WORN, u"BagSelect");
//     notify.On(BAGS, VN_BAG_SELECT_NOTIFY_CHANGED, [&] { GmCtlGroupListRefresh(Child(ITEMS)); });
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> VnBagSelectProc;
constexpr uint32_t VN_BAG_SELECT_STYLE_WORN = 0x1000;  // worn things are listed at first

// Whether a bag is listed, by its slot. ITEM_BAG_SLOTS stands for what the player wears.
inline constexpr TFrameMsg<uint32_t, bool> VN_BAG_SELECT_MSG_IS_SHOWN;
inline constexpr TFrameNotify<> VN_BAG_SELECT_NOTIFY_CHANGED;
