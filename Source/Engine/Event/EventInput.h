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

// On while a masked box has the focus: no recording gets what is typed then.
void EventSetSecretInput(bool isSecret);

struct EventInputState {
    std::bitset<KEYS> keys;
    uint32_t lockedKeys = 0;  // see EventGetLockedKeys
    uint32_t buttons = 0;
    Coord2u windowSize = {};
    Coord2u dpi = {};
    bool hasFocus = false;
    bool isSecret = false;
    ImeMode ime = {};

    void Update(const InputEvent& event);
};

// One bit for each key that locks, as they are at this moment.
uint32_t EventGetLockedKeys();
