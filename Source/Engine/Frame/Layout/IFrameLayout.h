// A frame's rectangles, and the pass that computes them. For the engine alone.
#pragma once

#include "Engine/Frame/Layout/FrameRect.h"

struct Frame;

struct FrameRects {
    // On the screen
    RectF frame = {};
    RectF client = {};
    RectF clip = {};  // where its children can be seen

    FramePlacement placement;
    Coord2u defaultSize = {};
    Coord2u maxSize = {};
    Coord2f scrollOffset = {};
};

struct FrameLayoutAnchor {
    uint32_t childCode;
    uint32_t flags;
    uint32_t siblingCode;
};

inline Coord2f IFrameRectGetCorner(const RectF& rect) { return {rect.x0, rect.y0}; }
inline RectF IFrameRectMove(const RectF& rect, Coord2f by) {
    return {rect.x0 + by.x, rect.y0 + by.y, rect.x1 + by.x, rect.y1 + by.y};
}
// The frame's rectangle in its own coordinates.
inline RectF IFrameRectGetLocal(const FrameRects& rects) {
    return IFrameRectMove(rects.frame, -IFrameRectGetCorner(rects.client));
}
// Takes the other's lengths where it has none.
inline void IFrameSizeFill(Coord2f& size, Coord2f other) {
    if (size.x == 0) size.x = other.x;
    if (size.y == 0) size.y = other.y;
}
inline bool IFrameSizeHasGap(Coord2f size) { return size.x == 0 || size.y == 0; }

// Placement

// What the placement alone gives, in the parent's coordinates.
RectF IFrameRectFromPlacement(const Frame& frame);
Coord2f IFrameRectGetParentSize(const Frame& frame);
// With what the forms say.
Coord2f IFrameRectGetDefaultSize(const Frame& frame);
Coord2f IFrameRectGetMaxSize(const Frame& frame);
// The upper left corner, with y down from the parent's. Setting it makes the frame follow the left and the
// top.
Coord2f IFrameRectGetPosLeftTop(const Frame& frame);
void IFrameRectSetPosLeftTop(Frame& frame, Coord2f position);

// The pass

Coord2f IFrameMeasure(Frame& frame, Coord2f available);
void IFrameLayoutQueue(Frame& frame);
// Tells the parent that the frame has come, is gone or wants another size, as far as its styles ask for it.
void IFrameLayoutTellParent(const Frame& frame);
// Forgets all rectangles.
void IFrameRelayoutAll();
void IFrameLayoutPass();

// Anchors

Coord2f IFrameAnchorsMeasure(Frame& frame, Coord2f available);
void IFrameAnchorsPlace(Frame& frame);
