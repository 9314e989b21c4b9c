// Small things that all kinds of views need.
#pragma once

#include "Base/Rtl/Log.h"
#include "Engine/Map/Base/AgentPoint.h"
#include "Engine/Model/Model.h"
#include "Engine/Text/CodedString.h"

struct AvRay {
    Coord3f origin;
    Coord3f direction;  // a unit vector
};
// Upright. As z grows downward, the top is the smaller one.
struct AvCylinder {
    Coord2f center;
    float radius, top, bottom;
};
// Whether the ray meets it nearer than `distance`, which becomes the hit's.
bool AvUtilHitCylinder(const AvCylinder& cylinder, const AvRay& ray, float& distance);

constexpr Coord2f AvFlat(const Coord3f& point) { return {point.x, point.y}; }
constexpr uint32_t AvWithAlpha(uint32_t color, uint8_t alpha) {
    return (color & 0xFFFFFF) | uint32_t{alpha} << 24;
}

// Far beyond any map's edge is as bad as no number.
inline bool AvIsFinite(const AgentPoint& point) {
    return std::abs(point.x) < 1e6f && std::abs(point.y) < 1e6f;
}

// No model is made smaller or larger than this.
constexpr float AV_SCALE_MIN = 0.05f, AV_SCALE_MAX = 20;

// A model that only adorns the scene. Null where its file is missing, so that no stand-in is shown.
HModel AvUtilCreateModel(FileId file, const Coord3f& position, uint32_t createFlags = 0);

// Writes the line behind the name, once that is decoded.
void AvLogAgent(CodedView name, std::string_view line);

template <class... Functions>
struct TAvOverload : Functions... {
    using Functions::operator()...;
};
template <class... Functions>
TAvOverload(Functions...) -> TAvOverload<Functions...>;
