#include <gtest/gtest.h>

#include <set>

#include "Engine/Map/MapRecord.h"
#include "Engine/Map/Zones/ZnPack.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"
#include "Tests/Engine/Map/Zones/Fixture/CoverFixture.h"
#include "Tests/LogCapture.h"

TEST(Zones, WhatIsDrawnOnAnyRouteIsWhatThePathsWereToldOf) {
    CMapStage stage;
    MapDesc map = MapDescribePlain(4);
    map.ground = MakeCoverGround(4);
    const ZonesDesc desc = MakeCoverZones(map.ground.mapRect);
    map.chunks.Add({MAP_CHUNK_ZONES, ZonesWrite(desc), ZonesGetFiles(desc)});
    map.mission.startPoints[0] = {{{400, 400}}};
    MapCreate(stage.Store(map));

    const ZnData data = *ZonesConvert(desc, map.ground.mapRect);
    const auto getInfo = [](const FilePath&) { return ZnModelInfo(); };
    using Places = std::set<std::array<float, 3>>;
    const auto addNear = [](Places& places, const ZnProp& prop, Coord2f eye) {
        if (MathLength(prop.Xy() - eye) < 4000) places.insert({prop.position.x, prop.position.y, prop.scale});
    };
    // Steps and jumps, to both sides of the origin.
    for (const Coord2f eye :
         {Coord2f{-5000, -5000}, {-4700, -4900}, {-2500, -3000}, {-100, -100}, {150, 90}, {5500, -5500}}) {
        stage.Frame({{eye.x, eye.y, -900}, {eye.x + 300, eye.y, -800}});
        Places drawn, told;
        ZnVisitProps(*IMapGet().zones, [&](const ZnProp& prop, uint8_t) { addNear(drawn, prop, eye); });
        for (const ZnPlacement& placement : ZnQueryPlacements(data, map.ground, getInfo, 1, false))
            addNear(told, placement.prop, eye);
        EXPECT_GT(drawn.size(), 50u);
        EXPECT_TRUE(drawn == told) << eye.x;
        EXPECT_GT(ZnCountTufts(*IMapGet().zones), 100u);
    }

    // A walker who goes north at an oak is stopped by its trunk.
    const TArray<ZnPlacement> trees =
        ZnQueryPlacements(data, map.ground, getInfo, ZONE_LEVEL_COUNT - 1, false);
    const Coord2f oak = std::ranges::find(trees, FilePath(COVER_OAK), &ZnPlacement::model)->prop.Xy();
    const PathContact contact = MapQueryObstacle(oak - Coord2f{0, 100}, {0, 100}, 10, MapGetRect());
    EXPECT_LT(MathLength(contact.obstacle.center - oak), 1);
    EXPECT_GT(contact.obstacle.radius, 20);
}

TEST(Zones, TexturesFillTheirSheetWithoutOverlapping) {
    CLogCapture log;
    EXPECT_EQ(ZnPack(std::array{1u}).dims, (Coord2u{16, 8}));
    const ZnPacking mixed = ZnPack(std::array{3u, 9u, 0u, 9u, 4u, 10u, 0u, 7u});
    for (const TRect<uint32_t>& place : mixed.places) {
        EXPECT_TRUE(place.x1 <= mixed.dims.x && place.y1 <= mixed.dims.y);
        const auto overlaps = [&](const auto& other) { return MathRectOverlap(place, other); };
        EXPECT_EQ(std::ranges::count_if(mixed.places, overlaps), 1);
    }
    EXPECT_EQ(ZnPack(std::vector(16, 12u)).dims, (Coord2u{2048, 2048}));
    EXPECT_EQ(log.Take(), "");
    ZnPack(std::vector(17, 12u));
    EXPECT_EQ(log.Take(), "Maximum groundcover texture budget exceeded\n");
}
