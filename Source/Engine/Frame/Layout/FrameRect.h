// Where frames are and how large. Rectangles are never set: a frame's placement, its parent's form and what
// its classes measure are turned into them once in each drawn step, from the root down.
//
//     FrameSetPosSizeAnchored(bar, {10, 10}, {200, 24}, FRAME_PLACE_LEFT | FRAME_PLACE_RIGHT);
//
// Lengths are UI units. Positions are those of a frame's lower left corner, from that of its parent's client
// area, with y up. A width or height of 0 is left to the form, or else measured.
#pragma once

#include "Engine/Frame/FrameEngineMsg.h"

// The parent's edges that a frame follows. Opposite ones stretch it; without either it follows the centre.
constexpr uint32_t FRAME_PLACE_FORM = 0x1;  // the parent's form gives the position
constexpr uint32_t FRAME_PLACE_LEFT = 0x2;
constexpr uint32_t FRAME_PLACE_BOTTOM = 0x4;
constexpr uint32_t FRAME_PLACE_RIGHT = 0x8;
constexpr uint32_t FRAME_PLACE_TOP = 0x10;
constexpr uint32_t FRAME_PLACE_TOGGLED = 0x20;  // by the toggle button of its title bar

// Each of the frame's edges, measured inwards from the parent's edge that it follows, or outwards from the
// parent's centre.
struct FramePlacement {
    uint32_t flags = FRAME_PLACE_FORM;
    float left = 0, bottom = 0, right = 0, top = 0;

    bool operator==(const FramePlacement&) const = default;
};
void FrameSetPlacement(FrameId frame, const FramePlacement& placement);
FramePlacement FrameGetPlacement(FrameId frame);

// For the size that the parent has now.
void FrameSetPosSizeAnchored(FrameId frame, Coord2f position, Coord2f size, uint32_t placeFlags);
// The positions are from the parent's left and bottom edges, which the frame follows.
void FrameSetPosSize(FrameId frame, Coord2f position, Coord2f size);
void FrameSetPos(FrameId frame, Coord2f position);
// A stretched axis stays as it is.
void FrameSetSize(FrameId frame, Coord2f size);
void FrameSetWidth(FrameId frame, float width);
void FrameSetHeight(FrameId frame, float height);

// The least size. Where it is 0, that of the frame's form counts.
void FrameSetDefaultSize(FrameId frame, Coord2u size);
Coord2u FrameGetDefaultSize(FrameId frame);
// To which the player may stretch it; 0 is no limit.
void FrameSetMaxSize(FrameId frame, Coord2u size);
// Moves the children by whole units. From the first call on they are clipped to the client area.
void FrameSetScrollOffset(FrameId frame, Coord2f offset);

// As of the last layout. No frame means the root.
struct FramePosSize {
    Coord2f position, size, parentSize;
    uint32_t placeFlags;
};
FramePosSize FrameGetPosSize(FrameId frame);
FrameInsets FrameGetClientInsets(FrameId frame);
Coord2f FrameGetClientSize(FrameId frame);
// The part of the client area that can be seen, in the frame's coordinates.
RectF FrameGetClientRect(FrameId frame);
// On the screen: the frame, and where its children can be seen.
RectF FrameGetScreenRect(FrameId frame);
RectF FrameGetClipRect(FrameId frame);

// The size that the frame wants, with its insets. An available length of 0 is no limit.
constexpr float FRAME_LENGTH_UNBOUNDED = 100'000;  // what its classes see then
Coord2f FrameMeasure(FrameId frame, Coord2f available);
inline Coord2f FrameMeasureUnbounded(FrameId frame) { return FrameMeasure(frame, {0, 0}); }

// Changes with the fonts and the screen, for classes that keep what they have measured.
uint32_t FrameGetLayoutEpoch();

// The frame wants another size.
void FrameInvalidateSize(FrameId frame);
// The frame gets FRAME_MSG_LAYOUT again.
void FrameInvalidateLayout(FrameId frame);
