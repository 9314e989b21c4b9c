// What grows on a landscape by itself: grass and flowers in the open, ferns and trees in its woods, reeds and
// lilies at its waters, bushes and boulders here and there. Roads stay clear, and so do plots, but for grass
// where they are grassy. The same land and plan give the same cover; any thread.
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
    // Discs in which nothing stands that is in a walker's way: round start points, placed props and views.
    TArray<LandKnot> clearings = {};
    // Discs in which not even grass grows: under floors that lie on the ground.
    TArray<LandKnot> bare = {};
    // More woods than the land has a forest floor for.
    TArray<LandKnot> groves = {};
    float treeLine = 1500;  // the height up to which firs climb the mountains
};

struct Cover {
    ByteArray chunk;  // Stripped
    TArray<FilePath> files;
    TArray<TerrainCaster> casters;  // of its trees, bushes and boulders
};
Cover CoverMake(const Land& land, const CoverPlan& plan = {});
