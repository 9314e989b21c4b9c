// Small pieces of input that several controls need: a press that becomes a click, whole notches of the wheel,
// and the letters of keys.
//
//     void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
//         if (m_press.Up(mouse) && mouse.isOver) Click();
//     }
#pragma once

#include "Engine/Frame/Input/FrameInputMsg.h"

constexpr bool CtlIsLeftHeld(const FrameMsgMouse& mouse) { return mouse.buttons & 1 << MOUSE_LEFT; }
constexpr bool CtlIsClickKey(uint32_t key) {
    return key == KEY_RETURN || key == KEY_PAD_ENTER || key == KEY_SPACE;
}

// Whether the left button holds a control down, which it does only while the pointer is over that. Each
// function tells whether the answer has changed.
class CtlPress {
public:
    bool Down(const FrameMsgMouse& mouse) { return mouse.button == MOUSE_LEFT && Set(true); }
    bool Move(const FrameMsgMouse& mouse) { return CtlIsLeftHeld(mouse) && Set(mouse.isOver); }
    bool Up(const FrameMsgMouse& mouse) { return mouse.button == MOUSE_LEFT && Set(false); }
    bool Set(bool isPressed) { return std::exchange(m_isPressed, isPressed) != isPressed; }

    bool IsPressed() const { return m_isPressed; }

private:
    bool m_isPressed = false;
};

// Makes whole notches of the small amounts that touch pads and fine wheels send.
class CtlWheelAccum {
public:
    // Positive is up. Turning the other way forgets what was left over.
    int32_t Add(float amount);

private:
    float m_remainder = 0;
};

// The capital letter or the digit that a key stands for on the player's keyboard; 0 for none.
char16_t CtlKeyToLetter(uint32_t key);
// The letter for shortcuts such as Ctrl+C: on a keyboard without Latin letters it goes by the key's position.
char16_t CtlKeyToShortcut(uint32_t key);
// The key for a letter of either case, or a digit.
std::optional<uint32_t> CtlLetterToKey(char16_t letter);
