// The order in which frames are drawn, the commands that draw them, and what lies under a point. Order and
// commands are kept until something makes them invalid. For the engine alone.
#pragma once

#include "Engine/Frame/IFrame.h"

// The order

void IFrameDrawInvalidateOrder();
// The visible frames from back to front. Valid until any handler runs.
std::span<Frame* const> IFrameDrawGetOrder();
// The higher is drawn later. 0 for a frame that isn't drawn.
uint32_t IFrameDrawGetPosition(const Frame& frame);

// For each frame of the order, where a hit test needs to ask it.
std::span<const RectF> IFrameDrawGetHitAreas();
// For a frame whose rectangle or classes have changed.
void IFrameDrawUpdateHitArea(const Frame& frame);
void IFrameDrawFreeOrder();

// The commands

void IFrameDrawInvalidateCommands();
// Costs no more than the frames that are drawn together with it, and mostly no more than its own models.
void IFrameDrawOnModelsChange(Frame& frame);
void IFrameDrawPass(float seconds);
void IFrameDrawFreeCommands();

// Hit tests. They go from the front to the first modal frame, and ask those that have all of the mask's
// flags. Points are on the screen.

struct FrameHit {
    Frame* frame = nullptr;
    uint32_t element = FRAME_HIT_NONE;
};
FrameHit IFrameHitTestPoint(Coord2f point, uint32_t mouseMask);
// The nearest within the radius. What lies behind all of a hit frame doesn't count.
FrameHit IFrameHitTestNearest(Coord2f point, float radius, uint32_t mouseMask);
// A frame that is found by its mouse flags has no element. A mouse mask of 0 finds none.
FrameHit IFrameHitTestTouch(Coord2f point, uint32_t touchMask, uint32_t mouseMask);
