// Notifications about swipes over the world, which turn the camera. Points are in the sender's coordinates.
//
//     FrameNotify(m_frame, SWIPE_ZONE_NOTIFY_DRAG, {contact, step});
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/FrameNotify.h"

struct GmSwipeScale {
    Coord2f scale;
    float low, lowFactor, high, highFactor;
};
struct GmSwipe {
    uint32_t contact;
    Coord2f point;  // for a step, its length
};
inline constexpr TFrameMsg<GmSwipeScale> SWIPE_ZONE_MSG_SET_SCALE_AND_RANGE;
inline constexpr TFrameNotify<GmSwipe> SWIPE_ZONE_NOTIFY_TOUCH;
inline constexpr TFrameNotify<GmSwipe> SWIPE_ZONE_NOTIFY_TAP;
inline constexpr TFrameNotify<GmSwipe> SWIPE_ZONE_NOTIFY_DRAG_BEGIN;
inline constexpr TFrameNotify<GmSwipe> SWIPE_ZONE_NOTIFY_DRAG;
inline constexpr TFrameNotify<GmSwipe> SWIPE_ZONE_NOTIFY_DRAG_END;
