// A box with arrows for a quantity: from one step up to a maximum, in whole steps. What a player types counts
// at once, though the box corrects his text only when he leaves it. On the interactive thread.
//
//     Create(QUANTITY, VnQuantityProc({.step = 10, .max = 250}), 0, u"QuantityEdit");
//     notify.On(QUANTITY, VN_QUANTITY_NOTIFY_CHANGED, [&](uint32_t quantity) { ShowPrice(quantity); });
#pragma once

#include "Engine/Frame/FrameClass.h"

struct VnQuantity {
    uint32_t step = 1, max = 1;  // max needn't be a multiple of step
    uint32_t value = 1;
};
extern const TFrameProc<VnQuantity> VnQuantityProc;

inline constexpr TFrameMsg<FrameNothing, uint32_t> VN_QUANTITY_MSG_GET_VALUE{84};
inline constexpr TFrameMsg<uint32_t> VN_QUANTITY_MSG_SET_STEP{85};
// Setting the maximum or the value sends no notification.
inline constexpr TFrameMsg<uint32_t> VN_QUANTITY_MSG_SET_MAX{86};
inline constexpr TFrameMsg<uint32_t> VN_QUANTITY_MSG_SET_VALUE{87};
inline constexpr TFrameNotify<uint32_t> VN_QUANTITY_NOTIFY_CHANGED{7};  // the player has changed it
