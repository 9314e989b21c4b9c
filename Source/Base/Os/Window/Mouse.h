// The pointer, its buttons and the wheel.
#pragma once

#include <cstdint>

#include "Base/Os/Window/Input.h"

class CDesktop;
struct SDL_MouseMotionEvent;
struct SDL_MouseButtonEvent;
struct SDL_MouseWheelEvent;
struct SDL_SysWMmsg;

class CMouse {
public:
    explicit CMouse(CDesktop& desktop) : m_desktop(desktop) {}

    void OnMotion(const SDL_MouseMotionEvent& event);
    void OnSystem(const SDL_SysWMmsg& message);
    void OnButton(const SDL_MouseButtonEvent& event);
    void OnWheel(const SDL_MouseWheelEvent& event);
    void OnEnter();
    void OnLeave();
    void OnFocusLost() { CaptureEnd(); }
    // Posts the motion gathered so far.
    void Flush();
    // After each pump.
    void Update();

    bool CaptureBegin(uint32_t button);

private:
    struct Click {
        uint32_t button = BUTTONS;
        Coord2i position = {};
        uint32_t ms = 0;
    };
    static bool IsPair(const Click& first, const Click& second);
    InputMouse MakeRecord(uint32_t button) const;
    void Press(uint32_t button, uint32_t flags);
    void Release(uint32_t button);
    void CaptureEnd();
    void TellLeave();

    CDesktop& m_desktop;
    uint32_t m_buttons = 0;   // held, one bit each
    uint32_t m_captured = 0;  // of these, the ones that hold the pointer in its place
    Coord2i m_position = {};  // in the window's own units, as are all below
    Coord2i m_motion = {};
    Coord2i m_pointer = {};     // on the desktop, where a captured one was
    uint32_t m_device = 0;      // that has moved it since
    bool m_isAbsolute = false;  // that device tells places, as a virtual machine's does
    uint32_t m_pressMs = 0;     // when the next press was made, where the window system tells
    Click m_click;              // the last one
    bool m_isDouble = false;
    bool m_moved = false;
    bool m_inside = false;
    bool m_entered = false;
    bool m_toldInside = false;  // leaving is told once all buttons are up, since a drag goes on outside
};
