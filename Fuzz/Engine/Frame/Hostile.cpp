// Frames whose every handler does whatever the input says, among input of all four kinds. Nothing may crash,
// hang or leak, each class that was created is destroyed once, and each press gets its release.
#include <map>
#include <random>

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Input/FrameTouch.h"
#include "Engine/Frame/Layout/FrameAnchor.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Fuzz/Fuzz.h"
#include "Tests/Engine/Frame/FrameStage.h"

namespace {

constexpr TFrameMsg<> NEWS;
constexpr TFrameMsg<bool> CHECK;
constexpr TFrameNotify<> HAPPENED;
constexpr uint32_t KEYS_USED[] = {KEY_ESCAPE, KEY_A, KEY_F1, KEY_SPACE}, MODIFIER_KEY = 300;
constexpr uint32_t CONTACTS = 3, USERS = 2, CODES = 4;
constexpr size_t FRAMES_MAX = 24;
constexpr int DEPTH_MAX = 8;
constexpr FileId ART = 1;  // there is none, which must do no harm either

struct Play {
    std::span<const std::byte> choices;
    TArray<FrameId> frames;  // that lived at the last tick, or came since
    int depth = 0;
    int classCount = 0;
} s_play;

// 0 once the input is used up, which always chooses to do nothing.
uint32_t Choose(uint32_t count) {
    if (s_play.choices.empty()) return 0;
    const auto choice = static_cast<uint32_t>(s_play.choices[0]);
    s_play.choices = s_play.choices.subspan(1);
    return choice % count;
}
bool ChooseFlag() { return Choose(2); }
float ChooseFraction() { return static_cast<float>(Choose(11)) / 10; }
Coord2f ChooseSize() { return Coord2f{ChooseFraction(), ChooseFraction()} * 800; }
uint32_t ChooseKey() { return KEYS_USED[Choose(std::size(KEYS_USED))]; }

FrameId ChooseFrame(FrameId own) {
    if (ChooseFlag()) return s_play.frames[Choose(static_cast<uint32_t>(s_play.frames.Count()))];
    const FrameId parent = FrameGetParent(own);
    return parent && !Choose(4) ? parent : own;
}

uint32_t ChooseStyles() {
    constexpr uint32_t styles[] = {0,
                                   FRAME_STYLE_FILL_PARENT,
                                   FRAME_STYLE_POPUP,
                                   FRAME_STYLE_POPUP | FRAME_STYLE_MODAL,
                                   FRAME_STYLE_POPUP | FRAME_STYLE_EPHEMERAL,
                                   FRAME_STYLE_OVERLAY,
                                   FRAME_STYLE_RENDER_3D,
                                   FRAME_STYLE_MEASURED,
                                   FRAME_STYLE_HIDDEN};
    return styles[Choose(std::size(styles))];
}

extern const TFrameProc<> HostileProc;

void Create(FrameId parent) {
    if (s_play.frames.Count() >= FRAMES_MAX) return;
    const FrameId frame = FrameCreate(parent, ChooseStyles(), Choose(CODES), HostileProc());
    FrameSetPosSize(frame, ChooseSize() * 0.5f, ChooseSize());
}

using Deed = void (*)(FrameId frame);
constexpr Deed DEEDS[] = {
    Create,
    Create,
    Create,
    FrameDestroy,
    FrameDestroyChildren,
    [](FrameId frame) { FrameClose(frame); },
    [](FrameId frame) { FrameShow(frame, frame == FrameGetRoot() || ChooseFlag()); },
    [](FrameId frame) { FrameEnable(frame, frame == FrameGetRoot() || ChooseFlag()); },
    [](FrameId) { FrameShowUi(!FrameIsUiShown()); },
    FrameActivate,
    [](FrameId frame) { FrameSetLayer(frame, static_cast<int32_t>(Choose(3))); },
    [](FrameId frame) { FrameRegisterMsg(frame, ChooseFlag() ? &NEWS : FrameMsgId(&FRAME_MSG_UPDATE)); },
    [](FrameId frame) { FrameUnregisterMsg(frame, NEWS); },
    [](FrameId) { FrameBroadcastMsg(NEWS); },
    [](FrameId frame) { FrameNotify(frame, HAPPENED); },
    [](FrameId frame) {
        if (frame == FrameGetRoot()) return;
        const uint32_t place = FrameAddClass(frame, HostileProc());
        if (ChooseFlag()) FrameSetClass(frame, place, {});
    },
    [](FrameId frame) { FrameSetTimer(frame, Choose(CODES), ChooseFraction() / 10); },
    [](FrameId frame) { FrameKillTimer(frame, Choose(CODES)); },
    [](FrameId frame) { FrameSetPosSize(frame, ChooseSize(), ChooseSize()); },
    [](FrameId frame) { FrameSetScrollOffset(frame, ChooseSize()); },
    [](FrameId frame) { FrameAddLayoutAnchor(frame, Choose(CODES), 1u << Choose(12)); },
    FrameInvalidateSize,
    FrameInvalidateLayout,
    [](FrameId) { FrameSetUiScale(static_cast<int32_t>(Choose(3)) - 2); },
    [](FrameId) { FrameSetLanguage(TEXT_LANGUAGE_ENGLISH); },
    FrameClearContent,
    [](FrameId frame) { FrameSetOpacity(frame, ChooseFraction()); },
    [](FrameId frame) {
        FrameFadeOpacity(frame, ChooseFraction(), ChooseFraction(), ChooseFraction() / 10, Choose(8));
    },
    [](FrameId frame) { FrameSetManualOpacity(frame, ChooseFlag()); },
    [](FrameId frame) { FrameSetTitle(frame, TextEncodeId(TEXT_ID_LITERAL, u"Title")); },
    [](FrameId frame) { FrameDecodeText(frame, TextEncodeId(TEXT_ID_LITERAL, u"Text"), Choose(CODES)); },
    FrameSetFocus,
    FrameSetFocus,
    [](FrameId frame) { FrameRegisterHotKey(frame, ChooseKey(), Choose(8)); },
    [](FrameId frame) { FrameSetKeyCapture(frame); },
    [](FrameId frame) { FrameSetMouseFlags(frame, Choose(128), FRAME_MOUSE_FLAGS_ALL); },
    [](FrameId frame) {
        FrameBeginDrag(frame, Choose(2), Choose(2), 0, std::u16string(u"What is being dragged"));
    },
    [](FrameId) { FrameCancelDrag(); },
    [](FrameId) {
        FrameCreateDragFrame(0, HostileProc(), {32, 32}, {});
    },
    [](FrameId frame) { FrameSetTip(frame, 0, HostileProc()); },
    FrameClearTip,
    [](FrameId frame) { FrameSetCursor(frame, FRAME_CURSOR_HAND); },
    [](FrameId frame) { FrameSetTouchFlags(frame, Choose(4), ~0u); },
    [](FrameId frame) {
        FrameSetGamepadFlags(frame, Choose(256), 0);
        FrameGamepadMoveToEnd(frame);
    },
    FrameGamepadRegister,
    FrameGamepadUnregister,
    [](FrameId) { FrameToggleGamepadCursor(); },
};

void DoSomething(FrameId own) {
    if (s_play.depth == DEPTH_MAX) return;
    ++s_play.depth;
    DEEDS[Choose(std::size(DEEDS))](ChooseFrame(own));
    --s_play.depth;
}

// The lowest class keeps count of what its frame holds. Handlers above may turn a message's order around, by
// causing the next before they pass it on, so only the sums are checked.
class CWitness final : public CFrameClass {
    std::map<uint32_t, int> m_buttons, m_keys, m_contacts;
    int m_focus = 0, m_mouseFocus = 0, m_dragTarget = 0, m_moving = 0;

public:
    void OnFrameCreate() { s_play.frames.Add(m_frame); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_MOUSE_DOWN, [&](const FrameMsgMouse& mouse) { ++m_buttons[mouse.button]; });
        msg.On(FRAME_MSG_MOUSE_UP, [&](const FrameMsgMouse& mouse) { --m_buttons[mouse.button]; });
        msg.On(FRAME_MSG_KEY_DOWN, [&](const FrameMsgKey& key) { m_keys[key.key] += !key.repeat; });
        msg.On(FRAME_MSG_KEY_UP, [&](const FrameMsgKeyUp& key) { --m_keys[key.key]; });
        msg.On(FRAME_MSG_TOUCH_DOWN, [&](const FrameMsgTouch& touch) { ++m_contacts[touch.contact]; });
        for (const auto* end : {&FRAME_MSG_TOUCH_UP, &FRAME_MSG_TOUCH_CANCEL})
            msg.On(*end, [&](const FrameMsgTouch& touch) { --m_contacts[touch.contact]; });
        for (const auto* begin : {&FRAME_MSG_MOVE_BEGIN, &FRAME_MSG_RESIZE_BEGIN})
            msg.On(*begin, [&] { ++m_moving; });
        for (const auto* end : {&FRAME_MSG_MOVE_END, &FRAME_MSG_RESIZE_END})
            msg.On(*end, [&] { --m_moving; });
        msg.On(FRAME_MSG_FOCUS, [&](bool has) { m_focus += has ? 1 : -1; });
        msg.On(FRAME_MSG_MOUSE_FOCUS, [&](bool has) { m_mouseFocus += has ? 1 : -1; });
        msg.On(FRAME_MSG_DRAG_HOVER, [&](bool has) { m_dragTarget += has ? 1 : -1; });
        msg.On(CHECK, [&](bool isAllReleased) { Check(isAllReleased); });
    }

private:
    void Check(bool isAllReleased) const {
        ASSERT(m_focus == FrameHasFocus(m_frame) && m_mouseFocus == FrameHasMouseFocus(m_frame));
        ASSERT(!m_focus || FrameIsVisible(m_frame));
        if (!isAllReleased) return;
        ASSERT(!m_dragTarget && !m_moving);
        for (const auto* held : {&m_buttons, &m_keys, &m_contacts})
            for (const auto& [which, count] : *held) ASSERT(!count);
    }
};
constinit const TFrameProc<> WitnessProc = FrameProcOf<CWitness>("Witness");

class CHostile final : public CFrameClass {
    int m_lifeStage = 0;

    void MayDoSomething() {
        while (Choose(8) == 7) DoSomething(m_frame);
    }

public:
    static FrameRecipe Base() { return WitnessProc(); }
    ~CHostile() override { ASSERT(m_lifeStage != 1); }
    void OnFrameCreate() {
        ASSERT(m_lifeStage++ == 0);
        ++s_play.classCount;
        MayDoSomething();
    }
    void OnFrameDestroy() override {
        ASSERT(m_lifeStage++ == 1);
        --s_play.classCount;
        MayDoSomething();
    }
    void OnFrameHitTest(const FrameMsgHitTest&, uint32_t& element) override {
        if (element && Choose(4) == 3) element = Choose(FRAME_HIT_TOGGLE + 1);
    }
    void OnMessage(FrameMsg& msg) override {
        ASSERT(FrameIsValid(m_frame));
        if (msg.Is(CHECK)) return;
        MayDoSomething();
        msg.On(FRAME_MSG_UPDATE_CONTENT, [&](const FrameMsgUpdateContent& update) {
            const uint32_t layer = Choose(FRAME_CONTENT_LAYERS);
            if (update.HasLayer(layer)) FrameAddColor(m_frame, update.clientRect, 0xFFFFFFFF, layer);
        });
        msg.On(FRAME_MSG_MEASURE, [](Coord2f, Coord2f& desired) { desired = ChooseSize(); });
        msg.On(FRAME_MSG_CLOSE, [](bool& refuse) { refuse = ChooseFlag(); });
        msg.On(FRAME_MSG_TOUCH_DOWN, [](const FrameMsgTouch&, bool& takes) { takes = ChooseFlag(); });
        msg.On(FRAME_MSG_DRAG_OVER, [](const FrameMsgDrag& drag, int32_t& result) {
            result = ChooseFlag() && !drag.data.Get<std::u16string>()->empty();
        });
        msg.On(FRAME_MSG_GAMEPAD_QUERY, [&](Coord2f, FrameGamepadLanding& landing) {
            landing.accepts = ChooseFlag();
            if (ChooseFlag()) landing.redirect = ChooseFrame(m_frame);
        });
    }
};
constinit const TFrameProc<> HostileProc = FrameProcOf<CHostile>("Hostile");

InputMouse ChooseMouse() { return {Choose(BUTTONS), Choose(2), ChooseFraction(), ChooseFraction(), 0, 0}; }
InputTouch ChooseTouch() { return {Choose(CONTACTS), ChooseFraction(), ChooseFraction(), 1, 0}; }
InputGamepadButton ChooseButton() { return {Choose(USERS), Choose(GAMEPAD_BUTTON_COUNT)}; }

constexpr void (*INPUTS[])() = {
    [] { DoSomething(FrameGetRoot()); },
    [] { Create(ChooseFrame(FrameGetRoot())); },
    [] { InputPost(INPUT_MOUSE_MOVE, ChooseMouse()); },
    [] { InputPost(INPUT_MOUSE_DOWN, ChooseMouse()); },
    [] { InputPost(INPUT_MOUSE_UP, ChooseMouse()); },
    [] { InputPost(INPUT_MOUSE_DELTA, ChooseMouse()); },
    [] {
        InputPost(INPUT_MOUSE_WHEEL, {INPUT_WHEEL_NOTCH, 0, ChooseFraction(), ChooseFraction(), 0, 0});
    },
    [] { InputPost(INPUT_MOUSE_LEAVE); },
    [] {
        InputPost(INPUT_KEY_DOWN, {ChooseKey(), Choose(2), Choose(2)});
    },
    [] {
        InputPost(INPUT_KEY_UP, {ChooseKey(), 0, 0});
    },
    [] {
        InputPost(INPUT_CHAR, {u'a', 0, 0});
    },
    [] { InputPost(INPUT_TOUCH_DOWN, ChooseTouch()); },
    [] { InputPost(INPUT_TOUCH_MOVE, ChooseTouch()); },
    [] { InputPost(ChooseFlag() ? INPUT_TOUCH_UP : INPUT_TOUCH_CANCEL, ChooseTouch()); },
    [] { InputPost(INPUT_GAMEPAD_DOWN, ChooseButton()); },
    [] {
        InputPost(ChooseFlag() ? INPUT_GAMEPAD_DOWN : INPUT_GAMEPAD_UP, {0, GAMEPAD_BOTTOM});
    },
    [] { InputPost(INPUT_GAMEPAD_UP, ChooseButton()); },
    [] {
        InputPost(INPUT_GAMEPAD_AXIS, {Choose(USERS), Choose(3), ChooseFraction() * 2 - 1, ChooseFraction()});
    },
    [] { InputPost(INPUT_GAMEPAD_DISCONNECTED, {Choose(USERS)}); },
    [] {
        InputPost(INPUT_WINDOW_SIZE, {Choose(4) * 400, 700});
    },
};

void EnableGamepad() {
    FrameEnableGamepad();
    FrameSetGamepadCursorArt(ART, {32, 32}, {16, 16}, 8);
    std::array<FrameGamepadKeys, GAMEPAD_BUTTON_COUNT> buttons;
    for (size_t i = 0; i < buttons.size(); ++i)
        buttons[i] = i % 3 ? FrameGamepadKeys{KEYS_USED[i % 4]} : FrameGamepadKeys{0, KEY_A, KEY_SPACE};
    buttons[GAMEPAD_LEFT_SHOULDER] = {MODIFIER_KEY};
    for (uint32_t modifier = 0; modifier < 2; ++modifier)
        FrameSetGamepadMapping(modifier, buttons, std::array<uint32_t, GAMEPAD_AXIS_COUNT>{1, 2, 3});
    FrameSetGamepadModifierKeys(std::array<uint32_t, FRAME_GAMEPAD_MODIFIERS>{0, MODIFIER_KEY});
}

void ReleaseAll() {
    for (uint32_t button = 0; button < BUTTONS; ++button) InputPost(INPUT_MOUSE_UP, {button, 0, 0, 0, 0, 0});
    for (const uint32_t key : KEYS_USED) InputPost(INPUT_KEY_UP, {key, 0, 0});
    for (uint32_t contact = 0; contact < CONTACTS; ++contact)
        InputPost(INPUT_TOUCH_UP, {contact, 0, 0, 0, 0});
    for (uint32_t user = 0; user < USERS; ++user) InputPost(INPUT_GAMEPAD_DISCONNECTED, {user});
}

void Check(bool isAllReleased) {
    for (const FrameId frame : s_play.frames) FrameSendMsg(frame, CHECK, isAllReleased);
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    s_play = {};
    CFrameStage stage;
    s_play = {.choices = input, .frames = {FrameGetRoot()}};
    // Until then the dead ones' ids are used like all others.
    const EventHandler beforeTick = EventRegister(
        EVENT_TICK, [] { s_play.frames.RemoveIf([](FrameId frame) { return !FrameIsValid(frame); }); }, 1);
    EnableGamepad();
    while (!s_play.choices.empty()) {
        for (uint32_t count = Choose(4) + 1; count; --count) INPUTS[Choose(std::size(INPUTS))]();
        stage.Step(Choose(8) ? 20 : 1100);
        Check(false);
    }
    ReleaseAll();
    stage.Step();
    FrameCancelDrag();
    Check(true);

    // The handlers have their say at the end too.
    s_play.choices = input;
    FrameShutdown();
    ASSERT(!s_play.classCount);
}

std::vector<ByteArray> FuzzSeeds() {
    std::mt19937 random;
    std::vector<ByteArray> seeds(200);
    for (ByteArray& seed : seeds)
        for (int i = 0; i < 2000; ++i) seed.Add(static_cast<std::byte>(random()));
    return seeds;
}
