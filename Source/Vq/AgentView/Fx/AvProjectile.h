// Projectiles: models that fly to a point in a given time, on an arc that clears the terrain. They follow no
// agent: the arc is fixed at the launch.
#pragma once

#include "Engine/Model/Model.h"

// A way of so many seconds: the position at t is start + velocity·t, and `gravity`·t² lower.
struct AvArc {
    Coord3f start, velocity;
    float gravity;

    Coord3f GetPosition(float t) const { return start + velocity * t + Coord3f{0, 0, gravity * t * t}; }
    Coord3f GetVelocity(float t) const { return velocity + Coord3f{0, 0, 2 * gravity * t}; }
};
// `terrain` is the ground's outline under the way, from the start to the end. None when it would take too
// steep a throw.
std::optional<AvArc> AvProjFitArc(const Coord3f& start, const Coord3f& end, float seconds,
                                  std::span<const Coord3f> terrain);

struct AvProjDesc {
    FilePath file;
    Coord3f start, end;
    float seconds;
    uint32_t streakClass = 0;
    bool facesBackward = false;
};
// Whether it flies: not without time, nor before its file is loaded, nor under 12 or over 5,000 units.
bool AvProjCreate(const AvProjDesc& desc);
// Appends what is to be drawn.
void AvProjUpdateAll(float seconds, TArray<HGrModel>& models);
void AvProjShutdown();
size_t AvProjGetCount();
