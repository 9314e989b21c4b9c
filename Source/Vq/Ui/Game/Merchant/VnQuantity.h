// A box with arrows for a quantity, from one up to a maximum. On the interactive thread.
//
//     Create(QUANTITY, VnQuantityProc(), 0, u"QuantityEdit");
//     notify.On(QUANTITY, VN_QUANTITY_NOTIFY_CHANGED, [&](uint32_t quantity) { ShowPrice(quantity); });
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> VnQuantityProc;

inline constexpr TFrameMsg<FrameNothing, uint32_t> VN_QUANTITY_MSG_GET_VALUE;
// Setting the maximum or the value sends no notification.
inline constexpr TFrameMsg<uint32_t> VN_QUANTITY_MSG_SET_MAX;
inline constexpr TFrameMsg<uint32_t> VN_QUANTITY_MSG_SET_VALUE;
inline constexpr TFrameNotify<uint32_t> VN_QUANTITY_NOTIFY_CHANGED;  // the player has changed it
