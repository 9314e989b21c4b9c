// Everything that the core can ask of a driver, as one record for each kind. The records are small and are
// copied about; what they point to lives in the queue's memory until the driver has run them (see
// CDdiQueue::Copy).
#pragma once

#include <variant>

#include "Base/Rtl/BitArray.h"
#include "Engine/Gr/Ddi/DdiDraw.h"
#include "Engine/Gr/Img/Image.h"

struct DdiServices;
class IWindow;

// The device's life

struct DdiCmdCreateContext {
    uint32_t adapter;
    const DdiServices* services;  // outlive the context
};
struct DdiCmdDestroyContext {};
struct DdiCmdReset {};
struct DdiCmdApplySettings {
    uint32_t settings;  // EDdiSettings
};
struct DdiCmdDisableCaps {
    uint32_t caps;  // EGrCaps
};

// States. Outside a frame they are only stored, and DdiCmdApplySettings puts them into force.

struct DdiCmdSetViewport {
    RectF rect;  // fractions of the target, y up
    bool applyNow;
};
struct DdiCmdSetClipPlanes {
    std::span<const Plane> planes;
    bool applyNow;
};
struct DdiCmdSetHaze {
    uint32_t color;  // ARGB 8888; alpha is not used
    float nearDistance;
    float farDistance;  // 0 or below near: no haze
    bool applyNow;
};
struct DdiCmdSetHazeRange {
    float start;
    float end;  // not above start: no range
    bool applyNow;
};
struct DdiCmdSetLight {
    uint32_t slot;
    DdiLight light;
};

// Drawing

enum EGrClear : uint32_t {
    GR_CLEAR_COLOR = 1,
    GR_CLEAR_DEPTH = 2,
    GR_CLEAR_STENCIL = 4,
};
struct DdiCmdClear {
    uint32_t flags;  // EGrClear
    uint32_t color;  // ARGB 8888
};
struct DdiCmdSetTarget {
    uint32_t textureId;       // DDI_INVALID_ID: the back buffer
    uint32_t depthTextureId;  // DDI_INVALID_ID: the driver's own
    bool useDepth;
};
struct DdiCmdDrawBatch {
    uint32_t ambientColor;  // ARGB 8888
    // In the order of drawing. Neighbours with the same shader form a run: each of its passes goes over the
    // whole run before the next one.
    std::span<const DdiDraw* const> draws;
};
struct DdiCmdPresent {
    bool skip;  // the back buffer holds nothing worth showing, because the device was reset
};
// Gets all ready that the first draw with a material needs. Fails when the driver can't draw with it.
struct DdiCmdBindShader {
    uint32_t shaderId;  // all as in DdiDraw
    uint32_t shaderFlags;
    uint32_t materialId;
    uint32_t materialFlags;
    uint32_t fvf = 0;  // of what will be drawn with it; 0 if that isn't known
};

// Pixels

// Copies the back buffer into the texture, which has its size.
struct DdiCmdCopyBackBuffer {
    uint32_t textureId;
};
// Converts the current target's image into this one, which keeps what it held where there is none. When the
// sizes differ, what both have is copied.
struct DdiCmdReadBack {
    const ImgView* dest;
};

// The window

struct DdiCmdGetWindow {
    IWindow** window;  // null when the driver has none
};
struct DdiCmdSetCursor {
    uint32_t textureId;  // DDI_INVALID_ID: none
    Coord2i hotspot;
};

// Objects

struct DdiCmdDestroyObject {
    EDdiId type;
    uint32_t id;
};
// Textures that this frame needs: the driver makes those that it lacks.
struct DdiCmdUseTextures {
    const CBitArray* textureIds;
};
// Part of a texture's image has changed.
struct DdiCmdUpdateTexture {
    uint32_t textureId;
    TRect<uint32_t> rect;  // of the first level
};

// A driver handles every kind, or doesn't compile:
//
//     for (const DdiCommand& command : commands)
//         result = std::visit([&](const auto& c) { return context.Run(c); }, command);
using DdiCommand =
    std::variant<DdiCmdCreateContext, DdiCmdDestroyContext, DdiCmdReset, DdiCmdApplySettings,
                 DdiCmdDisableCaps, DdiCmdSetViewport, DdiCmdSetClipPlanes, DdiCmdSetHaze, DdiCmdSetHazeRange,
                 DdiCmdSetLight, DdiCmdClear, DdiCmdSetTarget, DdiCmdDrawBatch, DdiCmdPresent,
                 DdiCmdBindShader, DdiCmdCopyBackBuffer, DdiCmdReadBack, DdiCmdGetWindow, DdiCmdSetCursor,
                 DdiCmdDestroyObject, DdiCmdUseTextures, DdiCmdUpdateTexture>;

// The three queues of a device, which a flush sends in this order: drivers first let go what is no more, then
// bring their textures up to date, then draw.
enum EDdiQueue : uint8_t {
    DDI_QUEUE_DESTROY,
    DDI_QUEUE_TEXTURES,
    DDI_QUEUE_DRAW,
    GR_QUEUES,
};
template <class Command>
inline constexpr EDdiQueue DDI_QUEUE_OF = DDI_QUEUE_DRAW;
template <>
inline constexpr EDdiQueue DDI_QUEUE_OF<DdiCmdDestroyObject> = DDI_QUEUE_DESTROY;
template <>
inline constexpr EDdiQueue DDI_QUEUE_OF<DdiCmdUseTextures> = DDI_QUEUE_TEXTURES;
template <>
inline constexpr EDdiQueue DDI_QUEUE_OF<DdiCmdUpdateTexture> = DDI_QUEUE_TEXTURES;
