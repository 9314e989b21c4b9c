#include "Engine/Map/Terrain/Ground/TrnIntensity.h"

namespace {

// The normal of a triangle that falls so much over one tile towards the east and the south. It points into
// the ground, as the light does.
Coord3f GetNormal(float eastward, float southward) {
    const Coord3f normal = {-eastward, -southward, XY_DIST};
    return normal * (1 / MathLength(normal));
}

}  // namespace

void TrnTexIntensityBuild(const TTrnGrid<float>& heights, float elevationRadians, const RectI& samples,
                          TTrnGrid<uint8_t>& intensity) {
    const Coord3f light = {std::cos(elevationRadians), 0, std::sin(elevationRadians)};
    const Coord2i last = heights.GetDims();
    const RectI rect = MathRectIntersect(samples, {0, 0, last.x + 1, last.y + 1});
    for (int32_t y = rect.y0; y < rect.y1; ++y) {
        const auto above = heights.GetRow(std::max(y - 1, 0)), row = heights.GetRow(y),
                   below = heights.GetRow(std::min(y + 1, last.y));
        for (int32_t x = rect.x0; x < rect.x1; ++x) {
            const float west = row[x] - row[std::max(x - 1, 0)], east = row[std::min(x + 1, last.x)] - row[x];
            const float north = row[x] - above[x], south = below[x] - row[x];
            const Coord3f sum = GetNormal(west, north) + GetNormal(east, north) + GetNormal(west, south) +
                                GetNormal(east, south);
            const float away = 1 - std::clamp(MathDot(sum, light) / MathLength(sum), 0.0f, 1.0f);
            intensity[{x, y}] = static_cast<uint8_t>(255 * (1 - away * away * away * away) + 0.5f);
        }
    }
}
