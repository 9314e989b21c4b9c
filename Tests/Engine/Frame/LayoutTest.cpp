#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Layout/FrameAnchor.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Frame/Text/FrameFont.h"
#include "Tests/Engine/Frame/Probe.h"

namespace {

constexpr float SPACING = 14;  // a line of the built-in font

using Layout = FrameFixture;

class CToolbarWindow final : public CFrameClass {
public:
    enum { BAR, SIDE, BODY, MISSING };
    void OnFrameCreate() {
        Create(BAR, ProbeOfSize({80, 20}));
        Create(SIDE, ProbeOfSize({30, 40}));
        Create(BODY, ProbeOfSize({100, 25}));
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(5, FRAME_MARGINS_EDGES);
        margins.PlaceRow(Child(BAR));
        margins.Place(Child(MISSING), FRAME_MARGINS_FILL);
        margins.Place(Child(SIDE), FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X,
                      {.width = FrameAtLeast(35)});
        margins.Place(Child(BODY), FRAME_MARGINS_FILL);
    }
};
constinit const TFrameProc<> ToolbarWindowProc = FrameProcOf<CToolbarWindow>("ToolbarWindow");

}  // namespace

TEST_F(Layout, FramesFollowTheirParentsEdges) {
    // Each frame starts at (10, 20) with 100 × 50 in a parent of 400 × 300, which then grows by 100 each way.
    const struct {
        uint32_t flags;
        RectF grown, thenResized;  // to 60 × −5
    } cases[] = {
        {FRAME_PLACE_LEFT | FRAME_PLACE_BOTTOM, {10, 20, 110, 70}, {10, 20, 70, 21}},
        {FRAME_PLACE_RIGHT | FRAME_PLACE_TOP, {110, 120, 210, 170}, {150, 169, 210, 170}},
        {FRAME_PLACE_LEFT | FRAME_PLACE_RIGHT | FRAME_PLACE_BOTTOM | FRAME_PLACE_TOP,
         {10, 20, 210, 170},
         {10, 20, 210, 170}},
        {0, {60, 70, 160, 120}, {80, 94.5f, 140, 95.5f}},
    };
    for (const auto& [flags, grown, thenResized] : cases) {
        const FrameId parent = Make({}, {0, 0, 400, 300}), frame = FrameCreate(parent, 0, 0, {});
        Step();
        FrameSetPosSizeAnchored(frame, {10, 20}, {100, 50}, flags);
        FrameSetSize(parent, {500, 400});
        Step();
        EXPECT_EQ(FrameGetScreenRect(frame), grown);
        FrameSetSize(frame, {60, -5});
        Step();
        EXPECT_EQ(FrameGetScreenRect(frame), thenResized);
    }
}

TEST_F(Layout, AFrameIsMeasuredWithinItsGreatestWidth) {
    const FrameRecipe text = BaseProbeProc({.onMessage = [](FrameId, FrameMsg& msg) {
        msg.On(FRAME_MSG_MEASURE, [](Coord2f room, Coord2f& desired) { desired = {room.x, 4000 / room.x}; });
    }});
    const FrameId frame = FrameCreate(Make({}, {0, 0, 400, 300}), 0, 0, text);
    RectF margins = {0, 0, 400, 300};
    EXPECT_EQ(FrameMarginsPlace(frame, FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP, margins,
                                {.width = FrameAtMost(100)}),
              (RectF{0, 260, 100, 300}));
}

TEST_F(Layout, StylesAndMeasuresGiveTheRest) {
    const FrameRecipe framed = BaseProbeProc({.onMessage = [](FrameId, FrameMsg& msg) {
        msg.On(FRAME_MSG_GET_INSETS, [](FrameInsets& insets) { insets = {1, 2, 3, 4}; });
        msg.On(FRAME_MSG_MEASURE, [](Coord2f, Coord2f& desired) { desired = {100, 20}; });
    }});
    const FrameId parent = Make({}, {100, 100, 500, 400}, framed);
    const FrameId measured = FrameCreate(parent, 0, 0, framed), hanging = FrameCreate(parent, 0, 0, framed);
    FrameSetPlacement(hanging, {FRAME_PLACE_LEFT | FRAME_PLACE_TOP, 0, 6, 0, 6});
    FrameSetDefaultSize(hanging, {150, 0});
    const FrameId filling = Make(parent, {1, 1, 2, 2}, {}, FRAME_STYLE_FILL_PARENT);
    const FrameId modal = Make(parent, {0, 0, 200, 100}, {}, FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);
    const FrameId tooWide = Make({}, {-30, 700, 2000, 800}, {}, FRAME_STYLE_POPUP);
    Step();
    EXPECT_EQ(FrameGetScreenRect(measured), (RectF{101, 102, 205, 128}));
    EXPECT_EQ(FrameGetScreenRect(hanging), (RectF{101, 364, 251, 390}));
    EXPECT_EQ(FrameGetScreenRect(filling), (RectF{101, 102, 497, 396}));
    EXPECT_EQ(FrameGetScreenRect(modal), (RectF{412, 334, 612, 434}));
    EXPECT_EQ(FrameGetScreenRect(tooWide), (RectF{0, 668, 1024, 768}));
    EXPECT_EQ(FrameConvertPoint(measured, {5, 5}, parent), (Coord2f{6, 7}));
}

TEST_F(Layout, ALongListScrollsAndIsClipped) {
    const FrameId view = Make({}, {100, 100, 300, 200}), page = Make(view, {0, 0, 200, 100'000});
    const FrameId row = Make(page, {0, 70'000, 200, 70'020});
    FrameSetScrollOffset(view, {0, 0});
    Step();
    EXPECT_FALSE(FrameIsVisible(row));
    FrameSetScrollOffset(view, {0, -69'990.3f});
    Step();
    EXPECT_TRUE(FrameIsVisible(row));
    EXPECT_EQ(FrameGetScreenRect(row), (RectF{100, 110, 300, 130}));
    EXPECT_EQ(FrameGetClipRect(row), (RectF{100, 100, 300, 200}));
    EXPECT_EQ(FrameGetClientRect(page), (RectF{0, 69'990, 200, 70'090}));
}

TEST_F(Layout, AnchorsPlaceAndMeasure) {
    // The children are 40 × 10, 20 × 30 and 10 × 10. The last one's place is that in 200 × 100.
    const struct {
        std::vector<uint32_t> flags;
        Coord2f measured;
        RectF last;
    } cases[] = {
        {{FRAME_ANCHOR_RIGHT}, {40, 10}, {160, 45, 200, 55}},
        {{FRAME_ANCHOR_LEFT, FRAME_ANCHOR_AREA | FRAME_ANCHOR_RIGHT}, {60 + SPACING, 30}, {180, 35, 200, 65}},
        {{FRAME_ANCHOR_TOP, FRAME_ANCHOR_AREA | FRAME_ANCHOR_TOP | FRAME_ANCHOR_LEFT},
         {80 + SPACING, 30},
         {0, 70, 20, 100}},
        {{FRAME_ANCHOR_TOP | FRAME_ANCHOR_LEFT,
          FRAME_ANCHOR_BELOW | FRAME_ANCHOR_SPACING | FRAME_ANCHOR_MATCH_SIBLING},
         {40, 40 + SPACING},
         {0, 60 - SPACING, 40, 90 - SPACING}},
        {{FRAME_ANCHOR_BOTTOM | FRAME_ANCHOR_LEFT, FRAME_ANCHOR_ABOVE | FRAME_ANCHOR_CENTER,
          FRAME_ANCHOR_RIGHT_OF | FRAME_ANCHOR_CELL_EDGES | FRAME_ANCHOR_TOP | FRAME_ANCHOR_FILL_X},
         {50, 40},
         {40, 30, 200, 40}},
        {{FRAME_ANCHOR_TOP | FRAME_ANCHOR_LEFT,
          FRAME_ANCHOR_AREA | FRAME_ANCHOR_BOTTOM | FRAME_ANCHOR_RIGHT | FRAME_ANCHOR_RIGHT_OF},
         {60, 30},
         {180, 0, 200, 30}},
    };
    constexpr Coord2f sizes[] = {{40, 10}, {20, 30}, {10, 10}};
    for (const auto& [flags, measured, last] : cases) {
        const FrameId parent = Make({}, {0, 0, 200, 100});
        FrameId child;
        for (uint32_t code = 0; code < flags.size(); ++code) {
            child = FrameCreate(parent, 0, code, ProbeOfSize(sizes[code]));
            FrameAddLayoutAnchor(parent, code, flags[code]);
        }
        Step();
        EXPECT_EQ(FrameMeasureUnbounded(parent), measured);
        EXPECT_EQ(FrameGetScreenRect(child), last);
    }
}

TEST_F(Layout, AChildsNewSizeReachesItsAncestors) {
    Coord2f size = {40, 10};
    const FrameId outer = FrameCreate({}, 0, 0, {}), inner = FrameCreate(outer, 0, 0, {});
    const FrameId leaf = FrameCreate(
        inner, 0, 0, ProbeOn(FRAME_MSG_MEASURE, [&](FrameId, Coord2f, Coord2f& desired) { desired = size; }));
    for (const FrameId frame : {outer, inner}) FrameAddLayoutAnchor(frame, 0, FRAME_ANCHOR_LEFT);
    Step();
    size = {70, 25};
    FrameInvalidateSize(leaf);
    Step();
    for (const FrameId frame : {outer, leaf}) EXPECT_EQ(FrameGetScreenRect(frame), (RectF{0, 0, 70, 25}));
}

TEST_F(Layout, OneArrangementPlacesAndMeasures) {
    const FrameId window = Make({}, {0, 0, 300, 200}, ToolbarWindowProc());
    Step();
    EXPECT_EQ(FrameGetScreenRect(FrameGetChild(window, CToolbarWindow::BAR)), (RectF{5, 175, 295, 195}));
    EXPECT_EQ(FrameGetScreenRect(FrameGetChild(window, CToolbarWindow::SIDE)), (RectF{260, 70, 295, 110}));
    EXPECT_EQ(FrameGetScreenRect(FrameGetChild(window, CToolbarWindow::BODY)), (RectF{5, 5, 260, 175}));
    EXPECT_EQ(FrameMeasureUnbounded(window), (Coord2f{145, 70}));
}

TEST_F(Layout, AFrameThatNeverSettlesHoldsNothingUp) {
    const FrameId parent = Make({}, {0, 0, 99, 99});
    FrameSetSize(FrameCreate(parent, 0, 0,
                             ProbeOn(FRAME_MSG_LAYOUT,
                                     [](FrameId frame, auto&, auto&) { FrameInvalidateLayout(frame); }),
                             u"Restless"),
                 {9, 9});
    const FrameId calm = Make(Make(parent, {0, 0, 9, 9}), {1, 2, 3, 4});
    Step();
    EXPECT_EQ(FrameGetScreenRect(calm), (RectF{1, 2, 3, 4}));
    EXPECT_TRUE(TakeError("0/Restless"));
}

TEST_F(Layout, TheScreenFollowsTheWindow) {
    int changes = 0;
    const FrameSubscription listener = FrameSubscribe(FRAME_MSG_SCREEN_CHANGED, [&] { ++changes; });
    const FrameId filling = FrameCreate({}, FRAME_STYLE_FILL_PARENT, 0, {});
    const struct {
        Coord2u window;
        int32_t uiScale;
        Coord2f screen;
        float pixelSize;
    } cases[] = {
        {{640, 480}, 0, {792, 594}, 1},           {{800, 600}, 0, {888.9f, 666.7f}, 1 / 0.9f},
        {{792, 536}, 0, {880, 595.6f}, 1 / 0.9f}, {{1920, 1080}, 0, {1920, 1080}, 1},
        {{1920, 1080}, -2, {2400, 1350}, 1.25f},
    };
    for (const auto& [window, uiScale, screen, pixelSize] : cases) {
        FrameSetUiScale(uiScale);
        InputPost(INPUT_WINDOW_SIZE, window);
        Step();
        EXPECT_NEAR(FrameGetScreenRect(filling).x1, screen.x, 0.1);
        EXPECT_NEAR(FrameGetScreenRect(filling).y1, screen.y, 0.1);
        EXPECT_FLOAT_EQ(FrameGetPixelSize(), pixelSize);
    }
    EXPECT_EQ(changes, 4);
    EXPECT_EQ(FrameSnapToPixel(1.251f), 1.25f);
    EXPECT_EQ(FrameSnapToPixel(1.3f), 2.5f);
}

TEST_F(Layout, AMeasuredTextFitsAtEveryScale) {
    std::u16string text = u"The longest line of them all";
    for (int i = 0; i < 30; ++i) text += u"\n\nanother";
    size_t shown = 0;
    const FrameId label = FrameCreate(
        {}, 0, 0, ProbeProc({.onMessage = [&](FrameId frame, FrameMsg& msg) {
            msg.On(FRAME_MSG_MEASURE, [&](Coord2f, Coord2f& desired) {
                desired =
                    FrameMeasureText(frame, text, {0, 0, FRAME_LENGTH_UNBOUNDED, FRAME_LENGTH_UNBOUNDED});
            });
            msg.On(FRAME_MSG_UPDATE_CONTENT, [&](const FrameMsgUpdateContent& update) {
                FrameAddText(frame, text, update.clientRect, {}, FRAME_CONTENT_TEXT, {.chars = &shown});
            });
        }}));
    FrameDefineFont(0, 0, 0, {.cellSize = {14, 14}});
    for (int32_t scale = -3; scale <= 7; ++scale) {
        FrameSetUiScale(scale);
        FrameSetPos(label, {100 + 37.3f * static_cast<float>(scale + 3), 0.7f});
        Step();
        EXPECT_EQ(std::exchange(shown, 0), text.size()) << scale;
    }
}
