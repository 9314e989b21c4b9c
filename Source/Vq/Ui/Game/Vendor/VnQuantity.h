// Edits how many, from one step up to the most, in whole steps. What a player types counts at once; the box
// keeps his text until he leaves it. On the interactive thread.
//
//     Create(QUANTITY, VnQuantityProc({.step = 10, .max = 250}), 0, u"QuantityEdit");
//     notify.On(QUANTITY, VN_QUANTITY_NOTIFY_CHANGED, [&](uint32_t quantity) { ShowPrice(quantity); });
#pragma once

#include "Engine/Frame/FrameClass.h"

struct VnQuantity {
    uint32_t step = 1, max = 1;  // The most needn't be whole steps, and can be chosen all the same.
    uint32_t value = 1;
};
extern const TFrameProc<VnQuantity> VnQuantityProc;

inline constexpr TFrameMsg<FrameNothing, uint32_t> VN_QUANTITY_MSG_GET_VALUE{84};
inline constexpr TFrameMsg<uint32_t> VN_QUANTITY_MSG_SET_STEP{85};
// These two tell nobody.
inline constexpr TFrameMsg<uint32_t> VN_QUANTITY_MSG_SET_MAX{86};
inline constexpr TFrameMsg<uint32_t> VN_QUANTITY_MSG_SET_VALUE{87};
inline constexpr TFrameNotify<uint32_t> VN_QUANTITY_NOTIFY_CHANGED{7};  // by the player
