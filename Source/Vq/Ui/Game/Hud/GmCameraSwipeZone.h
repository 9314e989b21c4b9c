// On a touch screen: tells one finger's taps from its drags, and notifies SWIPE_ZONE_NOTIFY_… of
// GmTouchMsg.h. The mouse goes through it. On the interactive thread.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmCameraSwipeZoneProc;

// Steps are then UI units times this, whatever the size of the screen.
inline constexpr TFrameMsg<Coord2f> SWIPE_ZONE_MSG_SET_SCALE{84};

// A press, which becomes a drag when it moves or lasts. Both functions tell whether that has just happened.
struct PressGesture {
    bool Move(Coord2f point);
    bool Tick(float seconds);

    uint32_t contact;
    Coord2f start;
    float heldSeconds = 0;
    bool isDrag = false;
};
