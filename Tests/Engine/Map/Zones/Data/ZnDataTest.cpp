#include <gtest/gtest.h>

#include "Base/Rtl/Random.h"
#include "Engine/Map/Zones/Data/ZnPopulator.h"
#include "Tests/Engine/Map/Zones/Fixture/CoverFixture.h"
#include "Tests/LogCapture.h"

TEST(ZnBsp, AgreesWithCountingCrossingsOnRandomPolygons) {
    CRandom random(5);
    for (int32_t count = 3; count <= 100; ++count) {
        TArray<Coord2f> corners;
        for (int32_t i = 0; i < count; ++i) {
            const float radians = -2 * MATH_PI * float(i) / float(count);
            corners.Add(Coord2f{std::cos(radians), std::sin(radians)} * (300 + 2000 * random.GetFloat()));
        }
        const CZnBsp polygon(corners);
        for (int32_t i = 0; i < 200; ++i) {
            const Coord2f at = {4600 * random.GetFloat() - 2300, 4600 * random.GetFloat() - 2300};
            bool isInside = false;
            float gapSq = INFINITY;
            for (Coord2f a = corners.Top(); const Coord2f b : corners) {
                isInside ^=
                    (a.y > at.y) != (b.y > at.y) && at.x < a.x + (b.x - a.x) * (at.y - a.y) / (b.y - a.y);
                gapSq = std::min(gapSq, MathSegmentDistSq2d(at, a, b));
                a = b;
            }
            if (gapSq < 1) continue;
            ASSERT_EQ(polygon.ContainsPoint(at), isInside) << count;
            ASSERT_TRUE(!polygon.ContainsCircle(at, 50) || (isInside && gapSq > 49 * 49)) << count;
        }
    }
}

TEST(ZnData, ZonesThatCannotBeUsedAreLeftOutAndCutChunksFail) {
    const RectF map = {-CHUNK_DIMS, -CHUNK_DIMS, CHUNK_DIMS, CHUNK_DIMS};
    ZonesDesc desc = MakeCoverZones(map);
    const TArray<Coord2f> square = MakeZoneCorners({100, 100, 500, 500});
    TArray<Coord2f> tooMany = square;
    tooMany.SetCount(ZN_CORNERS_MAX + 1);
    desc.zones = {
        {9, square}, {1, {{0, 0}, {1, 1}}}, {1, tooMany}, {1, MakeZoneCorners({0, 0, NAN, 9})}, {1, square}};
    const ZnData data = *ZonesConvert(desc, map);
    ASSERT_EQ(data.zones.Count(), 1u);
    const ZnRaster& raster = data.zones[0].raster;
    EXPECT_TRUE(raster.rect == (RectI{0, 0, 4, 3}));
    EXPECT_EQ(raster.GetCoverage(data.rasters, 1, {1, 1}), ZN_INSIDE);
    EXPECT_EQ(raster.GetCoverage(data.rasters, 0, {-1, 0}), ZN_BOUNDARY);
    EXPECT_EQ(raster.GetCoverage(data.rasters, 1, {3, 1}), ZN_OUTSIDE);

    const ByteArray stripped = ZonesWrite(desc);
    for (size_t size = 0; size < stripped.Count(); ++size) {
        ByteWriter bloated;
        EXPECT_FALSE(ZnBloat(map, std::span(stripped).first(size), bloated)) << size;
    }
}

TEST(ZnPopulator, CellsAskedForInAnyOrderHoldTheMapsPlacements) {
    const TrnGround ground = MakeCoverGround(4);
    const ZnData data = *ZonesConvert(MakeCoverZones(ground.mapRect), ground.mapRect);
    const TArray<ZnPlacement> all = ZnQueryPlacements(
        data, ground, [](const FilePath&) { return ZnModelInfo(); }, 2, false);
    ASSERT_GT(all.Count(), 100u);

    size_t count = 0;
    for (uint32_t level = 2; level < ZONE_LEVEL_COUNT; ++level)
        MapForEachCell(ZnGetCells(ground.mapRect, level), [&](Coord2i cell) {
            CZnPopulator fresh(data, ground);
            for (const ZnProp& prop : fresh.GetProps(level, cell)) {
                EXPECT_EQ(std::ranges::count(all, prop, &ZnPlacement::prop), 1);
                ++count;
            }
        });
    EXPECT_EQ(count, all.Count());
}

TEST(ZnData, ADamagedChunkFailsOrCanBePopulated) {
    const CLogCapture log;
    const TrnGround ground = MakeCoverGround(2);
    const ZonesDesc desc = MakeCoverZones(ground.mapRect);
    const TArray<FilePath> files = ZonesGetFiles(desc);
    ByteWriter bloated;
    ASSERT_TRUE(ZnBloat(ground.mapRect, ZonesWrite(desc), bloated));
    for (size_t at = 0; at < bloated.Position(); ++at) {
        EXPECT_FALSE(ZnDataImport(ground.mapRect, bloated.Bytes().first(at), files)) << at;
        for (const std::byte value : {std::byte{0x7F}, std::byte{0xFF}}) {
            ByteArray damaged(bloated.Bytes());
            damaged[at] = value;
            const Result<ZnData> data = ZnDataImport(ground.mapRect, damaged, files);
            if (!data) continue;
            CZnPopulator populator(*data, ground);
            for (const ZnProp& prop : populator.GetProps(0, {-9, 9}))
                EXPECT_TRUE(MapIsPlace(prop.position)) << at;
        }
    }
}

// Stored maps have their obstacles where these stood when they were converted.
TEST(ZnPopulator, PlacesTheSameInEveryBuild) {
    const TrnGround ground = MakeCoverGround(4);
    const ZnData data = *ZonesConvert(MakeCoverZones(ground.mapRect), ground.mapRect);
    const auto getInfo = [](const FilePath&) { return ZnModelInfo{.width = 10}; };
    uint64_t hash = 0;
    for (const ZnPlacement& placement : ZnQueryPlacements(data, ground, getInfo, 1, true)) {
        const auto& [x, y, z] = placement.prop.position;
        for (const float value : {x, y, z, placement.radius, float(placement.prop.choice->model)})
            hash = hash * 1'000'003 + std::bit_cast<uint32_t>(value);
    }
    EXPECT_EQ(hash, 9408285488462377255u);
}
