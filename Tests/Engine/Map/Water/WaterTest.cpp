#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Map/Water/WaterTextures.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Tests/Engine/Gr/Gles3/Gles3Test.h"
#include "Tests/Engine/Map/SceneryFixture/Backdrop.h"

namespace {

constexpr Coord2u SCREEN = {128, 128};

class Water : public Gles3 {
protected:
    Water() { SetSize(SCREEN); }

    // Under a blue sky.
    static EnvData Still(MapWaterLook look) {
        look.waveAmplitude = 0;
        return {{.fog = {.color = BLUE}, .water = {look}}};
    }

    static CImage Draw(CBackdrop& backdrop, const Coord3f& eye, const Coord3f& way,
                       std::span<const HGrModel> models = {}) {
        backdrop.Draw(eye, eye + way, models, 1);
        CImage image = ReadBack(SCREEN);
        GrDeviceEndFrame();
        return image;
    }

    CContentArchive m_content;
};

}  // namespace

TEST_F(Water, TakesTheBestTechniqueThatTheDeviceCanDraw) {
    const MapWaterPtr water = MapWaterCreate();
    const auto get = [&](const MapWaterLook& look) {
        const bool reflects = MapWaterUpdate(*water, 0.1f, {1, 0, 0}, 0, {.height = 10, .look = look});
        EXPECT_EQ(reflects, MapWaterGetTechnique(*water) != WATER_FLAT);
        EXPECT_NEAR(MapWaterGetLevel(*water), -10, 3);
        return MapWaterGetTechnique(*water);
    };
    EXPECT_EQ(get({}), WATER_FRESNEL);
    EXPECT_EQ(get({.specular = 1, .specularSize = 0}), WATER_GLITTERING);
    EXPECT_EQ(get({.fresnel = 0}), WATER_RIPPLED);
    EXPECT_EQ(get({.distortion = 0, .fresnel = 0}), WATER_MIRROR);

    // The player may take the setting back.
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_DETAIL, 0);
    EXPECT_EQ(get({}), WATER_RIPPLED);
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_DETAIL, 3);
    EXPECT_EQ(get({}), WATER_FRESNEL);

    GrDeviceDisableCaps(GR_CAPS_VERTEX_SHADER_1_1);
    EXPECT_EQ(get({.specular = 1}), WATER_RIPPLED);
    GrDeviceDisableCaps(GR_CAPS_RENDER_TARGETS);
    EXPECT_EQ(get({}), WATER_FLAT);

    TArray<HGrModel> models;
    MapWaterCollectModels(*water, models);
    models.Clear();
    get({.absorptionColor = 0, .patternColor = 0});
    MapWaterCollectModels(*water, models);
    EXPECT_TRUE(models.IsEmpty());
}

// The post reaches 100 above the water and 300 below, where it mustn't be mirrored.
TEST_F(Water, APostMeetsItsReflection) {
    const HGrModel post = GrBuildRingModel({}, 30, 300, -100, 12, GrBuildColorMaterial(RED));
    GrModelPlace(post, {5200, 3000, 0});
    for (const float fresnel : {0.0f, 50.0f}) {
        CBackdrop backdrop(
            Still({.distortion = 0, .fresnel = fresnel, .absorptionColor = 0xFFFFFFFF, .patternColor = 0}));
        const CImage image = Draw(backdrop, {5000, 2030, -150}, {0, 100, 0}, std::array{post});
        // At its distance a pixel is 6.2 units: it stands in row 88, and is 16 rows high.
        const auto isRed = [&](uint32_t x, uint32_t y) { return (Pixel(image, x, y) >> 16 & 0xFF) > 128; };
        for (uint32_t y = 64; y < SCREEN.y; ++y) {
            if (std::abs(std::abs(int(y) - 88) - 16) < 3) continue;
            EXPECT_EQ(isRed(95, y), y > 72 && y < 104) << "row " << y << ", fresnel " << fresnel;
            EXPECT_FALSE(isRed(SCREEN.x - 95, y));
        }
    }
}

TEST_F(Water, RipplesStayInPlaceWhenTheCameraMoves) {
    // The pattern, which the ripples bend, is all that is seen.
    EnvData data = Still({.patternScale = 8, .absorptionColor = BLACK, .patternColor = 0xFEFFFFFF});
    data.global.water.patternTexture = SCENERY_FILE_WATER_PATTERN;
    CBackdrop backdrop(data);
    constexpr float height = 400;
    const float pixel = 2 * height * std::tan(0.4f) / SCREEN.x;
    const CImage here = Draw(backdrop, {7000, -9000, -height}, {0, 0, 100});
    const CImage there = Draw(backdrop, {7000 + 20 * pixel, -9000, -height}, {0, 0, 100});
    const auto compare = [&](int32_t shift) {
        int32_t sum = 0;
        for (uint32_t x = 24; x < SCREEN.x - 24; ++x)
            for (uint32_t y = 0; y < SCREEN.y; ++y)
                sum += std::abs(int(Pixel(here, x + shift, y) >> 8 & 0xFF) -
                                int(Pixel(there, x, y) >> 8 & 0xFF));
        return sum;
    };
    EXPECT_LT(10 * compare(20), compare(0));
}

TEST(WaterReflection, FitsTheScreen) {
    const struct {
        Coord2u screen, high, low;
    } cases[] = {{{1920, 1080}, {1024, 512}, {512, 256}},
                 {{800, 600}, {512, 512}, {256, 256}},
                 {{300, 900}, {256, 256}, {128, 128}},
                 {{4000, 20}, {128, 16}, {64, 8}},
                 {{800, 1}, {}, {}}};
    for (const auto& [screen, high, low] : cases) {
        EXPECT_EQ(WaterGetReflectionDims(screen, WATER_QUALITY_HIGH), high) << screen.x;
        EXPECT_EQ(WaterGetReflectionDims(screen, WATER_QUALITY_LOW), low) << screen.x;
    }
}

TEST_F(Water, ItsChunkNeedsAllNoiseTextures) {
    const MapChunkDesc chunk = SceneryWriteWater();
    EXPECT_TRUE(MapWaterLoad({}, chunk.files));
    EXPECT_FALSE(MapWaterLoad(chunk.data, std::span(chunk.files).first(WATER_NOISE_LAYERS - 1)));
}
