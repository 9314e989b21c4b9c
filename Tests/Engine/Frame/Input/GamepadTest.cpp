#include "Engine/Frame/Input/IFrameGamepad.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Engine/Frame/Input/InputFixture.h"

namespace {

// Commands, as the game's mapping has them.
enum : uint32_t { JUMP = 301, TAP, HOLD, SHIFTED, MENU, ZOOM, MODIFIER_1, MODIFIER_2 };
constexpr uint32_t AXIS_WALK = 5;

struct Gamepad : InputFixture {
    Gamepad() {
        std::array<FrameGamepadKeys, GAMEPAD_BUTTON_COUNT> plain, shifted;
        plain[GAMEPAD_TOP] = {JUMP};
        plain[GAMEPAD_LEFT] = {0, TAP, HOLD};
        plain[GAMEPAD_RIGHT] = {MENU};
        plain[GAMEPAD_LEFT_SHOULDER] = {MODIFIER_1};
        shifted[GAMEPAD_TOP] = shifted[GAMEPAD_RIGHT] = {SHIFTED};
        FrameSetGamepadMapping(0, plain, std::array<uint32_t, GAMEPAD_AXIS_COUNT>{AXIS_WALK});
        FrameSetGamepadMapping(1, shifted, std::array<uint32_t, GAMEPAD_AXIS_COUNT>{});
        FrameSetGamepadModifierKeys(std::array<uint32_t, 3>{0, MODIFIER_1, MODIFIER_2});
        FrameSetFocus(game);
        FrameSetGamepadFlags(game, FRAME_GAMEPAD_FLAG_AXIS, 0);
        FrameGamepadMoveToEnd(game);
    }

    UiTarget OpenDialog(uint32_t styles = 0, const Handler& also = nullptr) {
        const UiTarget dialog = Open("dialog", {200, 200, 800, 600}, FRAME_STYLE_POPUP | styles, also);
        FrameSetGamepadFlags(dialog, FRAME_GAMEPAD_FLAG_DIALOG | FRAME_GAMEPAD_FLAG_ACTION, 0);
        FrameGamepadRegister(dialog);
        ui.PadStick(GAMEPAD_AXIS_RIGHT_STICK, {});
        return dialog;
    }
    UiTarget AddButton(FrameId dialog, const char* name, Coord2f at, const Handler& also = nullptr) {
        const UiTarget button = Add(dialog, name, RectF::At(at, {80, 40}), 0, also);
        FrameSetGamepadFlags(button, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        return button;
    }
    void Push(Coord2f tilt, float seconds) {
        ui.PadStick(GAMEPAD_AXIS_LEFT_STICK, tilt);
        ui.Wait(seconds - 0.02f);
        ui.PadStick(GAMEPAD_AXIS_LEFT_STICK, {});
        ui.Wait(0.1f);
    }

    UiTarget game = Open("game", {0, 0, 50, 50});
};

}  // namespace

TEST_F(Gamepad, ButtonsPressTheKeysOfTheCurrentModifier) {
    ui.Pad(GAMEPAD_LEFT);
    ui.PadDown(GAMEPAD_LEFT);
    ui.Wait(0.3f);
    EXPECT_EQ(Trace(), "game:+302 game:-302 game:+303");
    ui.PadUp(GAMEPAD_LEFT);

    ui.PadDown(GAMEPAD_LEFT_SHOULDER);
    ui.PadDown(GAMEPAD_TOP);
    ui.PadUp(GAMEPAD_LEFT_SHOULDER);
    ui.PadUp(GAMEPAD_TOP);
    ui.Pad(GAMEPAD_TOP);
    EXPECT_EQ(Trace(), "game:-303 game:+304 game:-304 game:+301 game:-301");

    FrameSetGamepadModifierLatch(true);
    for (const bool isOn : {true, false}) {
        ui.Pad(GAMEPAD_LEFT_SHOULDER);
        EXPECT_EQ(FrameIsGamepadModifierActive(1), isOn);
    }
    EXPECT_EQ(FrameFindGamepadBinding(SHIFTED).Count(), 2u);
}

TEST_F(Gamepad, APressInASlowStepIsATap) {
    constexpr uint32_t slowMs = 400;
    InputPost(INPUT_GAMEPAD_DOWN, {0, GAMEPAD_LEFT});
    ui.Step(slowMs);
    InputPost(INPUT_GAMEPAD_UP, {0, GAMEPAD_LEFT});
    ui.Step(slowMs);
    EXPECT_EQ(Trace(), "game:+302 game:-302");
}

TEST_F(Gamepad, UnpluggingLetsGoOfEverything) {
    const auto& users = ui.Spy(FRAME_MSG_GAMEPAD_USER);
    ui.PadStick(GAMEPAD_AXIS_LEFT_STICK, {1, 0});
    for (const uint32_t button : {GAMEPAD_TOP, GAMEPAD_LEFT, GAMEPAD_LEFT_SHOULDER}) ui.PadDown(button);
    ui.PadUnplug();
    ui.Wait(0.3f);
    EXPECT_EQ(Trace(), "game:axis5=1 game:+301 game:-301 game:axis5=0");
    EXPECT_FALSE(FrameIsGamepadModifierActive(1));
    ASSERT_EQ(users.size(), 2u);
    EXPECT_EQ(users[1].user, -1);
}

TEST_F(Gamepad, TheDialogUnderTheCursorGetsActionsAndHasItsOwnKeys) {
    const UiTarget dialog = OpenDialog(0, [](FrameId, FrameMsg& msg) {
        msg.On(FRAME_MSG_GAMEPAD_ACTION,
               [](const FrameMsgGamepadAction&, bool& isHandled) { isHandled = true; });
    });
    const auto& mappings = ui.Spy(FRAME_MSG_GAMEPAD_MAPPING);
    FrameSetGamepadMode(dialog, std::array{FrameGamepadOverride{GAMEPAD_TOP, ZOOM}});
    const auto press = [&] {
        ui.Pad(GAMEPAD_RIGHT);
        ui.Pad(GAMEPAD_TOP);
        return Trace();
    };
    EXPECT_EQ(press(), "dialog:action2 game:+306 game:-306");
    FrameSetGamepadCursorPos({900, 700});
    ui.Step();
    EXPECT_EQ(press(), "game:+305 game:-305 game:+301 game:-301");
    EXPECT_EQ(mappings.size(), 2u);
}

TEST_F(Gamepad, TheCursorClicksAndKeepsThePointerFromTheMouseForASecond) {
    const UiTarget dialog = OpenDialog();
    ui.Wait(0.25f);
    for (int i = 0; i < 3; ++i) ui.Pad(GAMEPAD_BOTTOM);
    dialog.Click();
    EXPECT_EQ(Trace(), "dialog:down0 dialog:click0 dialog:double0 dialog:click0 dialog:down0 dialog:click0");
    EXPECT_TRUE(ui.Shows("GamepadCursor") && !FrameIsCursorShown());
    ui.Wait(1);
    dialog.Click();
    EXPECT_EQ(Trace(), "dialog:down0 dialog:click0");
    EXPECT_TRUE(!ui.Shows("GamepadCursor") && FrameIsCursorShown());
}

TEST_F(Gamepad, TheStickGlidesSnapsAndFlicks) {
    const UiTarget dialog = OpenDialog();
    Push({0.04f, 0}, 0.2f);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), (Coord2f{500, 400}));
    Push({0, -1}, 0.36f);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), (Coord2f{500, 40}));
    Push({0, -1}, 0.36f);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), (Coord2f{500, 0}));

    const UiTarget first = AddButton(dialog, "first", {250, 170}),
                   second = AddButton(dialog, "second", {500, 170});
    Push({0, 1}, 0.38f);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), first.GetPoint());
    FrameSetGamepadCursorSpeed(1, 2);
    Push({1, 0}, 0.1f);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), second.GetPoint());
}

TEST_F(Gamepad, ThePadJumpsToTheNearestFrameAbreast) {
    const UiTarget dialog = OpenDialog(FRAME_STYLE_MODAL);
    const UiTarget start = AddButton(dialog, "start", {260, 180});
    AddButton(dialog, "nearer", {360, 215});
    const UiTarget abreast = AddButton(dialog, "abreast", {362, 175}),
                   below = AddButton(dialog, "below", {300, 20});
    AddButton(dialog, "aside", {150, 100});
    AddButton(dialog, "refuses", {260, 300}, [](FrameId, FrameMsg& msg) {
        msg.On(FRAME_MSG_GAMEPAD_QUERY, [](Coord2f, FrameGamepadLanding& landing) { landing.stop = true; });
    });
    const std::pair<uint32_t, UiTarget> jumps[] = {{GAMEPAD_PAD_RIGHT, abreast},
                                                   {GAMEPAD_PAD_DOWN, below},
                                                   {GAMEPAD_PAD_LEFT, start},
                                                   {GAMEPAD_PAD_UP, start}};
    for (const auto& [button, target] : jumps) {
        FrameSetGamepadCursorPos(start.GetPoint());
        ui.Step();
        ui.Pad(button);
        EXPECT_TRUE(FrameHasMouseFocus(target)) << button;
    }
    below.ReachByPad();
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), below.GetPoint());

    ui.PadDown(GAMEPAD_PAD_UP);
    ui.Wait(2);
    EXPECT_TRUE(FrameHasMouseFocus(abreast)) << "a held button is one jump";
}

TEST_F(Gamepad, ANewDialogSendsTheCursorOnOnceItIsLaidOut) {
    OpenDialog();
    const UiTarget question = ui.Open(
        ProbeProc({.onMessage =
                       [](FrameId frame, FrameMsg& msg) {
                           msg.On(FRAME_MSG_GAMEPAD_QUERY, [&](Coord2f, FrameGamepadLanding& landing) {
                               landing.redirect = FrameGetChild(frame, 0);
                           });
                       },
                   .onCreate =
                       [](FrameId frame) {
                           FrameFixture::Make(frame, {10, 10, 50, 30});
                           FrameSetGamepadFlags(frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
                           FrameGamepadRegister(frame);
                       }}),
        {0, 600, 200, 700});
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), (Coord2f{30, 620}));
    EXPECT_EQ(IFrameGetId(IFrameGamepadGetFocus()), FrameId(question));
}
