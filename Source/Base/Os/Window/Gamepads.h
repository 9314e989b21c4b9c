// Gamepads. Each gets the lowest user number that is free, and keeps it until it is unplugged.
#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "Base/Os/Window/Input.h"
#include "Base/Rtl/Array.h"

struct _SDL_GameController;
struct SDL_ControllerAxisEvent;
struct SDL_ControllerButtonEvent;

class CGamepads {
public:
    void Connect(int device);
    void Disconnect(int32_t instance);
    void OnButton(const SDL_ControllerButtonEvent& event);
    void OnAxis(const SDL_ControllerAxisEvent& event);
    // Posts the axes that moved, each with both its coordinates.
    void Flush();

    uint32_t GetFamily(uint32_t user) const;

private:
    struct Close {
        void operator()(_SDL_GameController* controller) const;
    };
    struct Gamepad {
        std::unique_ptr<_SDL_GameController, Close> controller;  // null where one was unplugged
        int32_t instance = -1;
        bool moved = false;
        std::array<Coord2f, GAMEPAD_AXIS_COUNT> axes{};
        uint32_t triggers = 0;  // held as buttons, one bit for each axis
    };

    Gamepad* Find(int32_t instance);
    uint32_t GetUser(const Gamepad& gamepad) const {
        return static_cast<uint32_t>(&gamepad - m_gamepads.data());
    }
    void SetAxis(Gamepad& gamepad, uint32_t axis, Coord2f value);
    void SetTrigger(Gamepad& gamepad, uint32_t axis, uint32_t button, int16_t position);

    TArray<Gamepad> m_gamepads;
};
