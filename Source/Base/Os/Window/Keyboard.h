// Keys, and the text that they and input methods type.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "Base/Os/Window/Key.h"
#include "Base/Rtl/Coord.h"

class CDesktop;
struct SDL_KeyboardEvent;
struct SDL_SysWMmsg;

class CKeyboard {
public:
    explicit CKeyboard(CDesktop& desktop);

    void OnSystem(const SDL_SysWMmsg& message);
    void OnKey(const SDL_KeyboardEvent& event);
    void OnText(const char* text);
    void OnEditing(const char* text, int start, int length);

    uint32_t GetModifiers() const;
    bool IsToggled(uint32_t key) const;
    uint32_t KeyToChar(uint32_t key) const;
    bool SendKey(uint32_t key);

    void SetImeEnabled(bool enabled);
    void ClearComposition();
    void SetTextRect(const RectI& rect);
    bool ShowOnScreen(const RectI& textRect);  // false when the system has no such keyboard
    void HideOnScreen();

private:
    void Press(uint32_t key, bool repeat);
    void Release(uint32_t key);
    uint32_t ChooseKey(uint32_t scancode) const;

    CDesktop& m_desktop;
    static constexpr size_t SCANCODES = 512;
    std::array<uint8_t, SCANCODES> m_pressedAs;  // the game key that each key went down as, or KEY_NONE
    std::array<uint8_t, KEYS> m_heldBy{};        // how many keys hold a game key
    uint32_t m_lastScancode = 0;
    bool m_lastRepeats = false;
    bool m_imeEnabled = false;
    std::u16string m_composition;
    // What was composed when the composition ended from outside. Some input methods commit it all the same.
    std::u16string m_dropped;
};
