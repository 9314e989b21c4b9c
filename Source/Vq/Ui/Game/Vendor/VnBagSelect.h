// Buttons that choose which of the player's bags a merchant's page lists, and whether what he wears. His
// choice of bags is kept. On the interactive thread.
//
//     Create(BAGS, VnBagSelectProc(), VN_BAG_SELECT_STYLE_WORN, u"BagSelect");
//     notify.On(BAGS, VN_BAG_SELECT_NOTIFY_CHANGED, [&] { GmCtlGroupListRefresh(Child(ITEMS)); });
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> VnBagSelectProc;
constexpr uint32_t VN_BAG_SELECT_STYLE_WORN = 0x1000;  // it begins with what he wears

// A basic bag's slot or, for what he wears, ITEM_BAG_SLOTS.
inline constexpr TFrameMsg<uint32_t, bool> VN_BAG_SELECT_MSG_IS_SHOWN{84};
inline constexpr TFrameNotify<> VN_BAG_SELECT_NOTIFY_CHANGED{7};
