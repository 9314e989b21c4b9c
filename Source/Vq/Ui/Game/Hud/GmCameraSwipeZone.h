// Turns one finger's touches into taps and drags, on a touch screen, with the notifications
// SWIPE_ZONE_NOTIFY_… of GmTouchMsg.h. The mouse isn't taken. On the interactive thread.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmCameraSwipeZoneProc;

// Scales the steps of drags, in UI units, regardless of the screen's size.
inline constexpr TFrameMsg<Coord2f> SWIPE_ZONE_MSG_SET_SCALE;

// A press, which becomes a drag when it moves or lasts. Move and Tick return whether it has just done so.
struct PressGesture {
    bool Move(Coord2f point);
    bool Tick(float seconds);

    uint32_t contact;
    Coord2f start;
    float heldSeconds = 0;
    bool isDrag = false;
};
