// The chunks are laid by hand, so that these test the formats and not only our own writers.

#include <gtest/gtest.h>

#include "Base/Rtl/Prop.h"
#include "Engine/Map/Layers/MapCollision.h"
#include "Engine/Map/Layers/MapCubeMaps.h"
#include "Engine/Map/Layers/MapLights.h"
#include "Engine/Map/Layers/MapLocations.h"
#include "Engine/Map/Layers/MapOccluders.h"
#include "Tests/LogCapture.h"

namespace {

using u8 = uint8_t;
using u16 = uint16_t;

ByteArray Lay(auto... values) {
    ByteWriter writer;
    (writer.Write(values), ...);
    return writer.Take();
}

TEST(MapLayers, Lights) {
    const auto lay = [](u16 count) {
        return Lay(0x4554494Cu, u8(2), count, -1, 2, 3, 40u, 500u, u8(0x10), u8(0x20), u8(0x30), u8(255));
    };
    const TArray<MapLight> lights = *MapLightsRead(lay(1));
    EXPECT_EQ(lights[0].position, (Coord3f{-1, 2, 3}));
    EXPECT_EQ(std::tuple(lights[0].color, lights[0].intensity, lights[0].farDistance),
              std::tuple(0x302010u, 29.765625f, 500.0f));
    EXPECT_EQ(MapLightsWrite(lights), lay(1));
    EXPECT_FALSE(MapLightsRead(lay(2)));
}

TEST(MapLayers, CollisionLinesBecomeChainsAndPortals) {
    const auto lay = [](u16 points) {
        return Lay(0xFA9A8550u, u8(0), u16(3), points, u8(2), 1, 2, u8(1), 3, 4, u8(3), u8(0), u8(1), 5, 6,
                   u8(0));
    };
    EXPECT_FALSE(CollRead(lay(2)));
    const TArray<CollShape> shapes = *CollRead(lay(3));
    EXPECT_EQ(CollWrite(shapes), lay(3));
    TArray<PathPoint> points;
    TArray<Coord2f> linkLines;
    CollAddPathingPoints(shapes, points, linkLines);
    ASSERT_EQ(points.Count(), 3u);
    EXPECT_EQ(std::tuple(points[0].flags, points[1].flags, points[2].flags), std::tuple(0x0Cu, 0x1Eu, 0x2u));
    EXPECT_EQ(std::tuple(points[0].portalId, points[1].portalId, points[2].portalId),
              std::tuple(0x8000, 0x8001, 0));
    EXPECT_EQ(linkLines, (TArray<Coord2f>{{1, 2}, {3, 4}, {3, 4}, {5, 6}}));
}

TEST(MapLayers, Locations) {
    const auto lay = [](u8 tag, u8 end) {
        return Lay(0x090923F8u, 0u, tag, u16(1), 1.0f, 2.0f, u8(128), u16(65535), end);
    };
    const ByteArray bloated =
        MapLocationsWrite(MAP_STAGE_BLOAT, *MapLocationsRead(MAP_STAGE_STRIP, lay(1, 255)));
    EXPECT_EQ(bloated, Lay(0x090923F8u, 0u, u8(1), 18u, u16(1), 1.0f, 2.0f, 65534.0f, MATH_PI, u8(255), 0u));
    EXPECT_EQ(MapLocationsWrite(MAP_STAGE_STRIP, *MapLocationsRead(MAP_STAGE_BLOAT, bloated)), lay(1, 255));
    EXPECT_FALSE(MapLocationsRead(MAP_STAGE_STRIP, lay(2, 255)));
    EXPECT_FALSE(MapLocationsRead(MAP_STAGE_STRIP, lay(0, 0)));
}

TEST(MapLayers, Occluders) {
    const auto lay = [](u8 corners, float x) {
        return Lay(0x46554342u, 1u, u8(0), u16(1), corners, 0u,
                   Occluder{{{x, -1, -1}, {x, 1, -1}, {x, 1, 1}, {x, -1, 1}}}, u8(255));
    };
    EXPECT_FALSE(OccludersLoad(lay(3, 0)));
    EXPECT_FALSE(OccludersLoad(lay(4, INFINITY)));
    const TArray<Occluder> occluders = *OccludersLoad(lay(4, 20000));
    EXPECT_EQ(OccludersWrite(occluders), lay(4, 20000));
    TArray<Coord3f> corners;
    for (const float x : {0.0f, -0.01f}) OccludersCollect(occluders, {x, 0, 0}, corners);
    EXPECT_EQ(corners.Count(), 4u);

    const ByteArray raw = Lay(0x46554342u, 1u, u8(0), 2u, u16(0), u8(9), 0u, u8(255), 0u);
    EXPECT_EQ(*OccludersConvert(raw), raw);
    EXPECT_FALSE(OccludersConvert(std::span(raw).first(raw.Count() - 1)));
}

TEST(MapLayers, CubeMaps) {
    PropContext context(true);
    const CPropScope scope(&context);
    CLogCapture log;
    const CubeMaps cubeMaps = *CubeMapLoad(Lay(0x45425543u, 2u, u8(0), u16(2), 1u, Coord3f{-5, 0, 0}, 1u,
                                               u8(7), 0u, Coord3f{5, 0, 0}, 0u, u8(255)));
    EXPECT_NE(log.Take().find("Failed to load cubeMap sample"), std::string::npos);
    EXPECT_EQ(&CubeMapGetNearest(cubeMaps, {0, 9, 0}), &cubeMaps.samples[0].texture);
    EXPECT_EQ(&CubeMapGetNearest(cubeMaps, {1, 9, 0}), &cubeMaps.samples[1].texture);
    EXPECT_TRUE(CubeMapGetGlobal(cubeMaps));

    const Coord3f at = {1, 2, 3};
    EXPECT_EQ(*CubeMapConvert(Lay(0x45425543u, 1u, u8(0), 19u, u16(1), 1u, at, u8(7), u8(1), 13u, u16(1),
                                  u16(1), u8(2), 3u, 4u, u8(255), 0u)),
              Lay(0x45425543u, 2u, u8(0), 23u, u16(1), 1u, at, 0u, u8(7), u8(1), 17u, u16(1), u16(1), u8(2),
                  3u, 4u, 0u, u8(255), 0u));
}

}  // namespace
