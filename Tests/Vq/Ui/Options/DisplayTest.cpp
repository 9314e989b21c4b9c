// A display mode is stored only when the player has seen it.
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Tests/Vq/Ui/Options/OptionsStage.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Pref/PrefStore.h"
#include "Vq/Ui/Display/DisplayChoice.h"

namespace {

constexpr size_t ROW_BORDERLESS = 2, ROW_1280 = 3, ROW_1920 = 4;

class OptionsDisplay : public testing::Test {
protected:
    OptionsDisplay() {
        EXPECT_TRUE(DisplayApplyChoice(accepted));
        options.ShowPage(GRAPHICS);
        profile = PrefWriteProfile();
    }

    void TryFullScreen() {
        options.Pick("DropResolution", ROW_1920);
        EXPECT_EQ(DisplayGetChoice(),
                  (DisplayChoice{.mode = GR_MODE_FULLSCREEN, .dims = {1920, 1080}, .antialias = 2}));
        EXPECT_EQ(PrefWriteProfile(), profile);
    }
    void ExpectReverted() {
        ui.Step();
        EXPECT_FALSE(ui.Shows("DlgTimeout"));
        EXPECT_EQ(DisplayGetChoice(), accepted);
        EXPECT_EQ(PrefWriteProfile(), profile);
    }

    CClientStage stage{{.screens = OptionsAlone()}};
    UiTest& ui = stage.ui;
    const COptionsHands options{ui};
    const DisplayChoice accepted = {.mode = GR_MODE_WINDOWED, .antialias = 2};
    std::string profile;
};

}  // namespace

TEST_F(OptionsDisplay, RevertsHoweverTheQuestionEndsWithoutAYes) {
    TryFullScreen();
    EXPECT_EQ(ui.Audit(), "");
    for (int second = 0; second < 14; ++second) ui.Step(1010);
    EXPECT_TRUE(ui.Find("DlgTimeout/1").GetText().ends_with(u": 1"));
    EXPECT_EQ(PrefWriteProfile(), profile);
    ui.Wait(1.5f);
    ExpectReverted();
    EXPECT_EQ(options.Reach("DropResolution").GetText(), u"Window");

    TryFullScreen();
    ui.Step(60'000);
    ExpectReverted();

    TryFullScreen();
    ui.Key(KEY_ESCAPE);
    ExpectReverted();
    EXPECT_TRUE(options.IsOpen());

    TryFullScreen();
    options.Toggle();
    ExpectReverted();
}

TEST_F(OptionsDisplay, StoresWhatWasKeptAndReturnsToThat) {
    EXPECT_FALSE(FrameIsEnabled(options.Reach("DropRefresh")));
    TryFullScreen();
    ui.FindText(TEXT_OPT_KEEP).Click();
    options.Pick("DropRefresh", 1);
    ui.FindText(TEXT_OPT_KEEP).Click();
    options.Pick("DropResolution", ROW_1280);
    ui.FindText(TEXT_OPT_REVERT).Click();
    EXPECT_EQ(DisplayGetChoice(), (DisplayChoice{GR_MODE_FULLSCREEN, GR_WINDOW_FRAMED, {1920, 1080}, 60, 2}));
    EXPECT_FALSE(PrefGetFlag(PREF_FLAG_WINDOWED));
    EXPECT_EQ(PrefGetValue(PREF_VALUE_SCREEN_SIZE_X), 1920);
    EXPECT_EQ(PrefGetValue(PREF_VALUE_REFRESH), 60);

    // A window can't stay dark, so nobody is asked.
    options.Pick("DropResolution", ROW_BORDERLESS);
    EXPECT_FALSE(ui.Shows("DlgTimeout"));
    EXPECT_TRUE(PrefGetFlag(PREF_FLAG_WINDOWED));
    EXPECT_EQ(PrefGetValue(PREF_VALUE_SCREEN_BORDERLESS), GR_WINDOW_MONITOR);
}

TEST(OptionsResolutions, AreSortedAndListEachRateOnce) {
    const GrDisplayMode modes[] = {{{1920, 1080}, 32, 75}, {{800, 600}, 24, 60},  {{1920, 1080}, 24, 75},
                                   {{1920, 1080}, 32, 60}, {{1024, 768}, 16, 60}, {{1024, 576}, 32, 60}};
    const TArray<DisplayResolution> resolutions = DisplayGetResolutions(modes);
    ASSERT_EQ(resolutions.Count(), 2);
    EXPECT_EQ(resolutions[0].dims, (Coord2u{800, 600}));
    EXPECT_TRUE(std::ranges::equal(resolutions[1].refreshRates, std::array{0u, 60u, 75u}));
}

// The recording driver has no capabilities.
TEST(OptionsAntialiasing, IsByPostProcessingOrByTheDevice) {
    CClientStage stage({.size = {1024, 768}, .draws = true, .screens = OptionsAlone()});
    const COptionsHands options(stage.ui);
    options.ShowPage(GRAPHICS);
    const size_t count = CtlDropListGetCount(options.Reach("DropMultiSample"));
    ASSERT_GT(count, 2);
    options.Pick("DropMultiSample", count - 1);
    EXPECT_NE(GrDeviceGetMetric(GR_METRIC_ANTIALIAS), 0);
    EXPECT_EQ(PrefGetEnum(PREF_ENUM_MULTI_SAMPLE), GrDeviceGetMetric(GR_METRIC_ANTIALIAS));
    EXPECT_FALSE(PrefGetFlag(PREF_FLAG_POST_PROC_FXAA));
    options.Pick("DropMultiSample", 1);
    EXPECT_EQ(PrefGetEnum(PREF_ENUM_MULTI_SAMPLE), 0);
    EXPECT_TRUE(PrefGetFlag(PREF_FLAG_POST_PROC_FXAA));
    options.Reach("ChkPostProcess").Click();
    EXPECT_EQ(options.Reach("DropMultiSample").GetText(), u"Off");
    EXPECT_EQ(CtlDropListGetCount(options.Reach("DropMultiSample")), count - 1);
}
