// A frame's models and opacity, and the pass that keeps them up to date. For the engine alone.
#pragma once

#include <array>

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Gr/Scene/GrTransform.h"

struct Frame;

// Models stay in their frame's coordinates. The camera takes them to its place on the screen.
struct FrameView {
    RectF area = {};  // of the screen, which fills the viewport
    Coord2f origin = {};
    HGrCamera camera;
};

struct FrameLayer {
    TArray<HGrModel> models;
    // Where its batch has them.
    uint32_t slot = 0, offset = 0, count = 0;
};

struct FrameFade {
    float source = 0, target = 0;
    float seconds = 0, elapsed = 0;
    uint32_t flags = 0;
};

struct FrameContent {
    TArray<FrameLayer> layers;  // up to the highest that ever had a model
    uint32_t invalidLayers = FRAME_CONTENT_ALL;
    float opacity = 1;
    FrameView visibleView, clipView;
    FrameFade fade;

    // The dimming behind a modal frame
    HGrModel dim;
    float dimSeconds = 0;

    uint32_t drawLevel = 0;
    uint32_t drawPosition = 0;  // see IFrameDrawGetPosition
    // The draw commands that it was last in, and there the batches of its lower, client and top layers.
    static constexpr uint32_t NOT_DRAWN = ~0u;
    uint32_t commandsNumber = 0;
    std::array<uint32_t, 3> batches = {};
};

constexpr bool IFrameContentIsClientLayer(uint32_t layer) {
    return layer >= FRAME_CONTENT_CLIENT && layer < FRAME_CONTENT_TOP;
}

void IFrameContentOnCreate(Frame& frame);
void IFrameContentOnStateChange(Frame& frame, uint32_t changed);
// The frame's rectangles may have moved, but kept their sizes.
void IFrameContentOnMove(Frame& frame);
void IFrameContentOnDestroy(Frame& frame);
void IFrameContentInvalidate(Frame& frame, uint32_t layerMask);
void IFrameContentInvalidateTree(Frame& frame);
void IFrameContentPass(float seconds);

// A camera that shows the area, with a model's origin at the given point. It replaces the current projection
// and view.
HGrCamera IFrameContentMakeCamera(const RectF& area, Coord2f origin);

// Opacity
uint8_t IFrameOpacityGetAlpha(const Frame& frame);
void IFrameOpacityDestroyFaded();
void IFrameOpacityAdvance(float seconds);
// The dark over all that lies behind a modal frame.
void IFrameDimStart(Frame& frame);
void IFrameDimBuild(Frame& frame);
