// The game's codes for keys and buttons. Preferences and bindings hold them, so they never change.
#pragma once

#include <cstdint>

// A key is a place on the keyboard, named by what the US layout has there: KEY_Q is the key right of Tab,
// which a French player calls A. InputKeyToChar tells what it is to the player. Digits and letters are their
// upper-case ASCII codes.
enum EKey : uint32_t {
    KEY_ALT,
    KEY_CTRL,
    KEY_SHIFT,
    KEY_APOSTROPHE,
    KEY_BACKSLASH,
    KEY_CAPS_LOCK,
    KEY_COMMA,
    KEY_MINUS,
    KEY_EQUALS,
    KEY_ESCAPE,
    KEY_LEFT_BRACKET,
    KEY_NUM_LOCK,
    KEY_PERIOD,
    KEY_RIGHT_BRACKET,
    KEY_SEMICOLON,
    KEY_SLASH,
    KEY_PRINT_SCREEN,
    KEY_GRAVE,
    KEY_BACKSPACE,
    KEY_DELETE,
    KEY_RETURN,
    KEY_SPACE,
    KEY_TAB,
    KEY_END,
    KEY_HOME,
    KEY_INSERT,
    KEY_PAGE_DOWN,
    KEY_PAGE_UP,
    KEY_DOWN,
    KEY_LEFT,
    KEY_RIGHT,
    KEY_UP,
    KEY_F1,
    KEY_F12 = KEY_F1 + 11,
    KEY_F13,
    KEY_F16 = KEY_F13 + 3,
    KEY_0 = '0',
    KEY_9 = '9',
    KEY_SCROLL_LOCK,
    KEY_PAUSE,
    KEY_A = 'A',
    KEY_Z = 'Z',
    KEY_PAD_ADD,
    KEY_PAD_DECIMAL,
    KEY_PAD_DIVIDE,
    KEY_PAD_MULTIPLY,
    KEY_PAD_0,
    KEY_PAD_9 = KEY_PAD_0 + 9,
    KEY_PAD_ENTER,
    KEY_PAD_SUBTRACT,
    KEY_MOUSE_0,  // KEY_MOUSE_0 + button; only the two extra buttons act as keys
    KEY_MOUSE_4 = KEY_MOUSE_0 + 4,
    KEY_EXTRA,  // between left Shift and Z, where the keyboard has a key there
    KEY_RIGHT_CTRL,
    KEY_SYSTEM,  // the desktop's own key, left or right
    KEY_MENU,
    KEY_NONE,
    KEYS,
};

// Held while the event happened. AltGr is no Alt: it types characters.
enum EKeyModifier : uint32_t { KEY_MODIFIER_ALT = 1, KEY_MODIFIER_CTRL = 2, KEY_MODIFIER_SHIFT = 4 };

enum EMouseButton : uint32_t { MOUSE_LEFT, MOUSE_MIDDLE, MOUSE_RIGHT, MOUSE_EXTRA_1, MOUSE_EXTRA_2, BUTTONS };

// Named by their places: the bottom button of the right-hand four is A on some gamepads and a cross on
// others.
enum EGamepadButton : uint32_t {
    GAMEPAD_BUTTON_NONE,
    GAMEPAD_BOTTOM,
    GAMEPAD_RIGHT,
    GAMEPAD_LEFT,
    GAMEPAD_TOP,
    GAMEPAD_LEFT_SHOULDER,
    GAMEPAD_RIGHT_SHOULDER,
    GAMEPAD_LEFT_TRIGGER,
    GAMEPAD_RIGHT_TRIGGER,
    GAMEPAD_LEFT_STICK,
    GAMEPAD_RIGHT_STICK,
    GAMEPAD_BACK,
    GAMEPAD_START,
    GAMEPAD_PAD_DOWN,
    GAMEPAD_PAD_LEFT,
    GAMEPAD_PAD_UP,
    GAMEPAD_PAD_RIGHT,
    GAMEPAD_PADDLE_1,
    GAMEPAD_PADDLE_4 = GAMEPAD_PADDLE_1 + 3,
    GAMEPAD_BUTTON_COUNT,
};
// A stick gives x and y from −1 to 1, up being 1; a trigger x from 0 to 1.
enum EGamepadAxis : uint32_t {
    GAMEPAD_AXIS_LEFT_STICK,
    GAMEPAD_AXIS_RIGHT_STICK,
    GAMEPAD_AXIS_LEFT_TRIGGER,
    GAMEPAD_AXIS_RIGHT_TRIGGER,
    GAMEPAD_AXIS_COUNT = 6,
};
