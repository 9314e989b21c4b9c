// Turns a line into a band of triangles, which keeps its width on slopes and in bends. On any thread.
//
//     ScoreBandBuild(heights, band);
//     std::ranges::copy(band.indices, GrDynasetLockIndices(set, band.indices.Count()).begin());
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

constexpr float SCORE_BAND_STEP = 32.0f / 15;  // from one height to the next

struct ScoreBand {
    TArray<Coord2f> points;
    TArray<uint16_t> indices;  // clockwise, with y upwards
};
// The first height lies before the band, which begins with the second height at x = 0. The memory of `band`
// is reused.
void ScoreBandBuild(std::span<const float> heights, ScoreBand& band);
