#include "Vq/Ui/Game/Score/ScoreBand.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float STEP = SCORE_BAND_STEP, HALF_WIDTH = 1.5f;

Coord2f GetNormal(float rise) { return Coord2f{-rise, STEP} * (HALF_WIDTH / std::hypot(STEP, rise)); }

// Where an edge that rises by `edgeRise` in a step meets the line through `point`. The result stays on the
// edge.
Coord2f Meet(Coord2f edge, float edgeRise, Coord2f point, float rise) {
    const float cross = STEP * rise - edgeRise * STEP;
    const Coord2f way = point - edge;
    const float t = cross == 0 ? 1 : std::clamp((way.x * rise - way.y * STEP) / cross, 0.0f, 1.0f);
    return edge + Coord2f{STEP, edgeRise} * t;
}

}  // namespace

void ScoreBandBuild(std::span<const float> heights, ScoreBand& band) {
    band.points.Clear();
    band.indices.Clear();
    if (heights.size() < 3) return;
    const auto add = [&](Coord2f point) { return static_cast<uint16_t>(band.points.Add(point)); };
    const auto addTriangle = [&](uint16_t a, uint16_t b, uint16_t c) {
        for (const uint16_t index : {a, b, c}) band.indices.Add(index);
    };

    const Coord2f first = {0, heights[1]}, opening = GetNormal(heights[1] - heights[0]);
    uint16_t upper = add(first + opening), lower = add(first - opening);
    for (size_t i = 1; i < heights.size(); ++i) {
        const float before = heights[i] - heights[i - 1];
        const float after = i + 1 < heights.size() ? heights[i + 1] - heights[i] : 0;
        const Coord2f point = {float(i - 1) * STEP, heights[i]}, last = {point.x - STEP, heights[i - 1]};
        const Coord2f edge = GetNormal(before), normal = GetNormal(after);
        const bool isStraight = std::abs(after - before) < STEP;
        const bool bendsUp = after > before;

        Coord2f nextUpper = point + normal, nextLower = point - normal;
        if (!isStraight) {
            const Coord2f outer = bendsUp ? nextUpper : nextLower;
            nextUpper = Meet(last + edge, before, outer, after);
            nextLower = Meet(last - edge, before, outer, after);
        }
        const uint16_t cutUpper = add(nextUpper), cutLower = add(nextLower);
        addTriangle(upper, cutUpper, cutLower);
        addTriangle(upper, cutLower, lower);
        // Fills the gap on the outside of the bend.
        const bool isCutBelow = isStraight || bendsUp;
        const uint16_t corner = add(isCutBelow ? point - normal : point + normal);
        addTriangle(cutLower, cutUpper, corner);
        upper = isCutBelow ? cutUpper : corner;
        lower = isCutBelow ? corner : cutLower;
    }
}
