// A player's hands: mouse, keyboard, input method, gamepad and fingers. Each action posts what the real
// device would and lets the event loop take a step. Points are UI units on the screen. UiTest is one.
#pragma once

#include <functional>
#include <map>
#include <set>

#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/InputQueue.h"

class CUiPlayer {
public:
    static constexpr uint32_t STEP_MS = 20;

    virtual ~CUiPlayer() = default;
    virtual void Step(uint32_t ms = STEP_MS) = 0;

    void MouseMove(Coord2f point);
    void MouseDown(uint32_t button = MOUSE_LEFT, bool isDoubleClick = false);
    void MouseUp(uint32_t button = MOUSE_LEFT);
    void MouseWheel(float notches);
    void MouseLeave();
    void ClickAt(Coord2f point, uint32_t button = MOUSE_LEFT);

    // Alt, Ctrl and Shift are keys like the others, and modify everything while they are down. A key that is
    // down already repeats.
    void KeyDown(uint32_t key);
    void KeyUp(uint32_t key);
    // Down and up, inside those of the modifiers (EKeyModifier).
    void Key(uint32_t key, uint32_t modifiers = 0);
    // Types each character with a key of its own.
    void Type(std::u16string_view text);
    // What the input method shows so far, and what it makes of that in the end.
    void Compose(std::u16string_view text);
    void Commit(std::u16string_view text);

    void PadDown(uint32_t button);
    void PadUp(uint32_t button);
    void Pad(uint32_t button);
    // The stick stays there.
    void PadStick(uint32_t axis, Coord2f tilt);
    void PadUnplug();

    void TouchDown(Coord2f point, uint32_t contact = 0);
    void TouchMove(Coord2f point, uint32_t contact = 0);
    void TouchUp(uint32_t contact = 0);
    void TouchCancel(uint32_t contact = 0);

    // Does one thing, with any device. `choose` gives a number below its argument.
    void PlayAtRandom(const std::function<uint32_t(uint32_t)>& choose);
    // Lets go of everything.
    void ReleaseAll();

private:
    template <class Record>
    void Play(TInput<Record> input, const std::type_identity_t<Record>& record = {}) {
        InputPost(input, record);
        Step();
    }
    uint32_t GetModifiers() const;
    InputMouse MakeMouse(uint32_t button, uint32_t flags = 0) const;
    InputTouch MakeTouch(uint32_t contact) const;

    Coord2f m_mouse = {0.5f, 0.5f};  // in fractions of the screen, as the fingers
    uint32_t m_mouseButtons = 0;
    std::set<uint32_t> m_keys, m_padButtons;
    std::map<uint32_t, Coord2f> m_fingers;
};
