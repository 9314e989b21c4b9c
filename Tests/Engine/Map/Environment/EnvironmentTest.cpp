// What reaches the device.

#include "Base/File/File.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Model/ModelWorld.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Tests/Allocations.h"
#include "Tests/Engine/Gr/Gles3/Gles3Test.h"
#include "Tests/Engine/Map/SceneryFixture/Backdrop.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"

namespace {

constexpr Coord3f EYE = {0, -300, -100}, TARGET = {0, 0, -100};

class Environment : public testing::Test, protected CModelStage {
protected:
    // The haze commands of one update.
    TArray<DdiCmdSetHaze> GetHazes(CBackdrop& backdrop) {
        GrDeviceEndFrame();
        driver.Clear();
        backdrop.Update(0.02f, EYE, TARGET);
        GrDeviceEndFrame();
        return driver.Get<DdiCmdSetHaze>();
    }
};

class EnvironmentDrawn : public Gles3 {
    CContentArchive m_content;
};

}  // namespace

TEST_F(Environment, SendsAllAtFirstAndThenOnlyChanges) {
    const EnvData data = {{.fog = {0xFF102030, 10, 1000}, .wind = {.direction = MATH_PI / 2, .speed = 400}}};
    auto old = std::make_unique<CBackdrop>(EnvData());
    GetHazes(*old);
    CBackdrop backdrop(data);
    old.reset();

    EXPECT_EQ(GetHazes(backdrop).Top().color, 0xFF102030);
    EXPECT_NEAR(IModelGetWorld().wind.y, 400, 0.01);
    EXPECT_TRUE(GetHazes(backdrop).IsEmpty());

    EnvSetDetailScale(1.55f);
    EXPECT_EQ(GetHazes(backdrop).Top().farDistance, 1550);
    EXPECT_FLOAT_EQ(backdrop.environment.GetViewDistance(), 2050);
    EnvSetDetailScale(1);
}

TEST_F(Environment, AFadeReplacesComponentsButNotWhatIsOverridden) {
    const EnvRecord night = {.fog = {.color = 0xFF000010}, .light = {.sunIntensity = 0.1f}};
    CBackdrop backdrop({{},
                        {{night, ~0u, false, {}, 1e6f, 1e6f}, {{}, ENV_FLAG_FOG, true, {}, 1e6f, 1e6f}},
                        {{7, 0}, {8, 1}}});
    const auto fade = [&](uint32_t from, uint32_t to) {
        backdrop.environment.Fade(from, to);
        backdrop.Update(0, EYE, TARGET);
        return backdrop.environment.GetCurrent();
    };
    EXPECT_EQ(fade(8, 99), EnvRecord());
    EXPECT_EQ(fade(8, 7), EnvRecord{.fog = night.fog});
    EXPECT_EQ(fade(99, 7), night);
}

TEST_F(Environment, StoppedFireworksLeaveEveryValueAsItWas) {
    const EnvRecord day = {.fog = {.color = 0xFF808080},
                           .sky = {.panorama = SCENERY_FILE_SUN, .sunSize = 0.5f}};
    CBackdrop backdrop({day});
    CEnvironment& environment = backdrop.environment;
    EXPECT_TRUE(environment.StartFireworks(SceneryGetFireworks()));
    EXPECT_FALSE(environment.StartFireworks(SceneryGetFireworks()));
    // Straight down, where a sprite has no side.
    for (int frame = 0; frame < 500; ++frame) backdrop.Update(0.02f, {0, 0, -500}, {});
    EXPECT_EQ(environment.GetCurrent().fog.color, 0xFF000000);
    EXPECT_TRUE(environment.GetCurrent().sky.panorama.IsEmpty());
    environment.Render({}, drawn);
    const float reach = GrBoundGetModelsCylinder({&drawn.Top(), 1}, {}).radius;
    EXPECT_GT(reach, 14000);

    for (int times = 0; times < 2; ++times) environment.StopFireworks();
    backdrop.Update(0.02f, EYE, TARGET);
    EXPECT_EQ(environment.GetCurrent(), day);
}

// Each sky is alone at its end of the way, and the two change places between.
TEST_F(EnvironmentDrawn, OneSkyGivesWayToTheNext) {
    const auto paint = [](FileId fileId, uint32_t color) {
        EXPECT_TRUE(FileWrite(fileId, *GrImageWriteMemory("dds", Filled(color))));
        return EnvRecord{.sky = {.ramp = fileId}};
    };
    CBackdrop backdrop(
        {paint(0x700001, RED), {{paint(0x700002, BLUE), ENV_FLAG_SKY, true, {}, 0, 100 * 100}}});
    for (const uint32_t caps : {0u, +GR_CAPS_PIXEL_SHADER_1_1}) {
        GrDeviceDisableCaps(caps);
        for (const float weight : {0.0f, 0.25f, 0.75f, 1.0f}) {
            const float x = 100 * std::sqrt(1 - weight);
            backdrop.Draw({x, -100, -100}, {x, 0, -200});
            const uint32_t pixel = Pixel(ReadBack(), 4, 2);
            EXPECT_NEAR(pixel & 0xFF, 255 * weight, 2) << caps;
            EXPECT_NEAR(pixel >> 16 & 0xFF, 255 * (1 - weight), 2) << caps;
            GrDeviceEndFrame();
        }
    }
}

TEST_F(EnvironmentDrawn, AFrameBetweenTwoMoodsAllocatesNothing) {
    CBackdrop backdrop(
        SceneryGetEnvironment({.places = {{.mood = MOOD_GOLDEN_LAKE, .fade = 1000, .radius = 1000}}}));
    TArray<HGrModel> models;
    size_t allocations = 0;
    for (int frame = 0; frame < 10; ++frame) {
        const size_t before = AllocationsGetCount();
        backdrop.Update(0.02f, EYE, {300.0f + frame, 0, 0});
        backdrop.environment.Render(EYE, models);
        MapWaterCollectModels(*backdrop.water, models);
        if (frame >= 3) allocations += AllocationsGetCount() - before;
        models.Clear();
        GrDeviceEndFrame();
    }
    EXPECT_EQ(allocations, 0);
}
