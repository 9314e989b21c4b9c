#include "Base/Os/Window/Gamepads.h"

#include <SDL2/SDL_events.h>

#include <algorithm>

#include "Base/Os/Window/InputQueue.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"

namespace {

// A stick at rest is never quite in the middle, and a finger rests on a trigger.
constexpr float STICK_DEAD_ZONE = 0.24f;
constexpr float TRIGGER_DEAD_ZONE = 0.12f;
// Pulled so far, a trigger acts as a button too, until it is let go.
constexpr float TRIGGER_PRESSED = 0.25f;

uint32_t GetButton(uint8_t sdlButton) {
    switch (sdlButton) {
        case SDL_CONTROLLER_BUTTON_A: return GAMEPAD_BOTTOM;
        case SDL_CONTROLLER_BUTTON_B: return GAMEPAD_RIGHT;
        case SDL_CONTROLLER_BUTTON_X: return GAMEPAD_LEFT;
        case SDL_CONTROLLER_BUTTON_Y: return GAMEPAD_TOP;
        case SDL_CONTROLLER_BUTTON_LEFTSHOULDER: return GAMEPAD_LEFT_SHOULDER;
        case SDL_CONTROLLER_BUTTON_RIGHTSHOULDER: return GAMEPAD_RIGHT_SHOULDER;
        case SDL_CONTROLLER_BUTTON_LEFTSTICK: return GAMEPAD_LEFT_STICK;
        case SDL_CONTROLLER_BUTTON_RIGHTSTICK: return GAMEPAD_RIGHT_STICK;
        case SDL_CONTROLLER_BUTTON_BACK: return GAMEPAD_BACK;
        case SDL_CONTROLLER_BUTTON_START: return GAMEPAD_START;
        case SDL_CONTROLLER_BUTTON_DPAD_DOWN: return GAMEPAD_PAD_DOWN;
        case SDL_CONTROLLER_BUTTON_DPAD_LEFT: return GAMEPAD_PAD_LEFT;
        case SDL_CONTROLLER_BUTTON_DPAD_UP: return GAMEPAD_PAD_UP;
        case SDL_CONTROLLER_BUTTON_DPAD_RIGHT: return GAMEPAD_PAD_RIGHT;
        case SDL_CONTROLLER_BUTTON_PADDLE1: return GAMEPAD_PADDLE_1;
        case SDL_CONTROLLER_BUTTON_PADDLE2: return GAMEPAD_PADDLE_1 + 1;
        case SDL_CONTROLLER_BUTTON_PADDLE3: return GAMEPAD_PADDLE_1 + 2;
        case SDL_CONTROLLER_BUTTON_PADDLE4: return GAMEPAD_PADDLE_1 + 3;
        default: return GAMEPAD_BUTTON_NONE;
    }
}

float ReadAxis(SDL_GameController* controller, SDL_GameControllerAxis axis) {
    return std::max(-1.0f,
                    static_cast<float>(SDL_GameControllerGetAxis(controller, axis)) / SDL_JOYSTICK_AXIS_MAX);
}

// Grows from 0 at the dead zone's edge to 1, in the same direction.
Coord2f TrimStick(Coord2f stick) {
    const float length = MathLength(stick);
    if (length <= STICK_DEAD_ZONE) return {0, 0};
    const float trimmed = std::min((length - STICK_DEAD_ZONE) / (1 - STICK_DEAD_ZONE), 1.0f);
    return stick * (trimmed / length);
}

}  // namespace

void CGamepads::Close::operator()(SDL_GameController* controller) const {
    SDL_GameControllerClose(controller);
}

CGamepads::Gamepad* CGamepads::Find(int32_t instance) {
    const auto gamepad = std::ranges::find(m_gamepads, instance, &Gamepad::instance);
    return gamepad == m_gamepads.end() ? nullptr : &*gamepad;
}

void CGamepads::Connect(int device) {
    if (!SDL_IsGameController(device) || Find(SDL_JoystickGetDeviceInstanceID(device))) return;
    Gamepad added;
    added.controller.reset(SDL_GameControllerOpen(device));
    if (!added.controller) return LogPrintf(LOG_PLAYER, "A gamepad can't be used: %s", SDL_GetError());
    added.instance = SDL_JoystickGetDeviceInstanceID(device);

    Gamepad* place = Find(-1);
    if (!place) place = &m_gamepads.Emplace();
    *place = std::move(added);
    InputPost(INPUT_GAMEPAD_CONNECTED, {GetUser(*place)});
}

void CGamepads::Disconnect(int32_t instance) {
    Gamepad* gamepad = Find(instance);
    if (!gamepad) return;
    *gamepad = {};
    InputPost(INPUT_GAMEPAD_DISCONNECTED, {GetUser(*gamepad)});
}

void CGamepads::OnButton(const SDL_ControllerButtonEvent& event) {
    const uint32_t button = GetButton(event.button);
    const Gamepad* gamepad = Find(event.which);
    if (!gamepad || button == GAMEPAD_BUTTON_NONE) return;
    InputPost(event.state == SDL_PRESSED ? INPUT_GAMEPAD_DOWN : INPUT_GAMEPAD_UP,
              {GetUser(*gamepad), button});
}

void CGamepads::OnAxis(const SDL_ControllerAxisEvent& event) {
    Gamepad* gamepad = Find(event.which);
    if (!gamepad) return;
    // Triggers act at once, as buttons do, so that a short pull isn't lost.
    if (event.axis == SDL_CONTROLLER_AXIS_TRIGGERLEFT)
        SetTrigger(*gamepad, GAMEPAD_AXIS_LEFT_TRIGGER, GAMEPAD_LEFT_TRIGGER, event.value);
    else if (event.axis == SDL_CONTROLLER_AXIS_TRIGGERRIGHT)
        SetTrigger(*gamepad, GAMEPAD_AXIS_RIGHT_TRIGGER, GAMEPAD_RIGHT_TRIGGER, event.value);
    else
        gamepad->moved = true;
}

void CGamepads::Flush() {
    for (Gamepad& gamepad : m_gamepads) {
        if (!std::exchange(gamepad.moved, false)) continue;
        const auto read = [&](SDL_GameControllerAxis axis) {
            return ReadAxis(gamepad.controller.get(), axis);
        };
        SetAxis(gamepad, GAMEPAD_AXIS_LEFT_STICK,
                TrimStick({read(SDL_CONTROLLER_AXIS_LEFTX), -read(SDL_CONTROLLER_AXIS_LEFTY)}));
        SetAxis(gamepad, GAMEPAD_AXIS_RIGHT_STICK,
                TrimStick({read(SDL_CONTROLLER_AXIS_RIGHTX), -read(SDL_CONTROLLER_AXIS_RIGHTY)}));
    }
}

void CGamepads::SetAxis(Gamepad& gamepad, uint32_t axis, Coord2f value) {
    if (std::exchange(gamepad.axes[axis], value) == value) return;
    InputPost(INPUT_GAMEPAD_AXIS, {GetUser(gamepad), axis, value.x, value.y});
}

void CGamepads::SetTrigger(Gamepad& gamepad, uint32_t axis, uint32_t button, int16_t position) {
    const float pulled = static_cast<float>(position) / SDL_JOYSTICK_AXIS_MAX;
    const float value = std::max(0.0f, (pulled - TRIGGER_DEAD_ZONE) / (1 - TRIGGER_DEAD_ZONE));
    SetAxis(gamepad, axis, {value, 0});
    const uint32_t bit = 1u << axis;
    const bool wasPressed = gamepad.triggers & bit;
    const bool isPressed = value > (wasPressed ? 0 : TRIGGER_PRESSED);
    if (isPressed == wasPressed) return;
    gamepad.triggers ^= bit;
    InputPost(isPressed ? INPUT_GAMEPAD_DOWN : INPUT_GAMEPAD_UP, {GetUser(gamepad), button});
}

uint32_t CGamepads::GetFamily(uint32_t user) const {
    return user < m_gamepads.Count() && m_gamepads[user].controller ? 2 : 0;
}
