// Fingers on the screen. The system names them by long numbers, the game by the lowest that is free.
#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "Base/Os/Window/Input.h"

class CDesktop;
struct SDL_TouchFingerEvent;

class CTouch {
public:
    explicit CTouch(CDesktop& desktop) : m_desktop(desktop) {}

    void OnFinger(const SDL_TouchFingerEvent& event);

private:
    CDesktop& m_desktop;
    std::array<std::optional<int64_t>, INPUT_CONTACTS> m_fingers;
};
