#include "Sandbox/Content/Land/Land.h"

#include <gtest/gtest.h>

#include "Engine/Gr/Img/Image.h"
#include "Engine/Map/Terrain/Ground/TrnQuery.h"
#include "Engine/Map/Terrain/Make/TrnTileLayers.h"
#include "Sandbox/Content/Land/LandSteps.h"

namespace {

float GetSlopeDegrees(const Land& land, Coord2f at) {
    return std::acos(-TrnQueryGeoCellNormal(land.ground, at).z) * 180 / MATH_PI;
}

void ExpectGentleRoadsAndLevelPlots(const LandPlan& plan, const Land& land) {
    for (const LandCurve& course : land.roadCourses)
        for (const LandKnot& knot : course)
            for (const Coord2f aside : {Coord2f{0, 0}, {0.6f, 0}, {-0.6f, 0}, {0, 0.6f}, {0, -0.6f}}) {
                const Coord2f at = knot.at + aside * knot.radius;
                if (land.Sample(land.waterDistance, at) < 400) continue;
                ASSERT_LT(GetSlopeDegrees(land, at), 25) << at.x << " " << at.y;
            }
    for (size_t i = 0; i < plan.plots.Count(); ++i)
        LandForEachSample(land.ground, [&](Coord2i sample, Coord2f at) {
            if (LandGetDistance(plan.plots[i], at) > 0) return;
            ASSERT_NEAR(-land.ground.heights[sample], land.plotHeights[i], 3) << i;
        });
}

// Over slopes of less than 45 degrees, on dry land.
bool CanWalkToTheEdge(const Land& land, Coord2f from) {
    const RectF& map = land.ground.mapRect;
    TTrnGrid<uint8_t> isSeen(land.ground.dims);
    for (TArray<Coord2i> open = {MapGetCell(map, from, XY_DIST)}; !open.IsEmpty();) {
        const Coord2i tile = open.Pop();
        if (!MathRectContains({1, 1, land.ground.dims.x - 1, land.ground.dims.y - 1}, tile)) return true;
        const RectF rect = MapGetCellRect(map, tile, XY_DIST);
        if (std::exchange(isSeen[tile], true) || land.ground.heights[tile] > 0 ||
            std::min(GetSlopeDegrees(land, {rect.x0 + 9, rect.y1 - 9}),
                     GetSlopeDegrees(land, {rect.x1 - 9, rect.y0 + 9})) > 45)
            continue;
        for (const Coord2i step : {Coord2i{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) open.Add(tile + step);
    }
    return false;
}

bool IsShadow(const TrnGround& ground, Coord2f at) {
    TrnShadowBits bits;
    const Coord2i chunk = MapGetCell(ground.mapRect, at, CHUNK_DIMS);
    EXPECT_TRUE(TrnCodecShadowDecompress(ground.shadows[ground.GetChunkIndex(chunk)].stream, bits));
    const Coord2i bit = MapGetCell(ground.mapRect, at, 12) - chunk * 256 + Coord2i{8, 8};
    return bits[bit.y][bit.x / 8] << bit.x % 8 & 0x80;
}

}  // namespace

TEST(Land, TheValleyKeepsThePromisesOfItsPlan) {
    const LandPlan plan = LandPlanValley();
    const Land land = LandMake(plan);
    ExpectGentleRoadsAndLevelPlots(plan, land);
    EXPECT_FALSE(CanWalkToTheEdge(land, plan.plots[0].at));
    EXPECT_GT(land.GetHeight(plan.islands[0].at), 100);
    LandForEachSample(land.ground, [&](Coord2i sample, Coord2f) {
        if (std::abs(land.waterDistance[sample]) < 200) return;
        ASSERT_EQ(land.ground.heights[sample] > 0, land.waterDistance[sample] < 0)
            << sample.x << " " << sample.y;
    });

    std::set<uint8_t> tiles;
    MapForEachCell({0, 0, land.ground.dims.x, land.ground.dims.y}, [&](Coord2i square) {
        std::map<uint8_t, uint8_t> cells;
        for (int32_t corner = 0; corner < 4; ++corner)
            cells[land.ground.tileTypes[land.ground.tileIds[square + Coord2i{corner % 2, corner / 2}]]] |=
                1 << corner;
        size_t layers = 0;
        for (const auto& [type, cell] : cells) layers += layers && TRN_CELLS[cell].second ? 2 : 1;
        ASSERT_LE(layers, TRN_LAYERS_MAX);
        tiles.insert(cells.begin()->first);
    });
    EXPECT_EQ(tiles.size(), LAND_TILES);
}

TEST(Land, ATownHasItsPlotsSideBySideAndAGapForItsBridge) {
    LandPlan plan = {.rect = {-6144, -6144, 6144, 6144}, .rimWidth = 2400, .rimHeight = 1800};
    plan.ridges = {{{{{-1800, 1800}, 2200, 900}}, 0.3f}};
    plan.waters = {{{{{1800, -6500}, 300}, {{1400, 0}, 300}, {{2400, 6500}, 300}}, 120, 700}};
    for (float x = -2600; x < 0; x += 700) plan.plots.Add({{x, -900}, {170, 200}, 0.2f});
    plan.roads = {{{{{-3200, -300}, 140}, {{0, -200}, 140}, {{3400, 200}, 140}}, LAND_TILE_COBBLES},
                  {{{{-1000, -2500}, 90}, {{400, -1700}, 90}, {{200, 300}, 90}, {{-1800, 1800}, 90}}}};
    for (plan.seed = 1; plan.seed < 4; ++plan.seed) {
        const Land land = LandMake(plan);
        ExpectGentleRoadsAndLevelPlots(plan, land);
        EXPECT_FALSE(CanWalkToTheEdge(land, {0, -200})) << plan.seed;
        EXPECT_LT(land.GetHeight({1570, 0}), -10);
    }
}

TEST(Land, ShadowsFallEastAsLongAsTheSunSays) {
    TrnGround ground({0, 0, 2 * CHUNK_DIMS, CHUNK_DIMS}, 0);
    ground.shading.lightElevation = std::atan(0.5f);
    for (int32_t y = 0; y < 8; ++y) ground.heights[{30, y}] = -300;
    TerrainCastShadows(
        ground, std::array{TerrainCaster{TERRAIN_CASTER_BOX, {1000, 500}, {100, 50}, 0, 200, MATH_PI / 2},
                           TerrainCaster{TERRAIN_CASTER_POST, {1000, 1500}, {80, 80}, 300, 400}});
    for (const Coord2f dark : {Coord2f{2950, 2800}, {3420, 2800}, {1430, 590}, {1700, 1500}})
        EXPECT_TRUE(IsShadow(ground, dark)) << dark.x;
    for (const Coord2f lit :
         {Coord2f{2850, 2800}, {3510, 2800}, {1470, 500}, {930, 500}, {1200, 620}, {1300, 1500}})
        EXPECT_FALSE(IsShadow(ground, lit)) << lit.x;
}

// The near form shows a quadrant from its texel 8 to its texel 119.
TEST(Land, AnyTwoQuadrantsJoinAlsoWhenTurned) {
    for (const ELandTile tile : {LAND_TILE_COBBLES, LAND_TILE_MEADOW}) {
        const CImage image = LandPaintTile(tile);
        const auto get = [&](int32_t quadrant, Coord2i at, int channel) -> int {
            return static_cast<uint8_t>(
                image.GetBits()[((quadrant / 2 * 128 + at.y) * 256 + quadrant % 2 * 128 + at.x) * 4 +
                                channel]);
        };
        float straight = 0, turned = 0, unrelated = 0;
        for (int32_t y = 8; y < 120; ++y) {
            straight += std::abs(get(0, {119, y}, 1) - get(3, {8, y}, 1));
            turned += std::abs(get(1, {119, y}, 1) - get(2, {119, 127 - y}, 1));
            unrelated += std::abs(get(1, {119, y}, 1) - get(2, {60, y}, 1));
            // The south edge, the north-east corner, the west edge and the south-east corner.
            EXPECT_EQ(get(0, {y, 8}, 3) + get(1, {8, y}, 3) + get(2, {119, y}, 3) + get(3, {y, 8}, 3), 0);
            EXPECT_EQ(get(0, {y, 119}, 3) + get(2, {8, y}, 3), 2 * 255);
        }
        EXPECT_LT(straight, unrelated / 3);
        EXPECT_LT(turned, unrelated * 0.7f) << "only the light comes from the other side";
    }
}
