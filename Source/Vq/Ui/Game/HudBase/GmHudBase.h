// Small things that the panels of the HUD share. On the interactive thread.
//
//     const GmCorner corner = GmCornerOf(m_frame);
//     margins.Place(Child(ICON), corner.GetOuterEdge() | FRAME_MARGINS_TOP);
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameMargins.h"

// The quarter of the screen that holds a panel's middle, and whether the panel is taller than wide.
struct GmCorner {
    bool isRight = false, isLow = false, isTall = false;

    uint32_t GetOuterEdge() const { return isRight ? FRAME_MARGINS_RIGHT : FRAME_MARGINS_LEFT; }
    bool operator==(const GmCorner&) const = default;
};
GmCorner GmCornerOf(FrameId frame);
// The frame's tip opens towards the screen's middle, and off the row or column that the frame stands in.
void GmCornerPlaceTip(FrameId frame, GmCorner corner);

// Unlike FrameSetOpacity, this also ends a fade that is running.
void GmSetOpacityAtOnce(FrameId frame, float opacity);

void GmTakeMouse(FrameId frame, bool takes);

// Shows how far the player has come from his level to the next, on a bar of CtlProgress.h.
void GmShowExperience(FrameId bar);
// The size of a thin bar that takes all the length there is.
Coord2f GmMeasureThinBar(Coord2f available);
