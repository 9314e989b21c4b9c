// The chunk, and blending.

#include <gtest/gtest.h>

#include "Engine/Map/Environment/EnvClouds.h"
#include "Engine/Map/Environment/EnvFormat.h"
#include "Sandbox/Content/Land/Land.h"
#include "Sandbox/Content/Scenery/SceneryWriters.h"

namespace {

ByteArray Bytes(std::initializer_list<std::initializer_list<uint8_t>> parts) {
    ByteArray bytes;
    for (const auto& part : parts) bytes.Append(std::as_bytes(std::span(part)));
    return bytes;
}

// Written by hand, in the first form: one located environment that has a fog of its own, and a triangle.
ByteArray MakeChunk() {
    ByteArray chunk =
        Bytes({{0x30, 0x10, 0x99, 0x92, 16, 0, 0, 0},
               {0, 1, 0, 128, 64, 0xD0, 7, 0, 0, 128, 32, 0, 0},
               {1, 1, 0, 64, 255, 0, 1, 2, 3},
               {2, 2, 0, 10, 20, 30, 100, 0, 0, 0, 200, 0, 0, 0, 5, 0, 0, 0, 251, 255, 255, 255},
               {40, 50, 60, 0, 0, 0, 0, 99, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0},
               {3, 1, 0, 1, 2, 3, 128, 4, 5, 6, 192},
               {4, 1, 0, 255, 255},
               {5, 1, 0, 128, 1, 0, 255, 255, 255, 255, 0, 0, 64, 0, 0, 0, 192, 32},
               {6, 1, 0, 2, 0xFD, 9, 9, 9, 0, 0, 0x80, 0x3F}});
    chunk.SetCount(chunk.Count() + 9 * sizeof(float));
    chunk.Append(Bytes({{1, 2, 3, 4, 5, 6, 7, 8, 255, 255, 1, 0},
                        {7, 1, 0, 64, 192, 128, 64},
                        {8, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 32},
                        {9, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0},
                        {7, 0, 0, 0, 7, 0, 0, 0, 3, 0, 0, 0, 9, 0, 0, 0},
                        {11, 2, 0, 5, 0, 255, 255, 0, 6, 0, 0, 0, 2},
                        {12, 2, 0, 1, 0, 0, 0, 0, 0xC0, 0x40, 0, 0, 0, 0, 2, 0, 0},
                        {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x40, 0x40},
                        {255}}));
    return chunk;
}

const FilePath FILES[] = {0x111, 0x222};

EnvLocated Circle(Coord2f center, float inner, float outer, uint32_t flags, float fogFar) {
    return {{.clouds = {.altitude = fogFar}, .fog = {.farDistance = fogFar}},
            flags,
            true,
            center,
            inner * inner,
            outer * outer};
}

}  // namespace

TEST(EnvImport, DecodesEveryComponent) {
    const EnvData data = *EnvImport(MakeChunk(), FILES);
    const EnvRecord& global = data.global;
    EXPECT_EQ(global.clouds, (EnvClouds{0.5f, 0.25f, 2000, 8.5f, 0.125f, 0x111}));
    EXPECT_EQ(global.grading, (EnvGrading{0.25f, 255 / 256.0f, 0, 0xFF030201}));
    EXPECT_EQ(global.fog, (EnvFog{0xFF1E140A, 100, 200, 5, -5}));
    EXPECT_EQ(global.light, (EnvLight{0xFF030201, 0.5f, 0xFF060504, 0.75f, MATH_PI / 4}));
    EXPECT_EQ(global.sky, (EnvSky{0.5f, 0, 0.25f, 0x222, {}, {}, -1, 0.5f, 0.125f, 0x111}));
    EXPECT_EQ(global.water,
              (EnvWater{{0, 0, 0, 0, 0, 0, 0, 0, 0, 0x04030201, 0x08070605}, 2, 5, 1, {}, 0x222}));
    EXPECT_EQ(global.wind, (EnvWind{MATH_PI / 2, -MATH_PI / 2, 0.5f, 250}));

    const EnvLocated& place = data.located[0];
    EXPECT_EQ(place.flags, ENV_FLAG_FOG);
    EXPECT_EQ(place.record.fog.farDistance, 99);
    EXPECT_EQ(place.record.light, global.light);
    EXPECT_TRUE(place.isActive);
    // The points of both polygons make one triangle, which gives the circle.
    EXPECT_EQ(place.center, (Coord2f{2, 1}));
    EXPECT_EQ(place.outerRadiusSq, 17);
    EXPECT_EQ(place.innerRadiusSq, 9);
    EXPECT_EQ(data.tags, (std::map<uint32_t, int32_t>{{5, ENV_GLOBAL}, {6, 0}}));

    const MapChunkDesc again = SceneryWriteEnvironment(data);
    EXPECT_EQ(EnvImport(again.data, again.files)->global, global);
}

TEST(EnvImport, RefusesWhatIsBroken) {
    const ByteArray chunk = MakeChunk();
    constexpr size_t water = 108, global = water + 57 + 7, tags = global + 18 + 35, polygons = tags + 13;
    for (size_t size = 0; size < chunk.Count(); ++size) {
        ByteArray cut = chunk;
        cut.SetCount(size);
        EXPECT_FALSE(EnvImport(cut, FILES)) << size;
        // Only the polygons may be missing before the end marker.
        cut.Add(std::byte{255});
        EXPECT_EQ(bool(EnvImport(cut, FILES)), size == polygons || size + 1 == chunk.Count()) << size;
    }
    const struct {
        const char* what;
        size_t at;
        uint8_t value;
    } faults[] = {
        {"version", 4, 17},           {"kind of water", water, 4}, {"infinite height", water + 8, 0x7F},
        {"component", global + 1, 1}, {"tag", tags + 10, 1},       {"polygon", polygons + 4, 1},
        {"point", polygons + 9, 0x7F}};
    for (const auto& [what, at, value] : faults) {
        ByteArray broken = chunk;
        broken[at] = std::byte(value);
        EXPECT_FALSE(EnvImport(broken, FILES)) << what;
    }
    EXPECT_FALSE(EnvImport(chunk, std::span(FILES).first(1)));
}

TEST(EnvBlend, WeighsCirclesAndPolygons) {
    const EnvLocated circle = Circle({}, 10, 30, 0, 0), thin = Circle({}, 10, 10, 0, 0);
    EnvLocated hook = Circle({}, 10, 1000, 0, 0);
    hook.polygon = {{0, 0}, {0, 100}, {40, 100}, {40, 40}, {100, 40}, {100, 0}};
    const struct {
        const EnvLocated& place;
        Coord2f at;
        std::optional<float> weight;
    } cases[] = {{circle, {9, 0}, 1}, {circle, {20, 10}, 0.5f}, {circle, {0, 30}, 0},   {circle, {0, 31}, {}},
                 {thin, {10, 0}, 0},  {hook, {20, 40}, 1},      {hook, {5, 50}, 0.25f}, {hook, {70, 70}, {}}};
    for (const auto& [place, at, weight] : cases)
        EXPECT_EQ(EnvGetWeight(place, at), weight) << at.x << ", " << at.y;
}

TEST(EnvBlend, MixesWhatIsOverriddenAndPicksTheRest) {
    CEnvBlender blender;
    const auto weighing = [](float weight, uint32_t flags, float value) {
        return Circle({100 * std::sqrt(1 - weight), 0}, 0, 100, flags, value);
    };
    EnvData data = {.located = {weighing(0.25f, ENV_FLAG_FOG, 1000)}};
    data.located[0].record.fog.color = 0xFF000000;
    EnvRecord expected;
    expected.fog.color = 0xFF486060;
    const EnvBlend& blend = blender.Blend(data, {});
    EXPECT_NEAR(blend.record.fog.farDistance, 11500, 0.1);
    EXPECT_EQ(blend.record.fog.color, expected.fog.color);
    expected.fog = blend.record.fog;
    EXPECT_EQ(blend.record, expected);
    EXPECT_EQ(blend.clouds.count, 1);

    constexpr uint32_t both = ENV_FLAG_FOG | ENV_FLAG_CLOUDS;
    data.located = {weighing(1, both, 1000), weighing(1, both, 3000), weighing(1, both, 9000)};
    data.located[2].isActive = false;
    blender.Blend(data, {});
    EXPECT_EQ(blend.record.fog.farDistance, 2000);
    EXPECT_EQ(blend.record.clouds.altitude, 1000);

    data.located = {weighing(0.2f, both, 1), weighing(0.5f, both, 2), weighing(0.3f, both, 3)};
    blender.Blend(data, {});
    EXPECT_TRUE(blend.clouds.HasSameIds({{{{1, 0}, {2, 0}}}, 2}));
    EXPECT_NEAR(blend.clouds.shares[0].weight, 0.625, 1e-5);
    EXPECT_NEAR(blend.clouds.shares[1].weight, 0.375, 1e-5);
}

TEST(EnvBlend, AWalkThroughAllMoodsChangesNothingAbruptly) {
    const MapChunkDesc chunk =
        SceneryWriteEnvironment(SceneryGetEnvironment(SceneryPlanOf(LandPlanValley())));
    const EnvData data = *EnvImport(chunk.data, chunk.files);
    CEnvBlender blender;
    std::optional<EnvRecord> before;
    float nearestFog = 1e9f, brightestGlitter = 0;
    for (float y = -9000; y < 9000; y += 5) {
        const EnvRecord now = blender.Blend(data, {-5000 + 0.2f * y, y}).record;
        nearestFog = std::min(nearestFog, now.fog.farDistance);
        brightestGlitter = std::max(brightestGlitter, now.water.specular);
        if (before) {
            ASSERT_NEAR(now.fog.farDistance, before->fog.farDistance, 250) << y;
            ASSERT_NEAR(now.fog.color & 0xFF, before->fog.color & 0xFF, 1) << y;
            ASSERT_NEAR(now.light.sunIntensity, before->light.sunIntensity, 0.005) << y;
            ASSERT_NEAR(now.sky.hazeDistance, before->sky.hazeDistance, 0.01) << y;
        }
        before = now;
    }
    EXPECT_LT(nearestFog, 6000);
    EXPECT_GT(brightestGlitter, data.global.water.specular);
}

TEST(EnvClouds, ThinOutOverHighGroundOfAnySize) {
    TrnGround ground({0, 0, 3 * CHUNK_DIMS, CHUNK_DIMS}, 0);
    for (int32_t x = 0; x < ground.dims.x; ++x) ground.heights[{x, 0}] = -12.5f * x;
    const auto getAlpha = [&](const EnvClouds& clouds, size_t x) {
        const CImage image = EnvCloudAlphaBuild(clouds, ground);
        EXPECT_EQ(image.GetDims(), (Coord2u{64, 16}));
        return int(image.GetBits()[4 * x + 3]);
    };
    const EnvClouds clouds = {.fadeBand = 0.25f, .altitude = 800};
    EXPECT_EQ(getAlpha(clouds, 20), 255);
    EXPECT_EQ(getAlpha(clouds, 32), 127);
    EXPECT_EQ(getAlpha(clouds, 63), 0);
    EXPECT_EQ(getAlpha({.fadeBand = 0.25f, .altitude = 0}, 1), 0);
}
