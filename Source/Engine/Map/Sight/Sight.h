// Line of sight: whether a segment passes through a solid of a placed model, and where. The placements lie in
// a BSP over the map, which halves it along x and y in turn.
//
// An StSight belongs to one thread; another makes its own over the same data. Queries don't allocate.
//
//     StSight sight = TRY(StLoad(chunk));
//     if (const std::optional<float> hit = StQuery(sight, head, camera, ST_FLAG_CAMERA, lensRadius))
//         camera = head + (camera - head) * *hit;
#pragma once

#include <functional>
#include <memory>

#include "Engine/Map/Sight/SightData.h"

struct StSight {
    explicit StSight(std::shared_ptr<const StData> staticData);

    std::shared_ptr<const StData> data;
    TArray<uint32_t> placementStates;
    TArray<uint32_t> queryStamps;  // the last query that tested each placement: several nodes may list it
    uint32_t queryCount = 0;
};

// For a map without a sight chunk: nothing blocks.
StSight StCreateDefault();
// Reads a Bloated chunk.
Result<StSight> StLoad(std::span<const std::byte> chunk);

// For solids with ST_FLAG_STATE_1 or ST_FLAG_STATE_2. An unknown key is ignored.
void StSetEnabled(StSight& sight, uint32_t key, uint32_t state);

// The fraction of the segment, below 1, at which it enters the nearest solid of the categories in `flags`; no
// flags at all mean ST_FLAG_SIGHT. A solid around the start blocks only a thick segment, at 0. The radius is
// in the models' units, and so grows with their scale.
std::optional<float> StQuery(StSight& sight, const Coord3f& start, const Coord3f& end, uint32_t flags,
                             float radius = 0);

// As the map is asked: with ST_FLAG_TERRAIN the terrain blocks too. `hitTerrain` gives its fraction.
constexpr uint32_t ST_FLAG_TERRAIN = 0x10;
std::optional<float> StQueryWithTerrain(StSight& sight, const Coord3f& start, const Coord3f& end,
                                        uint32_t flags, float radius,
                                        const std::function<std::optional<float>()>& hitTerrain);
