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

TEST_F(Gamepad, APressInASlowStepIsNeitherHeldNorMeantForWhatCameWithIt) {
    constexpr uint32_t SLOW_MS = 400;
    const auto press = [&](uint32_t button) {
        InputPost(INPUT_GAMEPAD_DOWN, {0, button});
        ui.Step(SLOW_MS);
        InputPost(INPUT_GAMEPAD_UP, {0, button});
        ui.Step(SLOW_MS);
    };
    press(GAMEPAD_LEFT);
    EXPECT_EQ(Trace(), "game:+302 game:-302") << "a tap";

    OpenDialog();
    ui.Wait(1);
    Open("menu", {200, 200, 800, 600}, FRAME_STYLE_POPUP);
    press(GAMEPAD_BOTTOM);
    EXPECT_EQ(Trace(), "");
    press(GAMEPAD_BOTTOM);
    EXPECT_EQ(Trace(), "menu:down0 menu:click0");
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

TEST_F(Gamepad, ACancelButtonHasBBeforeABoxWithTheFocus) {
    const UiTarget dialog = OpenDialog(), box = AddButton(dialog, "box", {100, 200}),
                   cancel = AddButton(dialog, "cancel", {100, 100});
    const auto press = [&] {
        FrameSetFocus(box);
        Trace();
        ui.Pad(GAMEPAD_RIGHT);
        return Trace();
    };
    EXPECT_EQ(press(), "dialog:action2 box:+305 box:-305");
    FrameRegisterHotKey(cancel, KEY_ESCAPE, FRAME_KEY_PRIORITY | FRAME_KEY_IN_WINDOW);
    EXPECT_EQ(press(), StrPrintf("cancel:+%u cancel:-%u", KEY_ESCAPE, KEY_ESCAPE));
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

TEST_F(Gamepad, APressDoesNothingWhereANewDialogHasJustDrawnTheCursor) {
    const UiTarget button = AddButton(OpenDialog(), "button", {100, 100});
    FrameSetGamepadCursorPos(button.GetPoint());
    ui.Wait(0.3f);
    Trace();
    ui.Pad(GAMEPAD_BOTTOM);
    const UiTarget menu = Open("menu", {0, 600, 200, 700}, FRAME_STYLE_POPUP);
    FrameSetGamepadFlags(menu, FRAME_GAMEPAD_FLAG_DIALOG, 0);
    FrameGamepadRegister(menu);
    ui.Wait(0.1f);
    ui.Pad(GAMEPAD_BOTTOM);
    EXPECT_EQ(Trace(), "button:down0 button:click0");
    ui.Wait(0.5f);
    ui.Pad(GAMEPAD_BOTTOM);
    EXPECT_EQ(Trace(), "menu:down0 menu:click0");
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
    const UiTarget aside = AddButton(dialog, "aside", {150, 100});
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

    // The next row may have nothing abreast.
    FrameSetGamepadCursorPos(aside.GetPoint());
    ui.Step();
    ui.Pad(GAMEPAD_PAD_UP);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), start.GetPoint());
}

TEST_F(Gamepad, TheHiddenPartOfARowKeepsNothingFromTheButtonBelow) {
    const UiTarget dialog = OpenDialog(), button = Add(dialog, "button", {300, 80, 380, 108}),
                   list = Add(dialog, "list", {250, 110, 450, 300}),
                   row = Add(list, "row", {0, -80, 110, 60});
    FrameSetScrollOffset(list, {0, 0});
    ui.Step();
    for (const FrameId target : {FrameId(button), FrameId(row)})
        FrameSetGamepadFlags(target, FRAME_GAMEPAD_FLAG_TARGET, 0);
    FrameSetGamepadCursorPos(row.GetPoint());
    ui.Step();
    ui.Pad(GAMEPAD_PAD_DOWN);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), button.GetPoint());
    Trace();
    FrameSetGamepadCursorPos(button.GetPoint());
    ui.Wait(0.3f);
    ui.Pad(GAMEPAD_BOTTOM);
    EXPECT_EQ(Trace(), "button:down0 button:click0");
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

    // A text that comes late moves the answer, with the cursor on it until the player does something.
    for (const float y : {60.0f, 30.0f}) {
        FrameSetPos(FrameGetChild(question, 0), {10, y});
        ui.Wait(0.1f);
        EXPECT_EQ(IFrameGamepadCursorGetPoint(), (Coord2f{30, 670}));
        ui.PadStick(GAMEPAD_AXIS_RIGHT_STICK, {0, 1});
    }
}

TEST_F(Gamepad, AHeldDirectionGoesToTheEndAndTheNextPressGoesRound) {
    const UiTarget dialog = OpenDialog();
    FrameSetGamepadFlags(dialog, FRAME_GAMEPAD_FLAG_SCOPE | FRAME_GAMEPAD_FLAG_ROUND, 0);
    const UiTarget first = AddButton(dialog, "first", {100, 300});
    for (const float y : {240.0f, 180.0f, 120.0f}) AddButton(dialog, "between", {100, y});
    const UiTarget last = AddButton(dialog, "last", {100, 60});
    FrameSetGamepadCursorPos(first.GetPoint());
    ui.Step();
    ui.PadDown(GAMEPAD_PAD_DOWN);
    ui.Wait(0.3f);
    EXPECT_FALSE(FrameHasMouseFocus(last));
    ui.Wait(1);
    EXPECT_TRUE(FrameHasMouseFocus(last));
    ui.PadUp(GAMEPAD_PAD_DOWN);
    ui.Pad(GAMEPAD_PAD_DOWN);
    EXPECT_TRUE(FrameHasMouseFocus(first));
    ui.Pad(GAMEPAD_PAD_UP);
    EXPECT_TRUE(FrameHasMouseFocus(last));
}

TEST_F(Gamepad, TheCursorGoesBackToTheDialogThatIsLeft) {
    const UiTarget dialog = OpenDialog();
    Coord2f back = dialog.GetPoint();
    const auto openAndClose = [&](const RectF& rect, uint32_t styles) {
        const UiTarget other = ui.Open(ProbeProc({}), rect, styles);
        FrameSetGamepadFlags(other, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        FrameGamepadRegister(other);
        ui.Step();
        EXPECT_EQ(IFrameGamepadCursorGetPoint(), other.GetPoint());
        FrameDestroy(other);
        ui.Step();
        EXPECT_EQ(IFrameGamepadCursorGetPoint(), back);
    };
    openAndClose({900, 600, 1000, 700}, FRAME_STYLE_POPUP);
    // A question may have covered it, and leaves the cursor where the dialog has nothing.
    openAndClose({220, 220, 260, 260}, FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);

    const UiTarget button = AddButton(dialog, "button", {100, 60});
    FrameSetGamepadCursorPos(back = button.GetPoint());
    ui.Step();
    for (int i = 0; i < 2; ++i) openAndClose({220, 220, 260, 260}, FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);
    FrameDestroy(button);

    // The player may still leave it, and come back by a press.
    FrameSetGamepadCursorPos({900, 700});
    ui.Step();
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), (Coord2f{900, 700}));
    ui.Pad(GAMEPAD_PAD_LEFT);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), dialog.GetPoint());
}

TEST_F(Gamepad, WhatIsCarriedGoesToWhatMayTakeIt) {
    const UiTarget dialog = OpenDialog();
    const UiTarget row = AddButton(dialog, "row", {100, 300}, [](FrameId frame, FrameMsg& msg) {
        msg.On(FRAME_MSG_MOUSE_DOWN,
               [&](const FrameMsgMouse&) { FrameBeginDrag(frame, MOUSE_LEFT, 0, 1, {}); });
    });
    AddButton(dialog, "other", {100, 200});
    const UiTarget slot = AddButton(dialog, "slot", {100, 60});
    const UiTarget other = ui.Open(ProbeProc({}), {820, 200, 1000, 600}, FRAME_STYLE_POPUP),
                   beyond = AddButton(other, "beyond", {100, 60});
    AddButton(other, "answer", {20, 60});
    FrameGamepadRegister(other);
    for (const FrameId target : {FrameId(dialog), FrameId(slot), FrameId(beyond)})
        FrameSetMouseFlags(target, FRAME_MOUSE_FLAG_DROP, 0);
    FrameSetGamepadCursorPos(row.GetPoint());
    ui.Wait(0.3f);
    ui.PadDown(GAMEPAD_BOTTOM);
    ui.Pad(GAMEPAD_PAD_DOWN);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), slot.GetPoint());
    // Also in another window.
    ui.Pad(GAMEPAD_PAD_RIGHT);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), beyond.GetPoint());
    ui.PadUp(GAMEPAD_BOTTOM);

    // The first jump begins to pull what lies at the window's edge.
    FrameSetGamepadCursorPos(slot.GetPoint());
    ui.Wait(0.3f);
    ui.Pad(GAMEPAD_PAD_RIGHT);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), slot.GetPoint());
    ui.PadDown(GAMEPAD_BOTTOM);
    ui.Pad(GAMEPAD_PAD_RIGHT);
    EXPECT_EQ(IFrameGamepadCursorGetPoint(), beyond.GetPoint());
    ui.PadUp(GAMEPAD_BOTTOM);
}
