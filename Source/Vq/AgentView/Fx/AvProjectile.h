// Projectiles: models that fly to a point in a given time, on an arc that clears the terrain. The arc is
// fixed at the launch, and follows no agent.
#pragma once

#include "Engine/Model/Model.h"

// A flight path. At time t the position is start + velocity·t, lowered by `gravity`·t².
struct AvArc {
    Coord3f start, velocity;
    float gravity;

    Coord3f GetPosition(float t) const { return start + velocity * t + Coord3f{0, 0, gravity * t * t}; }
    Coord3f GetVelocity(float t) const { return velocity + Coord3f{0, 0, 2 * gravity * t}; }
};
// `terrain` is the ground's profile from start to end. Nothing if the throw would be too steep.
std::optional<AvArc> AvProjFitArc(const Coord3f& start, const Coord3f& end, float seconds,
                                  std::span<const Coord3f> terrain);

struct AvProjDesc {
    FilePath file;
    Coord3f start, end;
    float seconds;
    uint32_t streakClass = 0;
    bool facesBackward = false;
};
// False if `seconds` is 0, the file isn't loaded, or the distance is below 12 or above 5,000 units.
bool AvProjCreate(const AvProjDesc& desc);
// Appends the models to be drawn.
void AvProjUpdateAll(float seconds, TArray<HGrModel>& models);
void AvProjShutdown();
size_t AvProjGetCount();
