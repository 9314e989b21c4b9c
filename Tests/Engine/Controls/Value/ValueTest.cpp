#include "Engine/Controls/Value/CtlProgress.h"
#include "Engine/Controls/Value/CtlSlider.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Tests/Engine/Controls/Host.h"

namespace {

using ValueTest = HostTest;

// The thumb's middle goes from 4 to 104.
constexpr RectF SLIDER = {0, 0, 108, 20};

TEST_F(ValueTest, ASliderFollowsDragsAndKeys) {
    const UiTarget slider = Add(CtlSliderProc({-5, 5}), CTL_STYLE_FOCUSABLE, SLIDER);
    EXPECT_EQ(FrameMeasureUnbounded(slider), (Coord2f{80, 16}));
    CtlSliderSetValue(slider, -2);
    const auto& released = ui.Spy(CTL_SLIDER_NOTIFY_RELEASED);
    slider.At({37, 10}).DragBy({43, 80});
    EXPECT_EQ(released, std::vector{2});
    Heard();
    for (int press = 0; press < 5; ++press) ui.Key(KEY_RIGHT);
    EXPECT_EQ(Heard(), "0:CHANGED 0:CHANGED 0:CHANGED");

    const UiTarget upright = Add(CtlSliderProc({0, 10}), CTL_SLIDER_STYLE_VERTICAL, RectF{200, 0, 220, 116});
    upright.At({10, 8}).DragBy({0, 70});
    EXPECT_EQ(CtlSliderGetValue(upright), 7);
}

TEST_F(ValueTest, APressOnTheTrackWalksThere) {
    for (const int32_t max : {10, 1000}) {
        const UiTarget slider = Add(CtlSliderProc({0, max}), 0, SLIDER);
        slider.At({84, 10}).Hover();
        ui.MouseDown();
        ui.Wait(0.2f);
        EXPECT_EQ(CtlSliderGetValue(slider), 1);
        ui.Wait(1.2f);
        EXPECT_EQ(CtlSliderGetValue(slider), max * 8 / 10);
        ui.MouseUp();
        FrameDestroy(slider);
    }
}

TEST_F(ValueTest, ASliderTakesAnyRangeAndValue) {
    const struct {
        CtlSliderRange range;
        int32_t value, kept, afterLeft;
    } cases[] = {
        {{3, 3}, 9, 3, 3}, {{3, -3}, 0, 3, 3}, {{0, 10}, 99, 10, 9}, {{INT32_MIN, INT32_MAX}, 77, 77, 76}};
    const UiTarget slider = Add(CtlSliderProc(), CTL_STYLE_FOCUSABLE, SLIDER);
    for (const auto& c : cases) {
        CtlSliderSetRange(slider, c.range);
        slider.Click();
        CtlSliderSetValue(slider, c.value);
        EXPECT_EQ(CtlSliderGetValue(slider), c.kept);
        ui.Key(KEY_LEFT);
        EXPECT_EQ(CtlSliderGetValue(slider), c.afterLeft);
    }
}

class CFillSpy final : public CFrameClass {
public:
    static inline float s_length = 0;
    static FrameRecipe Base() { return CtlProgressProc(); }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel&) override {
        if (draw.element == CTL_PROGRESS_ELEMENT_FILL) s_length = draw.rect.Width();
    }
};
constinit const TFrameProc<> FillSpyProc = FrameProcOf<CFillSpy>("FillSpy");

TEST_F(ValueTest, AProgressBarShowsAnyValue) {
    const struct {
        uint32_t curr, max;
        std::u16string_view text;
        float length;
    } cases[] = {{1, 3, u"33%", 200 / 3.0f},
                 {5, 0, u"0%", 0},
                 {2'000'000'000, 4'000'000'000, u"50%", 100},
                 {3, 2, u"150%", 200}};
    const UiTarget bar = Add(FillSpyProc(), CTL_PROGRESS_AUTO_TEXT_STYLE_MASK);
    for (const auto& c : cases) {
        CtlProgressSetCurr(bar, c.curr);
        CtlProgressSetMax(bar, c.max);
        EXPECT_EQ(bar.GetText(), c.text);
        EXPECT_FLOAT_EQ(CFillSpy::s_length, c.length);
    }
    const UiTarget upright = Add(FillSpyProc(), CTL_PROGRESS_STYLE_TEXT_COUNT, RectF{0, 0, 90, 100});
    CtlProgressSetMax(upright, 100'000'000);
    CtlProgressSetPercent(upright, 60);
    EXPECT_EQ(upright.GetText(), u"");
    EXPECT_FLOAT_EQ(CFillSpy::s_length, 60);
}

TEST_F(ValueTest, AProgressBarRunsToItsEnds) {
    const UiTarget bar = Add(CtlProgressProc(), CTL_PROGRESS_STYLE_TEXT_COUNT);
    CtlProgressSetCurr(bar, 95);
    CtlProgressSetSpeed(bar, 10);
    ui.Wait(0.35f);
    EXPECT_EQ(bar.GetText(), u"98 / 100");
    ui.Wait(1);
    EXPECT_EQ(Heard(), "0:STOPPED");
    CtlProgressSetSpeed(bar, -1e30f);
    ui.Step();
    EXPECT_EQ(bar.GetText(), u"0 / 100");
    EXPECT_EQ(Heard(), "0:STOPPED");
}

}  // namespace
