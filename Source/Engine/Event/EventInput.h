// The state of the player's input as the events so far told it. It repeats in a playback, which the state of
// this moment, in Input.h, doesn't.
#pragma once

#include <bitset>

#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/InputQueue.h"

bool EventIsKeyDown(uint32_t key);
bool EventIsKeyToggled(uint32_t key);  // Caps Lock, Num Lock and Scroll Lock
bool EventIsButtonDown(uint32_t button);

// See INPUT_WINDOW_SIZE and INPUT_WINDOW_DPI; 0 × 0 before the window opens.
Coord2u EventGetLastWindowSize();
Coord2u EventGetLastDpi();
bool EventHasWindowFocus();

// Holds the pointer while the button is down. False when it isn't.
bool EventMouseCaptureBegin(uint32_t button);

// The input method's language (EImeLanguage) and state. The edit box that turns the method on or off sets
// them until the method tells its own.
uint32_t EventGetImeLanguage();
uint32_t EventGetImeState();
void EventSetTextInputTarget(const ImeMode& mode);

// What becomes of what is typed. No recording gets a password: nothing that a masked box takes and, while
// there is one, nothing that nobody takes either, since the player may not have seen that something lies over
// it. Some boxes count as masked though they aren't: those for codes.
enum EEventTyping : uint8_t {
    EVENT_TYPING_UNUSED,  // but for hot keys, and Space, which presses buttons
    EVENT_TYPING_PLAIN,
    EVENT_TYPING_MASKED,
};
constexpr char16_t EVENT_STAND_IN = u'0';  // in place of each character; boxes for digits take it too
void EventSetTyping(EEventTyping typing);
void EventAddMaskedBox();
void EventRemoveMaskedBox();

struct EventInputState {
    std::bitset<KEYS> keys;
    uint32_t lockedKeys = 0;  // see EventGetLockedKeys
    uint32_t buttons = 0;
    Coord2u windowSize = {};
    Coord2u dpi = {};
    bool hasFocus = false;
    EEventTyping typing = EVENT_TYPING_UNUSED;
    uint32_t maskedBoxes = 0;
    ImeMode ime = {};

    void Update(const InputEvent& event);
    EEventTyping GetTypingToRecord() const {
        return typing == EVENT_TYPING_UNUSED && !maskedBoxes ? EVENT_TYPING_PLAIN : typing;
    }
};

// One bit for each key that locks, as they are at this moment.
uint32_t EventGetLockedKeys();
