// Natural ground cover for a landscape: grass and flowers in the open, ferns and trees in woods, reeds and
// lilies near water, and some bushes and boulders. Roads stay clear, and so do plots, except for grass on
// grassy ones. The same land and plan always give the same cover. Any thread may call.
//
//     const Cover cover = CoverMake(land, {.clearings = {{WELL, 200}}});
//     casters.Append(cover.casters);                   // then TerrainCastShadows
//     map.chunks.Add({MAP_CHUNK_ZONES, cover.chunk, cover.files});
//     map.coverHeight = COVER_HEIGHT;
#pragma once

#include "Sandbox/Content/Land/Land.h"

constexpr float COVER_HEIGHT = 900;  // of the tallest tree

struct CoverPlan {
    uint8_t seed = 1;
    // Discs that stay clear of anything that blocks walkers: around start points, props and views.
    TArray<LandKnot> clearings = {};
    // Discs without any cover, not even grass: below floors that lie on the ground.
    TArray<LandKnot> bare = {};
    // Additional woods, without a forest floor.
    TArray<LandKnot> groves = {};
    float treeLine = 1500;  // firs grow up to this height
};

struct Cover {
    ByteArray chunk;  // Stripped
    TArray<FilePath> files;
    TArray<TerrainCaster> casters;  // of its trees, bushes and boulders
};
Cover CoverMake(const Land& land, const CoverPlan& plan = {});
