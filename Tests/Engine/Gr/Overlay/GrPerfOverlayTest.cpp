#include "Engine/Gr/Overlay/GrPerfOverlay.h"

#include <gtest/gtest.h>

#include "Engine/Event/EventContext.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Device/GrDevice.h"

namespace {

const std::array<GrPerfSeries, 1> SERIES = {{{u"Time", 0xFFFFFFFF}}};

TEST(GrPerfPlot, SamplesSweepAcrossAndStayInside) {
    GrPerfGraph graph = {u"Title", TArray<GrPerfSeries>(SERIES), 0, 1, {}};
    CGrPerfPlot plot(graph);
    plot.SetScreenSize({1024, 768});
    const GrPlotFrame frame = plot.MakeFrame();
    EXPECT_EQ(frame.outlines.rects[0], (RectI{4, 154, 837, 155}));
    EXPECT_EQ(frame.texts[1].text, u"1.00");
    EXPECT_EQ(frame.texts[10].text, u"0.10");

    for (int i = 0; i < 416; ++i) plot.AddSample(std::array{0.5f});
    for (const float value : {7.f, 7.f, -7.f, NAN}) plot.AddSample(std::array{value});
    TArray<RectI> rects;
    plot.TraceCurve(0, rects);
    EXPECT_EQ(rects[0], (RectI{4, 154, 5, 155}));
    EXPECT_EQ(rects[4], (RectI{8, 614, 9, 615}));
    EXPECT_EQ(rects.Top(), (RectI{833, 384, 834, 385}));

    plot.SetScreenSize({100, 100});
    EXPECT_FALSE(plot.HasRoom());
    plot.AddSample(std::array{0.5f});
}

TEST(GrPerfOverlay, ListensOnlyWhileItShows) {
    EventContext context({.interactive = true});
    const EventScope scope(context);
    static CDdiRecorder driver;
    DdiDriverRegister(GR_INTERFACE_GLES3, &driver);
    const HGrDevice device = GrDeviceCreate(GR_INTERFACE_GLES3);
    const CGrPerfOverlay overlay;
    HGrPerfGraph graphs[3];
    for (char16_t name = u'a'; HGrPerfGraph & graph : graphs) {
        graph = GrPerfGraphCreate({name++}, SERIES, 0, 1);
        GrPerfGraphSetValues(graph, std::array{0.f});
    }
    int passedOn = 0;
    const EventHandler onKey = EventRegister(INPUT_KEY_DOWN, [&] { ++passedOn; });
    const auto press = [&](uint32_t key, uint32_t modifiers = 0) {
        InputPost(INPUT_KEY_DOWN, {key, 0, modifiers});
        InputPost(INPUT_KEY_UP, {key, 0, modifiers});
        context.Step();
        return overlay.GetCurrent()->title;
    };
    EXPECT_EQ(press(KEY_TAB), u"a");
    GrDeviceSetDebugMode(GR_DEBUG_PERF);
    EXPECT_EQ(press(KEY_TAB, KEY_MODIFIER_SHIFT), u"c");
    EXPECT_EQ(press(KEY_TAB), u"a");
    EXPECT_EQ(press(KEY_TAB), u"b");
    for (const uint32_t key : {'3', 'Z', 'A'}) press(key, KEY_MODIFIER_ALT);
    press(KEY_A);
    EXPECT_EQ(overlay.GetCurrent()->toggles, ~(1u << 10));
    EXPECT_EQ(passedOn, 8);

    graphs[0].Close();
    EXPECT_EQ(overlay.GetCurrent()->title, u"b");
    graphs[1].Close();
    EXPECT_EQ(press(KEY_TAB), u"c");
    graphs[2].Close();
    EXPECT_EQ(overlay.GetCurrent(), nullptr);
}

}  // namespace
