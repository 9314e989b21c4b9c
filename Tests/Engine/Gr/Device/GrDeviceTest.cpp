#include <gtest/gtest.h>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Device/GrPerf.h"
#include "Engine/Gr/Device/IGrDevice.h"
#include "Engine/Gr/Texture/IGrTexture.h"

namespace {

class Clock : public IClock {
public:
    uint32_t GetMs() override { return static_cast<uint32_t>(ms); }
    uint64_t GetFileTime() override { return ms * 10'000; }

    uint64_t ms = 1'000'000;
};

// In the place of the modules above, none of which are in this program.
TArray<EGrStep> s_steps;
template <EGrStep Step>
void RecordStep(uint32_t) {
    s_steps.Add(Step);
}

class GrDeviceTest : public testing::Test {
protected:
    GrDeviceTest() {
        PropContextSetDefault(&context);
        DdiDriverRegister(GR_INTERFACE_GLES3, &driver);
        device = GrDeviceCreate();
        GrDeviceSetMode(GR_MODE_WINDOWED);
        GrDeviceValidate();
        driver.Clear();
    }
    ~GrDeviceTest() override {
        device.Close();
        DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
    }
    uint32_t TakeAppliedSettings() {
        const auto applied = driver.Get<DdiCmdApplySettings>();
        driver.Clear();
        return applied.IsEmpty() ? 0 : applied.Top().settings;
    }

    Clock clock;
    PropContext context{true, &clock};
    CDdiRecorder driver;
    HGrDevice device;
};

}  // namespace

TEST_F(GrDeviceTest, DriversThatRefuseGiveNoDevice) {
    EXPECT_TRUE(device);
    EXPECT_FALSE(GrDeviceCreate(GR_INTERFACE_NULL));
    EXPECT_FALSE(GrDeviceCreate(GR_INTERFACE_DX9));
    EXPECT_EQ(IGrDeviceGetCount(), 1u);
    EXPECT_EQ(GrDeviceGetDisplayModes().Count(), 2u);

    // The one after the default device takes its place.
    device.Close();
    EXPECT_FALSE(GrDeviceIsCreated());
    device = GrDeviceCreate();
    EXPECT_TRUE(GrDeviceIsCreated());
}

TEST_F(GrDeviceTest, MetricsBelongToModes) {
    const HGrDevice fresh = GrDeviceCreate();
    EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_DETAIL, fresh), 0u);
    GrDeviceSetMode(GR_MODE_HIDDEN, fresh);
    EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_DETAIL, fresh), 3u);
    EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_WIDTH, fresh), 0u);

    GrDeviceSetMetric(GR_MODE_FULLSCREEN, GR_METRIC_WIDTH, 1920);
    GrDeviceSetTitle(u"Grüße");
    const HGrDevice copy = GrDeviceCreate(GR_INTERFACE_ANY, 0, device);
    EXPECT_EQ(GrDeviceGetMode(copy), GR_MODE_WINDOWED);
    EXPECT_EQ(GrDeviceGetModeMetric(GR_MODE_FULLSCREEN, GR_METRIC_WIDTH, copy), 1920u);
    const DdiServices& services = *driver.Get<DdiCmdCreateContext>().Top().services;
    EXPECT_EQ(services.devices.GetTitle(IGrDeviceGetId(copy)), "Grüße");
}

TEST_F(GrDeviceTest, SettingsWaitUntilTheDriverTakesThem) {
    const struct {
        EGrMode mode;
        EGrMetric metric;
        uint32_t settings;
    } cases[] = {
        {GR_MODE_FULLSCREEN, GR_METRIC_WIDTH, 0},  // not the current mode
        {GR_MODE_WINDOWED, GR_METRIC_WIDTH, 0x2000},
        {GR_MODE_WINDOWED, GR_METRIC_WINDOW_STYLE, 0x82400},
        {GR_MODE_WINDOWED, GR_METRIC_VSYNC, 0x800},
    };
    for (const auto& c : cases) {
        GrDeviceSetMetric(c.mode, c.metric, 1);
        EXPECT_TRUE(GrDeviceValidate());
        EXPECT_EQ(TakeAppliedSettings(), c.settings) << c.metric;
    }

    driver.SetResult(DDI_RESULT_NOT_APPLIED);
    GrDeviceSetMode(GR_MODE_FULLSCREEN);
    EXPECT_FALSE(GrDeviceValidate());
    driver.SetResult(DDI_RESULT_OK);
    TakeAppliedSettings();
    EXPECT_TRUE(GrDeviceValidate());
    EXPECT_EQ(TakeAppliedSettings(), 0xFFF7FFFFu);
}

TEST_F(GrDeviceTest, AFrameAppliesSettingsThenDrawsThenLetsModulesWork) {
    IGrDeviceRegisterStep(GR_STEP_SUB_FRAME_MODELS, RecordStep<GR_STEP_SUB_FRAME_MODELS>);
    IGrDeviceRegisterStep(GR_STEP_FRAME_FONTS, RecordStep<GR_STEP_FRAME_FONTS>);
    IGrDeviceRegisterStep(GR_STEP_FRAME_FONT_RAMPS, RecordStep<GR_STEP_FRAME_FONT_RAMPS>);
    s_steps.Clear();

    // Outside the frame a state waits for the settings; inside it takes effect at once.
    GrDeviceSetViewport({0, 0, 0.5f, 0.5f});
    GrDeviceClear(GR_CLEAR_COLOR, 0xFF102030);
    GrDeviceSetViewport({0, 0, 1, 1});
    EXPECT_TRUE(GrDeviceEndSubFrame());
    EXPECT_EQ(s_steps, (TArray<EGrStep>{GR_STEP_SUB_FRAME_MODELS}));
    GrDeviceEndFrame();
    EXPECT_EQ(s_steps, (TArray<EGrStep>{GR_STEP_SUB_FRAME_MODELS, GR_STEP_SUB_FRAME_MODELS,
                                        GR_STEP_FRAME_FONTS, GR_STEP_FRAME_FONT_RAMPS}));

    const TArray<DdiCommand>& commands = driver.GetCommands();
    ASSERT_EQ(commands.Count(), 5u);
    EXPECT_FALSE(std::get<DdiCmdSetViewport>(commands[0]).applyNow);
    EXPECT_EQ(std::get<DdiCmdApplySettings>(commands[1]).settings, uint32_t{DDI_SETTING_VIEWPORT});
    EXPECT_EQ(std::get<DdiCmdClear>(commands[2]).color, 0xFF102030);
    EXPECT_TRUE(std::get<DdiCmdSetViewport>(commands[3]).applyNow);
    EXPECT_TRUE(std::holds_alternative<DdiCmdPresent>(commands[4]));
}

TEST_F(GrDeviceTest, HazeComesBackAfterItsScope) {
    GrDeviceSetHaze(0xFF808080, 10, 100);
    GrDeviceSetHazeRange(1, 2);
    {
        const CGrHazeScope scope;
        GrDeviceSetHaze(0, 0, 0);
        GrDeviceSetHazeRange(0, 0);
        driver.Clear();
    }
    GrDeviceValidate();
    EXPECT_EQ(driver.Get<DdiCmdSetHaze>().Top().farDistance, 100);
    EXPECT_EQ(driver.Get<DdiCmdSetHazeRange>().Top().end, 2);
}

TEST_F(GrDeviceTest, ATargetGoesOnlyAfterTheDriverHasLeftIt) {
    HGrTexture target = GrTextureCreateRenderTarget({64, 64});
    const uint32_t id = IGrTextureGetDdiId(target);
    DdiIdSetResident(IGrDeviceGetId({}), DDI_ID_TEXTURE, id);
    GrDeviceSetRenderTarget(target);
    target.Close();
    EXPECT_TRUE(driver.Get<DdiCmdDestroyObject>().IsEmpty());
    driver.Clear();

    GrDeviceSetRenderTarget({});
    GrDeviceEndFrame();
    const auto isDestruction = [](const DdiCommand& command) {
        return std::holds_alternative<DdiCmdDestroyObject>(command);
    };
    const auto destruction = std::ranges::find_if(driver.GetCommands(), isDestruction);
    ASSERT_NE(destruction, driver.GetCommands().end());
    EXPECT_TRUE(std::any_of(driver.GetCommands().begin(), destruction, [](const DdiCommand& command) {
        const auto* left = std::get_if<DdiCmdSetTarget>(&command);
        return left && left->textureId == DDI_INVALID_ID;
    }));
}

// Some targets fail only when they are set. Nothing may be drawn into the one before then, and whoever made
// the target must know.
TEST_F(GrDeviceTest, ARefusedTargetFailsItsSubFrames) {
    const HGrTexture target = GrTextureCreateRenderTarget({64, 64});
    driver.SetResult(DDI_RESULT_OUT_OF_MEMORY);
    GrDeviceSetRenderTarget(target);
    driver.SetResult(DDI_RESULT_OK);
    GrDeviceClear(GR_CLEAR_COLOR);
    EXPECT_FALSE(GrDeviceEndSubFrame());
    EXPECT_TRUE(driver.Get<DdiCmdClear>().IsEmpty());
    GrDeviceSetRenderTarget({});
    GrDeviceClear(GR_CLEAR_COLOR);
    EXPECT_TRUE(GrDeviceEndSubFrame());
    EXPECT_EQ(driver.Get<DdiCmdClear>().Count(), 1u);
}

TEST_F(GrDeviceTest, WithoutAnImageReadingBackGivesBlack) {
    TArray<uint32_t> pixels;
    pixels.Assign(std::array<uint32_t, 4>{1, 2, 3, 4});
    // One column of two rows that are two pixels apart.
    GrDeviceReadBack(ImgView(GR_FORMAT_ARGB8888, {1, 2}, reinterpret_cast<std::byte*>(pixels.data()),
                             2 * sizeof(uint32_t)));
    EXPECT_EQ(pixels, (TArray<uint32_t>{0, 2, 0, 4}));
    EXPECT_EQ(driver.Get<DdiCmdReadBack>().Count(), 1u);
}

TEST_F(GrDeviceTest, AResetIsCountedAndItsFrameIsNotShown) {
    const auto present = [&] {
        GrDeviceEndFrame();
        return driver.Get<DdiCmdPresent>().Top().skip;
    };
    const HGrDevice other = GrDeviceCreate();
    driver.Get<DdiCmdCreateContext>().Top().services->devices.NotifyReset(IGrDeviceGetId({}));
    EXPECT_TRUE(present());
    EXPECT_FALSE(present());
    GrDeviceReset();
    EXPECT_EQ(GrDeviceGetResetCount(), 2u);
    EXPECT_EQ(GrDeviceGetResetCount(other), 0u);
}

TEST_F(GrDeviceTest, OverdrawStartsFromItsOwnColour) {
    const auto clear = [&](EGrDebug mode) {
        GrDeviceSetDebugMode(mode);
        GrDeviceClear(GR_CLEAR_DEPTH, 0xFFFFFFFF);
        GrDeviceEndSubFrame();
        const DdiCmdClear sent = driver.Get<DdiCmdClear>().Top();
        return std::pair(sent.flags, sent.color);
    };
    EXPECT_EQ(clear(GR_DEBUG_OVERDRAW), (std::pair(GR_CLEAR_DEPTH | GR_CLEAR_COLOR, 0x80u)));
    EXPECT_EQ(clear(GR_DEBUG_MATERIALS), (std::pair(uint32_t{GR_CLEAR_DEPTH}, 0xFFFFFFFF)));
}

TEST_F(GrDeviceTest, FrameTimesAreEvenedOutUnlessAFrameIsVeryLong) {
    struct Overlay final : IGrPerfOverlay {
        Overlay() { GrPerfSetOverlay(this); }
        ~Overlay() { GrPerfSetOverlay(nullptr); }
        void OnValues(GrPerfGraph&, std::span<const float> values) override {
            times = {values[0], values[1]};
        }
        void OnClose(const GrPerfGraph&) override {}
        void Draw() override {}

        std::pair<float, float> times;
    } overlay;
    const auto frame = [&](uint32_t ms) {
        clock.ms += ms;
        GrDeviceEndFrame();
        return overlay.times;
    };
    frame(0);
    for (int i = 0; i < 200; ++i) frame(16);
    EXPECT_NEAR(frame(16).second, 16, 0.1);
    const float after = frame(32).second;
    EXPECT_GT(after, 17);
    EXPECT_LT(after, 20);
    EXPECT_EQ(frame(300).first, 300);
    EXPECT_NEAR(overlay.times.second, 300, 20);
}

TEST_F(GrDeviceTest, CountersKnowTheLastSecond) {
    for (int i = 0; i < 120; ++i) {
        GrPerfCounterAdd(GR_COUNTER_PARTICLES, 5);
        clock.ms += i % 3 ? 17 : 16;
        GrDeviceEndFrame();
    }
    GrPerfCounterAdd(GR_COUNTER_PARTICLES, 2);
    EXPECT_NEAR(GrPerfCounterGet(GR_COUNTER_FRAMES, GR_PERIOD_LAST_SECOND), 60, 1);
    EXPECT_EQ(GrPerfCounterGet(GR_COUNTER_PARTICLES, GR_PERIOD_AVERAGE), 5u);
    EXPECT_EQ(GrPerfCounterGet(GR_COUNTER_PARTICLES, GR_PERIOD_LAST_FRAME), 5u);
    EXPECT_EQ(GrPerfCounterGet(GR_COUNTER_PARTICLES, GR_PERIOD_THIS_FRAME), 2u);
    EXPECT_EQ(GrPerfCounterGet(GR_COUNTER_PARTICLES, GR_PERIOD_TOTAL), 600u);
}
