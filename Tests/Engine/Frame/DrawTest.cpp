// What reaches the driver, and what lies under a point.
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Tests/Engine/Frame/Probe.h"

namespace {

constexpr uint32_t ANY_MOUSE = 0;

struct Draw : FrameFixture {
    // Has a model in each layer for which the text has a letter, tagged with that letter. The text is
    // borrowed.
    FrameRecipe Showing(const char* layers) {
        return ProbeOn(FRAME_MSG_UPDATE_CONTENT, [=, this](FrameId frame, const FrameMsgUpdateContent& update,
                                                           auto&) {
            ++rebuildCount;
            for (uint32_t layer = 0; layers[layer]; ++layer)
                if (layers[layer] != '.' && update.HasLayer(layer))
                    GrModelSetTag(FrameAddColor(frame, update.clientRect, 0xFFFFFFFF, layer), layers[layer]);
        });
    }
    FrameId Show(const char* layers, FrameId parent = {}, uint32_t styles = 0) {
        return Make(parent, {0, 0, 512, 384}, Showing(layers), styles);
    }

    // Draws the next step, and returns a word for each render call, "*" being a model without a letter, and a
    // viewport's width in per cent where that changes.
    std::string Drawn(uint32_t ms = 20) {
        Step(ms);
        float width = 1, shownWidth = 1;
        for (const DdiCommand& command : recorder.GetCommands()) {
            if (const auto* viewport = std::get_if<DdiCmdSetViewport>(&command))
                width = viewport->rect.Width();
            if (const auto* clear = std::get_if<DdiCmdClear>(&command); clear && clear->color) Note("3d");
            const auto* batch = std::get_if<DdiCmdDrawBatch>(&command);
            if (!batch) continue;
            if (std::exchange(shownWidth, width) != width) Note(StrPrintf("%.0f%%", width * 100));
            std::string word;
            for (const DdiDraw* draw : batch->draws) {
                word += draw->modelTag < 128 ? static_cast<char>(draw->modelTag) : '*';
                alphas[word.back()] = draw->color >> 24;
                cameraX[word.back()] = -draw->camera->eye.x;
            }
            std::ranges::sort(word);
            Note(word);
        }
        return TakeTrace();
    }

    static FrameId HitAt(Coord2f point) { return IFrameGetId(IFrameHitTestPoint(point, ANY_MOUSE).frame); }

    int rebuildCount = 0;
    std::map<char, uint32_t> alphas;
    std::map<char, float> cameraX;
};

// A frame whose left border, which lies half outside of it, is an element of its own.
class CGrip final : public CFrameClass {
public:
    static constexpr uint32_t ELEMENT = 11;
    void OnFrameHitTest(const FrameMsgHitTest& test, uint32_t& element) override {
        if (test.point.x >= -5 && test.point.x < 5) element = ELEMENT;
        if (HasStyle(FRAME_STYLE_EX)) FrameDestroy(FrameGetParent(m_frame));
    }
};
constinit const TFrameProc<> GripProc = FrameProcOf<CGrip>("Grip");

}  // namespace

TEST_F(Draw, LevelsAndLayersTakeTurns) {
    const FrameId first = Show("a...b"), second = Show(".cd");
    Show("e", first);
    EXPECT_EQ(Drawn(), "ac bd e");
    FrameSetLayer(second, 1);
    EXPECT_EQ(Drawn(), "a b e c d");

    FrameDestroy(second);
    FrameSetLayer(Show("o", first, FRAME_STYLE_OVERLAY), 2);
    FrameSetLayer(Show("n", {}, FRAME_STYLE_OVERLAY), 1);
    const FrameId back = Show("p", first, FRAME_STYLE_POPUP);
    Show("q", {}, FRAME_STYLE_POPUP);
    EXPECT_EQ(Drawn(), "a b e p q n o");
    FrameActivate(back);
    EXPECT_EQ(Drawn(), "a b e q p n o");

    FrameSetHideWithUi(back, false);
    for (const bool show : {false, false, true}) FrameShowUi(show);
    EXPECT_EQ(Drawn(), "p");
    FrameShowUi(true);
    FrameShow(first, false);
    EXPECT_EQ(Drawn(), "q n");
}

TEST_F(Draw, ClientLayersAndChildrenAreClipped) {
    const FrameId view = Show("a...b....c");
    const FrameId child = Show("d", view);
    EXPECT_EQ(Drawn(), "a b c d");
    FrameSetScrollOffset(view, {0, 0});
    EXPECT_EQ(Drawn(), "a 50% b 100% c 50% d");

    // Moving builds nothing anew.
    rebuildCount = 0;
    FrameSetPos(view, {768, 0});
    FrameSetPos(child, {10.4f, 0});
    EXPECT_EQ(Drawn(), "a 25% b 100% c 25% d");
    EXPECT_EQ(cameraX['d'], 778);
    EXPECT_EQ(rebuildCount, 0);

    FrameSetScrollOffset(view, {0, 400});
    EXPECT_EQ(Drawn(), "a 25% b 100% c");
}

TEST_F(Draw, AChangeInOneFrameLeavesTheOthersInPlace) {
    char layers[] = "b...c.....";
    Show("a...d");
    const FrameId frame = Show(layers);
    Show("e...f");
    EXPECT_EQ(Drawn(), "abe cdf");
    const std::pair<const char*, const char*> changes[] = {{"b...x.....", "abe dfx"},
                                                           {"....x.....", "aex df"},
                                                           {"y.z.x....w", "aey dfz x w"},
                                                           {"..........", "ae df"}};
    for (const auto& [next, drawn] : changes) {
        std::strcpy(layers, next);
        FrameClearContent(frame);
        EXPECT_EQ(Drawn(), drawn);
    }
    std::strcpy(layers, "b...c");
    FrameClearContentLayers(frame, FrameContentMask(FRAME_CONTENT_CLIENT));
    EXPECT_EQ(Drawn(), "ace df");
}

TEST_F(Draw, A3dFrameDrawsBetweenItsLayersAndMayDestroyAnything) {
    bool destroys = false;
    const FrameId frame = Show("a...b", {}, FRAME_STYLE_RENDER_3D);
    FrameAddClass(frame, ProbeOn(FRAME_MSG_RENDER_3D, [&](FrameId, const FrameMsgRender3d& render, auto&) {
                      EXPECT_EQ(render.viewport, (RectF{0, 0, 0.5f, 0.5f}));
                      GrDeviceClear(GR_CLEAR_DEPTH, 1);
                      if (destroys) FrameDestroyChildren(FrameGetRoot());
                      HitAt({1, 1});
                  }));
    Show("p", {}, FRAME_STYLE_POPUP | FRAME_STYLE_MODAL | FRAME_STYLE_RENDER_3D);
    EXPECT_EQ(Drawn(), "a 3d 50% b 100% * p");
    FrameEnableRender3d(frame, false);
    EXPECT_EQ(Drawn(), "a 50% b 100% * p");
    FrameEnableRender3d(frame, true);
    destroys = true;
    EXPECT_EQ(Drawn(), "a 3d 50% b 100% p");
    EXPECT_EQ(Drawn(), "");
}

TEST_F(Draw, OpacityIsInheritedAndFades) {
    const FrameId parent = Show("a"), child = Show("b", parent);
    Show("p", parent, FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);
    FrameSetOpacity(parent, 0.5f);
    FrameSetOpacity(child, 0.5f);
    Drawn(300);
    EXPECT_EQ(alphas, (std::map<char, uint32_t>{{'*', 51}, {'a', 128}, {'b', 64}, {'p', 255}}));

    // From half way it takes half the time.
    FrameFadeOpacity(parent, 1, 0, 2, FRAME_FADE_DESTROY);
    Drawn(500);
    EXPECT_EQ(alphas['a'], 64u);
    EXPECT_EQ(Drawn(510), "");
    EXPECT_TRUE(FrameIsValid(parent));
    Step();
    EXPECT_FALSE(FrameIsValid(parent));
}

TEST_F(Draw, ATransparentFrameIsInvisible) {
    float told = -1;
    const FrameId frame = Show("a");
    FrameSetManualOpacity(
        Make(frame, {0, 0, 9, 9},
             ProbeOn(FRAME_MSG_OPACITY, [&](FrameId, float opacity, auto&) { told = opacity; })),
        true);
    FrameSetOpacity(frame, 0.001f);
    EXPECT_EQ(Drawn(), "");
    EXPECT_FALSE(FrameIsVisible(frame));
    FrameSetOpacity(frame, 0.003f);
    EXPECT_EQ(Drawn(), "a");
    EXPECT_EQ(told, 0.003f);
}

TEST_F(Draw, TheCaretBlinksWithTheFocus) {
    const FrameId frame = Show("......tc");
    EXPECT_EQ(Drawn(), "t");
    IFrameStateSet(*IFrameFind(frame), FRAME_STATE_FOCUS, true);
    for (const char* drawn : {"t c", "t", "t", "t c"}) EXPECT_EQ(Drawn(300), drawn);
    IFrameStateSet(*IFrameFind(frame), FRAME_STATE_FOCUS, false);
    EXPECT_EQ(Drawn(), "t");
}

TEST_F(Draw, AFrameThatAlwaysClearsItselfIsStillDrawn) {
    FrameAddClass(Show("a"), ProbeOn(FRAME_MSG_UPDATE_CONTENT,
                                     [](FrameId frame, auto&, auto&) { FrameClearContent(frame); }));
    EXPECT_EQ(Drawn(), "a");
    EXPECT_TRUE(TakeError("'Probe' never settles"));
}

TEST_F(Draw, TimeIsSmoothedAndKeptWhileMinimised) {
    float sum = 0, last = 0, prepared = 0;
    const auto onUpdate =
        FrameSubscribe(FRAME_MSG_UPDATE, [&](const FrameMsgUpdate& time) { sum += last = time.seconds; });
    const auto onPrepare = FrameSubscribe(FRAME_MSG_PREPARE, [&](float seconds) { prepared = seconds; });
    for (int i = 0; i < 100; ++i) Step(i % 2 ? 10 : 22);
    EXPECT_NEAR(last, 0.016, 0.001);
    EXPECT_NEAR(sum, 1.6, 0.04);

    const FrameId frame = Show("a");
    FrameSetTimer(frame, 0, 1);
    InputPost(INPUT_WINDOW_SIZE, {0, 0});
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Drawn(400), "");
    EXPECT_FALSE(FrameHasTimers(frame));
    InputPost(INPUT_WINDOW_SIZE, {1024, 768});
    EXPECT_EQ(Drawn(), "a");
    EXPECT_EQ(recorder.Get<DdiCmdClear>().Count(), 1u);
    EXPECT_EQ(prepared, 1);
}

TEST_F(Draw, HitsGoFromTheFrontToAModalFrame) {
    const FrameId back = Make({}, {100, 100, 200, 200}), front = Make({}, {150, 100, 250, 200});
    const FrameId grip = Make({}, {400, 100, 500, 200});
    Step();
    EXPECT_EQ(HitAt({100, 100}), back);
    EXPECT_EQ(HitAt({160, 150}), front);
    EXPECT_EQ(HitAt({250, 150}), FrameGetRoot());
    EXPECT_EQ(IFrameHitTestNearest({256, 150}, 10, ANY_MOUSE).frame->id, front);
    EXPECT_EQ(IFrameHitTestNearest({145, 150}, 10, ANY_MOUSE).frame->id, back);

    FrameAddClass(grip, GripProc());
    EXPECT_EQ(IFrameHitTestPoint({397, 150}, ANY_MOUSE).element, CGrip::ELEMENT);
    EXPECT_EQ(IFrameHitTestNearest({397, 150}, 1, ANY_MOUSE).element, CGrip::ELEMENT);
    EXPECT_EQ(IFrameHitTestNearest({350, 150}, 10, ANY_MOUSE).frame->id, FrameGetRoot());
    FrameSetPos(back, {600, 600});
    Step();
    EXPECT_EQ(HitAt({650, 650}), back);

    const FrameId modal = Make({}, {0, 0, 10, 10}, {}, FRAME_STYLE_MODAL | FRAME_STYLE_POPUP);
    Step();
    EXPECT_FALSE(HitAt({650, 650}));
    Make(modal, {0, 0, 5, 5}, GripProc(), FRAME_STYLE_EX);
    Step();
    EXPECT_FALSE(HitAt({509, 381}));
    EXPECT_FALSE(FrameIsValid(modal));
}
