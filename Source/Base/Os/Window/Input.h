// What the player and the desktop do to the program: keys, text, mouse, gamepads, touch, input methods and
// the window, as plain records. InputQueue.h has the queue in which they wait for the event loop, and
// Engine/Event/Event.h calls whoever has registered for them.
#pragma once

#include <string>

#include "Base/Os/Window/Key.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

struct InputNothing {};

struct InputFlag {
    uint32_t value;
};

struct InputKey {
    uint32_t key;        // EKey
    uint32_t repeat;     // 0 for the press itself, 1 while the held key repeats
    uint32_t modifiers;  // EKeyModifier
};

struct InputChar {
    uint32_t character;  // a UTF-16 unit
    uint32_t repeat;
    uint32_t modifiers;
};

constexpr uint32_t INPUT_MOUSE_DOUBLE_CLICK = 1;  // every second of some quick presses on one spot

// Positions go from 0 to 1 over the window, and y grows upwards.
struct InputMouse {
    uint32_t button;  // EMouseButton; BUTTONS where no button is meant
    uint32_t flags;
    float x, y;        // infinite when unknown
    uint32_t buttons;  // held, one bit each, this one included
    uint32_t modifiers;
};

constexpr float INPUT_WHEEL_NOTCH = 120;

struct InputWheel {
    float amount;  // INPUT_WHEEL_NOTCH for each notch away from the player
    uint32_t flags;
    float x, y;
    uint32_t buttons;
    uint32_t modifiers;
};

constexpr uint32_t INPUT_CONTACTS = 32;

struct InputTouch {
    uint32_t contact;  // the lowest number that no other finger has
    float x, y;
    float pressure;  // 0 to 1
    uint32_t modifiers;
};

struct InputGamepad {
    uint32_t user;
};
struct InputGamepadButton {
    uint32_t user;
    uint32_t button;  // EGamepadButton
};
struct InputGamepadAxis {
    uint32_t user;
    uint32_t axis;  // EGamepadAxis
    float x, y;
};

// Input methods let players write more characters than a keyboard has keys: see Ime.h.
enum EImeLanguage : uint32_t {
    IME_LANG_NONE,
    IME_LANG_KOR,
    IME_LANG_CHT,
    IME_LANG_CHS,
    IME_LANG_JPN,
    IME_LANG_OTHER,
};
struct ImeMode {
    uint32_t flags;
    uint32_t state;     // 0 as long as no method composes; the upper half names a mode of the Chinese ones
    uint32_t language;  // EImeLanguage
};
struct ImeCaret {
    uint32_t cursor, start, end;  // of the selection
};

enum EImeAttribute : uint32_t {
    IME_ATTRIBUTE_INPUT,
    IME_ATTRIBUTE_TARGET_CONVERTED,
    IME_ATTRIBUTE_CONVERTED,
    IME_ATTRIBUTE_TARGET_NOT_CONVERTED,
    IME_ATTRIBUTE_ERROR,
};
struct ImeRun {
    uint32_t first, end;
    uint32_t attribute;  // EImeAttribute
};
struct ImeComposition {
    uint32_t cursor, anchor;
    uint32_t composing;      // 0 when the composition is over
    uint32_t wholeSelected;  // all of it is being converted
    std::u16string text;     // the edit box's whole text, the composition in its place
    TArray<ImeRun> runs;     // the composition's parts
};
struct ImeCandidates {
    uint32_t vertical;
    uint32_t count;       // in the whole list
    uint32_t firstLabel;  // number shown beside the page's first candidate
    int32_t selection;    // in the whole list, −1 for none
    uint32_t pageStart;
    uint32_t pageSize;               // at most IME_PAGE_SIZE_MAX
    TArray<std::u16string> strings;  // of the page
};
constexpr uint32_t IME_PAGE_SIZE_MAX = 10;
struct ImeReading {
    uint32_t horizontal;
    uint32_t selected;
    TArray<std::u16string> strings;
};

// Names a kind of event and the type of its record. Event files hold the ids, so they stay.
template <class T>
struct TInput {
    using Record = T;
    uint8_t id;
};

inline constexpr TInput<InputKey> INPUT_KEY_DOWN{26};
inline constexpr TInput<InputKey> INPUT_KEY_UP{27};
// Follows the key that typed it. A character above U+FFFF comes as two events.
inline constexpr TInput<InputChar> INPUT_CHAR{3};

inline constexpr TInput<InputMouse> INPUT_MOUSE_DOWN{30};
inline constexpr TInput<InputMouse> INPUT_MOUSE_UP{33};
inline constexpr TInput<InputMouse> INPUT_MOUSE_MOVE{32};
// How far the mouse went while a button is held, as a part of the window's size; it has no end at the
// screen's.
inline constexpr TInput<InputMouse> INPUT_MOUSE_DELTA{29};
inline constexpr TInput<InputWheel> INPUT_MOUSE_WHEEL{34};
inline constexpr TInput<InputNothing> INPUT_MOUSE_LEAVE{31};
// The pointer is hidden while a button captures the mouse.
inline constexpr TInput<InputFlag> INPUT_CURSOR_SHOW{5};

inline constexpr TInput<InputTouch> INPUT_TOUCH_DOWN{43};
inline constexpr TInput<InputTouch> INPUT_TOUCH_MOVE{44};
inline constexpr TInput<InputTouch> INPUT_TOUCH_UP{45};
inline constexpr TInput<InputTouch> INPUT_TOUCH_CANCEL{42};

inline constexpr TInput<InputGamepad> INPUT_GAMEPAD_CONNECTED{11};
inline constexpr TInput<InputGamepad> INPUT_GAMEPAD_DISCONNECTED{12};
inline constexpr TInput<InputGamepadAxis> INPUT_GAMEPAD_AXIS{13};
inline constexpr TInput<InputGamepadButton> INPUT_GAMEPAD_DOWN{14};
inline constexpr TInput<InputGamepadButton> INPUT_GAMEPAD_UP{15};

inline constexpr TInput<ImeMode> INPUT_IME_MODE{20};
inline constexpr TInput<ImeComposition> INPUT_IME_COMPOSITION{24};
inline constexpr TInput<ImeCaret> INPUT_IME_CARET{23};
inline constexpr TInput<InputChar> INPUT_IME_CHAR{19};  // no key typed it
inline constexpr TInput<ImeCandidates> INPUT_IME_CANDIDATES_OPEN{18};
inline constexpr TInput<ImeCandidates> INPUT_IME_CANDIDATES_CHANGE{16};
inline constexpr TInput<InputNothing> INPUT_IME_CANDIDATES_CLOSE{17};
inline constexpr TInput<ImeReading> INPUT_IME_READING{21};
inline constexpr TInput<InputNothing> INPUT_IME_READING_CLOSE{22};

// The drawable size in pixels, 0 × 0 while the window is minimised, and the dots per inch, where 96 is normal
// size. Each comes once when the window opens, and then whenever it changes.
inline constexpr TInput<Coord2u> INPUT_WINDOW_SIZE{39};
inline constexpr TInput<Coord2u> INPUT_WINDOW_DPI{10};
// Whether the window has the keyboard.
inline constexpr TInput<InputFlag> INPUT_WINDOW_FOCUS{4};
// The player wants to close the window. It stays until the program destroys it.
inline constexpr TInput<InputNothing> INPUT_WINDOW_CLOSE{7};

// For graphics drivers: the driver is beyond help, or has made its device anew.
inline constexpr TInput<InputNothing> INPUT_DEVICE_ERROR{8};
inline constexpr TInput<InputNothing> INPUT_DEVICE_RESET{9};

// Caps Lock, Num Lock and Scroll Lock: whether it is on at this moment, which the events may not have told
// yet.
bool InputIsKeyToggled(uint32_t key);

// What the key types on the player's layout, for its name and for shortcuts that go by letter; 0 for none. A
// dead key has INPUT_DEAD_KEY set above its accent.
constexpr uint32_t INPUT_DEAD_KEY = 0x8000'0000;
uint32_t InputKeyToChar(uint32_t key);

// Hides the pointer and holds it in its place, so that dragging goes on without end. Ends by itself when the
// button goes up or the window loses the keyboard. False when the button isn't down.
bool InputCaptureBegin(uint32_t button);

// Acts as if the player had typed the key; input methods get it too.
void InputSendKey(uint32_t key);

// Which pictures show the gamepad's buttons: 2 for all that there are now, 0 without a gamepad.
uint32_t InputGetGamepadFamily(uint32_t user);
