// The gamepad's buttons and sticks, on their way to the cursor, to frames and to keys.
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/IFrameGamepad.h"

namespace {

constexpr uint32_t HOLD_MS = 250;
// A device that has been idle for so long gives way to another.
constexpr uint32_t IDLE_MS = 2000;

struct Button {
    enum EState : uint8_t { UP, CLICK, CONSUMED, TIMED, KEY };
    EState state = UP;
    uint32_t user = 0;
    FrameGamepadKeys keys = {};           // `press` is the one that is down
    std::optional<uint32_t> heldMs = {};  // nothing in the step that brought the press
};

// A tilted stick. One that moves the cursor has no action.
struct Axis {
    uint32_t user = 0;
    uint32_t action = 0;
};

struct Gamepad {
    bool isEnabled = false;
    std::optional<uint32_t> activeUser;
    std::array<Button, GAMEPAD_BUTTON_COUNT> buttons;
    std::array<std::optional<Axis>, GAMEPAD_AXIS_COUNT> axes;
    CIdleClock clock;
} s_gamepad;

void SetActiveUser(std::optional<uint32_t> user) {
    const std::optional<uint32_t> before = std::exchange(s_gamepad.activeUser, user);
    if (before == user) return;
    if (!before) IFrameTipSetOwner(nullptr);
    if (!before || !user) IFrameGamepadCursorSetWish(user.has_value());
    IFrameBroadcast(FRAME_MSG_GAMEPAD_USER, {FrameGetGamepadUser(), FrameIsGamepadActive()});
}

void NoteActivity(uint32_t user) {
    s_gamepad.clock.Touch();
    SetActiveUser(user);
    if (IFrameMouseIdleMs() <= IDLE_MS) return;
    IFrameMouseHideCursorForMode();
    IFrameGamepadCursorSetWish(true);
}

// Whether one has consumed it.
template <class Data>
bool Offer(const CFrameWalk& frames, const TFrameMsg<Data, bool>& message, const Data& data) {
    for (Frame& frame : frames)
        if (IFrameSend(frame, message, data)) return true;
    return false;
}

template <class Data>
void OfferRaw(uint32_t flag, const TFrameMsg<Data, bool>& message, const std::type_identity_t<Data>& data) {
    CFrameWalk frames;
    IFrameGamepadCollect(flag, frames);
    Offer(frames, message, data);
}

void CollectActionTakers(const Frame& frame, CFrameWalk& frames) {
    if (frame.input.gamepadFlags & FRAME_GAMEPAD_FLAG_ACTION) frames.Add(frame);
    for (const Frame& child : frame.children) CollectActionTakers(child, frames);
}

struct Action {
    EFrameGamepadAction action = FRAME_GAMEPAD_ACTION_NONE;
    Coord2f direction = {};
};
Action GetAction(uint32_t button) {
    switch (button) {
        case GAMEPAD_BOTTOM: return {FRAME_GAMEPAD_ACTION_ACCEPT};
        case GAMEPAD_RIGHT: return {FRAME_GAMEPAD_ACTION_CANCEL};
        case GAMEPAD_PAD_LEFT: return {FRAME_GAMEPAD_ACTION_LEFT, {-1, 0}};
        case GAMEPAD_PAD_RIGHT: return {FRAME_GAMEPAD_ACTION_RIGHT, {1, 0}};
        case GAMEPAD_PAD_UP: return {FRAME_GAMEPAD_ACTION_UP, {0, 1}};
        case GAMEPAD_PAD_DOWN: return {FRAME_GAMEPAD_ACTION_DOWN, {0, -1}};
        default: return {};
    }
}

bool OfferAction(const InputGamepadButton& event) {
    const auto [action, direction] = GetAction(event.button);
    if (action == FRAME_GAMEPAD_ACTION_NONE || IFrameGamepadGetModifier()) return false;
    if (action == FRAME_GAMEPAD_ACTION_CANCEL && IFrameMouseCancel()) return true;

    CFrameWalk frames;
    const Frame* keyFocus = IFrameFind(FrameGetFocus());
    if (keyFocus && keyFocus->input.gamepadFlags & FRAME_GAMEPAD_FLAG_ACTION) frames.Add(*keyFocus);
    if (const Frame* focus = IFrameGamepadGetFocus()) CollectActionTakers(*focus, frames);
    if (Offer(frames, FRAME_MSG_GAMEPAD_ACTION, {event.user, action})) return true;

    if (direction == Coord2f{} || !IFrameGamepadCursorIsOn() || IFrameGamepadGetDialogs().empty())
        return false;
    IFrameGamepadFlick(direction);
    return true;
}

void PressKey(Button& button, uint32_t key) {
    button.state = Button::KEY;
    button.keys.press = key;
    if (key) IFrameKeyDown(key);
}

// What is cancelled ends without a click or a tap.
void ReleaseButton(const InputGamepadButton& event, bool isCancelled) {
    const Button button = std::exchange(s_gamepad.buttons[event.button], {});
    if (button.state == Button::CLICK) return IFrameGamepadCursorRelease(isCancelled);
    if (button.state == Button::CONSUMED) return;
    OfferRaw(FRAME_GAMEPAD_FLAG_BUTTON, FRAME_MSG_GAMEPAD_BUTTON_UP, event);
    if (button.state == Button::TIMED && button.keys.tap && !isCancelled) {
        IFrameKeyDown(button.keys.tap);
        IFrameKeyUp(button.keys.tap);
    } else if (button.state == Button::KEY && button.keys.press) {
        IFrameKeyUp(button.keys.press);
    }
}

void Tilt(const InputGamepadAxis& event) {
    const Coord2f value = {event.x, event.y};
    const bool isCursors = IFrameGamepadCursorIsOn() && event.axis <= GAMEPAD_AXIS_RIGHT_STICK;
    const uint32_t action = isCursors ? 0 : IFrameGamepadGetAxisAction(event.axis);
    std::optional<Axis>& axis = s_gamepad.axes[event.axis];
    const std::optional<Axis> before = axis;
    axis = value == Coord2f{} ? std::optional<Axis>() : Axis{event.user, action};

    // When a tilted stick gets another meaning, the last one comes to rest.
    if (before && before->action && before->action != action)
        OfferRaw(FRAME_GAMEPAD_FLAG_AXIS, FRAME_MSG_GAMEPAD_AXIS, {before->user, before->action, {}});
    if (isCursors) IFrameGamepadCursorSetStick(event.axis, value);
    if (action) OfferRaw(FRAME_GAMEPAD_FLAG_AXIS, FRAME_MSG_GAMEPAD_AXIS, {event.user, action, value});
}

}  // namespace

void FrameEnableGamepad() { s_gamepad.isEnabled = true; }
bool FrameIsGamepadActive() { return s_gamepad.activeUser.has_value(); }
int32_t FrameGetGamepadUser() {
    return s_gamepad.activeUser ? static_cast<int32_t>(*s_gamepad.activeUser) : -1;
}
bool IFrameGamepadIsEnabled() { return s_gamepad.isEnabled; }
uint32_t IFrameGamepadIdleMs() { return s_gamepad.clock.GetIdleMs(); }

void IFrameGamepadOnConnected(const InputGamepad& event) {
    if (s_gamepad.isEnabled) IFrameBroadcast(FRAME_MSG_GAMEPAD_CONNECTED, event);
}

void IFrameGamepadOnDisconnected(const InputGamepad& event) {
    if (!s_gamepad.isEnabled) return;
    for (uint32_t button = 0; button < GAMEPAD_BUTTON_COUNT; ++button)
        if (s_gamepad.buttons[button].state != Button::UP && s_gamepad.buttons[button].user == event.user)
            ReleaseButton({event.user, button}, true);
    for (uint32_t axis = 0; axis < GAMEPAD_AXIS_COUNT; ++axis)
        if (s_gamepad.axes[axis] && s_gamepad.axes[axis]->user == event.user) Tilt({event.user, axis, 0, 0});
    IFrameBroadcast(FRAME_MSG_GAMEPAD_DISCONNECTED, event);
    if (s_gamepad.activeUser == event.user) SetActiveUser({});
}

void IFrameGamepadOnDown(const InputGamepadButton& event) {
    if (!s_gamepad.isEnabled || event.button >= GAMEPAD_BUTTON_COUNT) return;
    NoteActivity(event.user);
    Button& button = s_gamepad.buttons[event.button];
    // On another gamepad it is down already.
    if (button.state != Button::UP) return;
    button = {Button::CONSUMED, event.user};
    if (event.button == GAMEPAD_BOTTOM && IFrameGamepadCursorIsOn()) {
        button.state = Button::CLICK;
        return IFrameGamepadCursorPress();
    }
    if (OfferAction(event)) return;

    OfferRaw(FRAME_GAMEPAD_FLAG_BUTTON, FRAME_MSG_GAMEPAD_BUTTON_DOWN, event);
    button.keys = IFrameGamepadGetKeys(event.button);
    if (button.keys.tap || button.keys.hold)
        button.state = Button::TIMED;
    else
        PressKey(button, button.keys.press);
}

void IFrameGamepadOnUp(const InputGamepadButton& event) {
    if (!s_gamepad.isEnabled || event.button >= GAMEPAD_BUTTON_COUNT) return;
    NoteActivity(event.user);
    ReleaseButton(event, false);
}

void IFrameGamepadOnAxis(const InputGamepadAxis& event) {
    if (!s_gamepad.isEnabled || event.axis >= GAMEPAD_AXIS_COUNT) return;
    NoteActivity(event.user);
    Tilt(event);
}

void IFrameGamepadOnKey() {
    if (IFrameGamepadIdleMs() >= IDLE_MS) SetActiveUser({});
}

void IFrameGamepadUpdate(uint32_t elapsedMs) {
    for (Button& button : s_gamepad.buttons) {
        // A slow step is over before the press, which then isn't held yet.
        button.heldMs = button.heldMs ? *button.heldMs + elapsedMs : 0;
        if (button.state == Button::TIMED && button.heldMs >= HOLD_MS) PressKey(button, button.keys.hold);
    }
    IFrameGamepadCursorUpdate(elapsedMs);
}

void IFrameGamepadReset() {
    s_gamepad = {};
    IFrameGamepadMappingReset();
    IFrameGamepadDialogsReset();
    IFrameGamepadCursorReset();
}
