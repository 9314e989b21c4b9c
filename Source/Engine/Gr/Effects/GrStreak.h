// Streaks, or trails: ribbons that moving things leave behind and that fade away, such as a swung blade. Each
// emitter follows two points, the ends of the ribbon's front edge.
//
//     const HGrStreak streak = GrStreakCreate();
//     GrStreakAddEmitter(streak, {.lifetime = 0.4f, .dropPeriod = 0.02f});
//     const HGrModel model = GrModelCreate({{.geometry = streak, .material = glow}});
//     GrStreakMoveEmitter(streak, 0, seconds, hilt, tip);  // whenever the blade moves
//     GrStreakUpdateBounds(streak);                        // after the last emitter
//
// Numbers that make no sense in a model's data are set right, and named in the log. On the interactive
// thread.
#pragma once

#include "Engine/Gr/Scene/GrGeoset.h"

class CGrStreak;
using HGrStreak = THandle<CGrStreak>;
template <>
inline constexpr bool HANDLE_IS_A<CGrStreak, CGrGeometry> = true;

enum EGrStreakFlags : uint32_t {
    GR_STREAK_KEEP_ALPHA = 0x1,     // doesn't fade
    GR_STREAK_STILL_TEXTURE = 0x2,  // the texture stays where it was laid, and doesn't follow the front
    GR_STREAK_BY_DISTANCE = 0x4,    // lifetime and period are how far the first point moves, not seconds
};
struct GrStreakEmitterDesc {
    float lifetime;    // above 0
    float dropPeriod;  // how often an edge is left behind; above 0
    float textureScale = 1;
    uint32_t flags = 0;
};
struct GrStreakPoint {
    Coord3f position;
    Coord3f velocity;  // with which it drifts once it is left behind
};

HGrStreak GrStreakCreate(uint32_t transformIndex = 0);
// Returns the emitter's number.
uint32_t GrStreakAddEmitter(const HGrStreak& streak, const GrStreakEmitterDesc& desc);
void GrStreakMoveEmitter(const HGrStreak& streak, uint32_t emitter, float seconds, const GrStreakPoint& first,
                         const GrStreakPoint& second);
void GrStreakSetEmitterColor(const HGrStreak& streak, uint32_t emitter, uint32_t color);  // ARGB 8888
void GrStreakUpdateBounds(const HGrStreak& streak);
