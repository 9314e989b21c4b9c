// Lightning: jagged bolts from sources to targets, as ribbons that face the camera. Each source strikes at
// its own period, at one of the targets that it may reach; a bolt then lives for a random time.
//
//     const HGrLightning storm = GrLightningCreate({.lifetime = {0.1f, 0.3f}, .halfWidth = 2});
//     GrLightningAddSource(storm, {.position = cloud}, 0.5f);
//     GrLightningAddTarget(storm, {.position = tree});
//     const HGrModel model = GrModelCreate({{.geometry = storm, .material = glow}});
//     GrLightningStep(storm, seconds);
//
// Numbers that make no sense in a model's data are set right, and named in the log. On the interactive
// thread.
#pragma once

#include "Engine/Gr/Effects/GrEffect.h"
#include "Engine/Gr/Scene/GrGeoset.h"

class CGrLightning;
using HGrLightning = THandle<CGrLightning>;
template <>
inline constexpr bool HANDLE_IS_A<CGrLightning, CGrGeometry> = true;

enum EGrLightningFlags : uint32_t {
    GR_LIGHTNING_OWN_TEXTURE_OFFSET = 0x1,  // the bolts don't show the same part of the texture
};
struct GrLightningDesc {
    uint32_t transformIndex = 0;
    GrRange lifetime = {1, 1};  // of a bolt, in seconds
    float strikeRate = 0;       // how often in a second the bolts take new shapes
    uint32_t segmentCount = 8;  // in which the bolts bend
    float scrollRate = 0;       // of the texture along the bolt, in a second
    float textureLength = 1;    // the length of bolt that the texture covers once
    float halfWidth = 1;
    float jitter = 0.2f;  // how far bolts bend, as a part of their length
    uint32_t flags = 0;
};
HGrLightning GrLightningCreate(const GrLightningDesc& desc);

// Where a bolt begins or ends: somewhere in a shape about the position. An unknown shape is just the
// position.
enum EGrLightningShape : uint32_t {
    GR_LIGHTNING_DISC,        // flat in x and y
    GR_LIGHTNING_HEMISPHERE,  // towards the bolt's other end
    GR_LIGHTNING_BALL,
};
struct GrLightningPoint {
    EGrLightningShape shape = GR_LIGHTNING_DISC;
    GrRange size = {0, 0};
    Coord3f position{};
};
constexpr uint32_t GR_LIGHTNING_ALL = ~0u;
// The period is at least a hundredth of a second. Bit i of the mask is target i. Both return the number of
// what they add. What comes after the first 32 is never struck, and never strikes.
uint32_t GrLightningAddSource(const HGrLightning& lightning, const GrLightningPoint& point, float period,
                              uint32_t targetMask = GR_LIGHTNING_ALL);
uint32_t GrLightningAddTarget(const HGrLightning& lightning, const GrLightningPoint& point);
// Living bolts move along.
void GrLightningSetSource(const HGrLightning& lightning, uint32_t source, const GrLightningPoint& point,
                          float period, uint32_t targetMask = GR_LIGHTNING_ALL);
void GrLightningSetTarget(const HGrLightning& lightning, uint32_t target, const GrLightningPoint& point);
// Over the bolts' ages.
void GrLightningSetColorRamp(const HGrLightning& lightning, std::span<const GrColorKey> keys);

// With the sources and targets that are enabled. Returns whether there are bolts. A step is at most a second.
bool GrLightningStep(const HGrLightning& lightning, float seconds, uint32_t sourceMask = GR_LIGHTNING_ALL,
                     uint32_t targetMask = GR_LIGHTNING_ALL);
