// An environment and its water without a map, around whatever is to be drawn. Needs a device.
#pragma once

#include "Engine/Map/Environment/Environment.h"
#include "Sandbox/Content/Scenery/SceneryWriters.h"

constexpr RectF BACKDROP_MAP = {-4 * CHUNK_DIMS, -4 * CHUNK_DIMS, 4 * CHUNK_DIMS, 4 * CHUNK_DIMS};

class CBackdrop {
public:
    explicit CBackdrop(EnvData data, const TrnGround* ground = nullptr);

    // Update and Draw set projection and view.
    void Update(float seconds, const Coord3f& eye, const Coord3f& target, float aspect = 16.0f / 9);
    // After an update in which no time passes. The water mirrors the models.
    void Draw(const Coord3f& eye, const Coord3f& target, std::span<const HGrModel> models = {},
              float aspect = 16.0f / 9);

    const MapWaterPtr water;
    CEnvironment environment;
};
