// The non-client area, by every device.
#include "Base/Rtl/Hash.h"
#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Input/IFrameGamepad.h"
#include "Engine/Text/Assets.h"
#include "Tests/Engine/Frame/Input/InputFixture.h"

namespace {

class CWindow final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameSetTitle(m_frame, TextEncodeId(TEXT_ACCEPT));
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        FrameGamepadRegister(m_frame);
    }
    void OnFrameHitTest(const FrameMsgHitTest& test, uint32_t& element) override {
        constexpr uint32_t byZone[3][3] = {{FRAME_HIT_BOTTOM_LEFT, FRAME_HIT_BOTTOM, FRAME_HIT_BOTTOM_RIGHT},
                                           {FRAME_HIT_LEFT, FRAME_HIT_CLIENT, FRAME_HIT_TOGGLE},
                                           {FRAME_HIT_TOP_LEFT, FRAME_HIT_TITLE, FRAME_HIT_CLOSE}};
        const auto getZone = [](float at, float length) { return at < 20 ? 0 : at < length - 20 ? 1 : 2; };
        if (element) element = byZone[getZone(test.point.y, test.size.y)][getZone(test.point.x, test.size.x)];
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        FrameAddColor(m_frame, update.frameRect, 0xFF1A2438 + update.clickElement * 8,
                      FRAME_CONTENT_BACKGROUND);
        FrameAddText(m_frame, FrameGetTitleText(m_frame), update.frameRect, {FRAME_TEXT_CENTER});
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_NONCLIENT_STATE, [&] { FrameClearContent(m_frame); });
    }
};
constinit const TFrameProc<> WindowProc = FrameProcOf<CWindow>("Window");

constexpr RectF START = {300, 300, 500, 450};
constexpr Coord2f TITLE = {100, -10}, CLOSE = {-10, -10}, CORNER = {-10, 10};

RectI Round(const RectF& rect) {
    return {MathRoundToInt(rect.x0), MathRoundToInt(rect.y0), MathRoundToInt(rect.x1),
            MathRoundToInt(rect.y1)};
}

// Presses at a point, goes 100 units to the right, and lets go.
using Stroke = void (*)(UiTest& ui, Coord2f from, bool moves);
constexpr Stroke STROKES[] = {
    [](UiTest& ui, Coord2f from, bool moves) {
        ui.MouseMove(from);
        ui.MouseDown();
        if (moves) ui.MouseMove(from + Coord2f{100, 0});
        ui.MouseUp();
    },
    [](UiTest& ui, Coord2f from, bool moves) {
        ui.TouchDown(from);
        if (moves) ui.TouchMove(from + Coord2f{100, 0});
        ui.TouchUp();
    },
    [](UiTest& ui, Coord2f from, bool moves) {
        // Half a tilt is no flick.
        const auto glide = [&](Coord2f way) {
            ui.PadStick(GAMEPAD_AXIS_LEFT_STICK, {});
            const Coord2f tilt = MathNormalize(way) * 0.5f;
            const Coord2f beyondDeadZone = {std::copysign(0.05f, tilt.x), std::copysign(0.05f, tilt.y)};
            InputPost(INPUT_GAMEPAD_AXIS, {0, GAMEPAD_AXIS_LEFT_STICK, tilt.x * 0.95f + beyondDeadZone.x,
                                           tilt.y * 0.95f + beyondDeadZone.y});
            ui.Step(MathRoundToUnsigned(MathLength(way) * 8));
            ui.PadStick(GAMEPAD_AXIS_LEFT_STICK, {});
        };
        ui.Step(3000);
        ui.PadStick(GAMEPAD_AXIS_LEFT_STICK, {});
        glide(from - IFrameGamepadCursorGetPoint());
        ui.PadDown(GAMEPAD_BOTTOM);
        if (moves) glide({100, 0});
        ui.PadUp(GAMEPAD_BOTTOM);
    },
};

// A hash of each picture from now on.
FrameSubscription Film(std::vector<uint32_t>& pictures) {
    return FrameSubscribe(FRAME_MSG_END_FRAME, [&] {
        CImage image(GR_FORMAT_ARGB8888, {1024, 768}, 1);
        GrDeviceReadBack(image);
        pictures.push_back(CrcCompute(0, image.GetBits()));
    });
}

}  // namespace

TEST(Window, IsDraggedResizedAndClosedByEachDeviceAndPlaysBackTheSame) {
    const std::string file = testing::TempDir() + "window.events";
    for (const Stroke stroke : STROKES) {
        std::vector<uint32_t> live, played;
        {
            UiTest ui({.draws = true, .recordTo = file});
            const UiTarget window = ui.Open(WindowProc(), START);
            FrameSubscription film = Film(live);
            const auto press = [&](Coord2f at, bool moves) {
                ui.Step(300);  // what has come or moved must be seen first
                stroke(ui, window.At(at).GetPoint(), moves);
            };
            press(TITLE, true);
            press(CORNER, true);
            EXPECT_EQ(Round(window.GetRect()), (RectI{400, 300, 700, 450}));
            press(CLOSE, false);
            EXPECT_FALSE(window.Exists());
            // A playback ends in its last step, without drawing it.
            film.reset();
            ui.Step();
        }
        UiTest ui({.draws = true, .playFrom = file});
        ui.Open(WindowProc(), START);
        const FrameSubscription film = Film(played);
        for (size_t i = 0; i < live.size(); ++i) ui.Step();
        EXPECT_EQ(played, live);
        EXPECT_GE(std::set(live.begin(), live.end()).size(), 5u);
    }
}

TEST(Window, EdgesFollowThePointerWithinTheLimits) {
    UiTest ui;
    const struct {
        Coord2f grip, way;
        RectI expected;
    } cases[] = {
        {TITLE, {3, 0}, {300, 300, 500, 450}},        {TITLE, {0, -5}, {300, 295, 500, 445}},
        {{10, 10}, {-30, -40}, {270, 260, 500, 450}}, {{10, -10}, {150, -120}, {400, 300, 500, 380}},
        {{10, 70}, {-200, 50}, {240, 300, 500, 450}}, {{100, 10}, {50, -20}, {300, 280, 500, 450}},
        {CLOSE, {-50, 0}, {300, 300, 500, 450}},
    };
    for (const auto& [grip, way, expected] : cases) {
        const UiTarget window = ui.Open(WindowProc(), START);
        FrameSetDefaultSize(window, {100, 80});
        FrameSetMaxSize(window, {260, 0});
        window.At(grip).DragBy(way);
        EXPECT_EQ(Round(window.GetRect()), expected);
        FrameDestroy(window);
    }

    const UiTarget window = ui.Open(WindowProc(), START);
    window.At({-10, 70}).Click();
    EXPECT_TRUE(FrameGetPlacement(window).flags & FRAME_PLACE_TOGGLED);
    window.At({10, 70}).Hover();
    EXPECT_FALSE(IFrameCursorGetActive().isArrow);
    ui.MouseMove({0, 0});
    EXPECT_TRUE(IFrameCursorGetActive().isArrow);
}

TEST(Window, ShowsItsLastTitleInTheLanguage) {
    UiTest ui;
    ui.LateTexts();
    const UiTarget window = ui.Open(WindowProc(), START), untitled = ui.Open(ProbeProc());
    FrameSetTitle(window, TextEncodeId(TEXT_CANCEL));
    FrameSetHotkeyText(untitled, TextEncodeId(TEXT_CANCEL));
    EXPECT_EQ(FrameGetTitleText(untitled), u"");
    EXPECT_EQ(window.GetText(), u"Cancel");
    ui.SetLanguage(TEXT_LANGUAGE_GERMAN);
    EXPECT_EQ(window.GetText(), u"Abbruch");
    EXPECT_EQ(FrameGetHotkeyText(untitled), u"Cancel");
}
