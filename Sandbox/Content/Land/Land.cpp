#include "Sandbox/Content/Land/LandSteps.h"
#include "Sandbox/Content/Land/TerrainWriter.h"

namespace {

constexpr uint16_t SHADE_TINT = 0x0001;  // slightly blue
constexpr TrnShine WET_SHORE = {
    .normalScale = 0.3f, .shineHeight = 14, .shineScale = 260, .shineStrength = 0.7f};

LandGrid GetSlopes(const TrnGround& ground) {
    LandGrid slopes(ground.dims);
    LandForEachSample(ground, [&](Coord2i sample, Coord2f) {
        slopes[sample] = MathLength(LandGetGradient(ground.heights, sample));
    });
    return slopes;
}

// High in hollows, along the paths of rain, and near water.
LandGrid GetWetness(const Land& land, const LandGrid& heights, const LandGrid& flow) {
    const LandGrid surroundings = LandBlur(heights, 30), courses = LandBlur(flow, 1);
    LandGrid wetness(land.ground.dims);
    LandForEachSample(land.ground, [&](Coord2i sample, Coord2f) {
        const float hollow = std::clamp(
            (surroundings[sample] - heights[sample]) / (25 + 70 * land.slope[sample]), -1.0f, 1.0f);
        const float shore = PaintStep(1500, 200, land.waterDistance[sample]);
        wetness[sample] = std::clamp(
            0.38f + 0.3f * hollow + 0.3f * PaintStep(10, 90, courses[sample]) + 0.1f * shore, 0.0f, 1.0f);
    });
    return wetness;
}

}  // namespace

float Land::Sample(const LandGrid& grid, Coord2f at) const {
    const Coord2i tile = MapGetCellClamped(ground.mapRect, at, XY_DIST);
    const RectF rect = MapGetCellRect(ground.mapRect, tile, XY_DIST);
    const float u = std::clamp((at.x - rect.x0) / XY_DIST, 0.0f, 1.0f),
                v = std::clamp((rect.y1 - at.y) / XY_DIST, 0.0f, 1.0f);
    const auto along = [&](Coord2i west) { return PaintMix(grid[west], grid[west + Coord2i{1, 0}], u); };
    return PaintMix(along(tile), along(tile + Coord2i{0, 1}), v);
}

Land LandMake(const LandPlan& plan) {
    Land land;
    TrnGround& ground = land.ground = TrnGround(plan.rect, LAND_MAP_FLAGS);
    ground.chunkRange = 10 * CHUNK_DIMS;
    ground.shading = {.lightElevation = LAND_SUN_ELEVATION, .tintColor = SHADE_TINT};
    ground.shine = WET_SHORE;
    LandSetTiles(ground);

    LandGrid heights = LandShape(plan, land);
    const LandGrid flow = LandErode(heights, plan.seed);
    LandCloseRim(plan, land, heights);
    LandLevel(plan, land, heights);
    std::ranges::transform(heights.GetAll(), ground.heights.GetAll().begin(), std::negate());
    TerrainRoundHeights(ground);

    land.slope = GetSlopes(ground);
    land.wetness = GetWetness(land, heights, flow);
    LandPlaceTiles(plan, land);
    TerrainCastShadows(ground, plan.casters);
    return land;
}
