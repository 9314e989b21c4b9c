// Small helpers for all kinds of views.
#pragma once

#include "Base/Rtl/Log.h"
#include "Engine/Map/Base/AgentPoint.h"
#include "Engine/Model/Model.h"
#include "Engine/Text/CodedString.h"

struct AvRay {
    Coord3f origin;
    Coord3f direction;  // a unit vector
};
// A vertical cylinder. z grows downwards, so `top` is less than `bottom`.
struct AvCylinder {
    Coord2f center;
    float radius, top, bottom;
};
// Whether the ray hits the cylinder within `distance`, which becomes the hit's.
bool AvUtilHitCylinder(const AvCylinder& cylinder, const AvRay& ray, float& distance);

constexpr Coord2f AvFlat(const Coord3f& point) { return {point.x, point.y}; }
constexpr uint32_t AvWithAlpha(uint32_t color, uint8_t alpha) {
    return (color & 0xFFFFFF) | uint32_t{alpha} << 24;
}

// Points far beyond any map's edge don't count as finite.
inline bool AvIsFinite(const AgentPoint& point) {
    return std::abs(point.x) < 1e6f && std::abs(point.y) < 1e6f;
}

// Limits for the scale of any model.
constexpr float AV_SCALE_MIN = 0.05f, AV_SCALE_MAX = 20;

// A decorative model. Null if its file is missing, so that no placeholder is shown.
HModel AvUtilCreateModel(FileId file, const Coord3f& position, uint32_t createFlags = 0);

// Logs the name and the line, once the name is decoded.
void AvLogAgent(CodedView name, std::string_view line);
void AvLogShutdown();  // drops the lines that still wait for that

template <class... Functions>
struct TAvOverload : Functions... {
    using Functions::operator()...;
};
template <class... Functions>
TAvOverload(Functions...) -> TAvOverload<Functions...>;
