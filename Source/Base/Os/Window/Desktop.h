// The connection to the desktop through SDL. It opens with the first window or question about monitors, and
// lasts as long as the program. SDL calls back for each event while it is pumped; the devices below turn
// those into input events at once, so nothing ever waits in SDL's own queue.
#pragma once

#include "Base/Os/Window/Gamepads.h"
#include "Base/Os/Window/Keyboard.h"
#include "Base/Os/Window/Mouse.h"
#include "Base/Os/Window/Touch.h"
#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Result.h"

class CSdlWindow;
struct SDL_Window;
union SDL_Event;

class CDesktop {
public:
    static CDesktop* Get();  // null while it isn't open
    static Result<CDesktop*> Open();

    void Pump();
    // Null when the window goes. It takes part in the events from then on.
    void SetWindow(CSdlWindow* window) { m_window = window; }
    CSdlWindow* GetWindow() const { return m_window; }
    SDL_Window* GetSdlWindow() const;  // null without a window
    // The window's size in the units that the mouse is reported in.
    Coord2f GetWindowUnits() const;

    CKeyboard& GetKeyboard() { return m_keyboard; }
    CMouse& GetMouse() { return m_mouse; }
    CGamepads& GetGamepads() { return m_gamepads; }

private:
    CDesktop();
    static int OnEvent(void* desktop, SDL_Event* event);
    void Dispatch(const SDL_Event& event);

    CSdlWindow* m_window = nullptr;
    CKeyboard m_keyboard{*this};
    CMouse m_mouse{*this};
    CTouch m_touch{*this};
    CGamepads m_gamepads;
};
