#include "Engine/Event/EventInput.h"

#include "Engine/Event/EventContext.h"

void EventInputState::Update(const InputEvent& event) {
    if (const InputKey* down = event.Get(INPUT_KEY_DOWN)) {
        if (down->key < KEYS) keys.set(down->key);
    } else if (const InputKey* up = event.Get(INPUT_KEY_UP)) {
        if (up->key < KEYS) keys.reset(up->key);
    } else if (const InputMouse* pressed = event.Get(INPUT_MOUSE_DOWN)) {
        buttons = pressed->buttons;
    } else if (const InputMouse* released = event.Get(INPUT_MOUSE_UP)) {
        buttons = released->buttons;
    } else if (const Coord2u* size = event.Get(INPUT_WINDOW_SIZE)) {
        windowSize = *size;
    } else if (const Coord2u* newDpi = event.Get(INPUT_WINDOW_DPI)) {
        dpi = *newDpi;
    } else if (const InputFlag* focus = event.Get(INPUT_WINDOW_FOCUS)) {
        hasFocus = focus->value;
    } else if (const ImeMode* mode = event.Get(INPUT_IME_MODE)) {
        ime = *mode;
    }
}

namespace {

constexpr uint32_t LOCKS[] = {KEY_CAPS_LOCK, KEY_NUM_LOCK, KEY_SCROLL_LOCK};

EventInputState& State() { return EventContextGet().GetInputState(); }

}  // namespace

bool EventIsKeyDown(uint32_t key) {
    ASSERT(key < KEYS);
    return State().keys[key];
}

bool EventIsKeyToggled(uint32_t key) {
    const auto lock = std::ranges::find(LOCKS, key);
    return lock != std::end(LOCKS) && (State().lockedKeys >> (lock - LOCKS) & 1);
}

uint32_t EventGetLockedKeys() {
    uint32_t locked = 0;
    for (size_t i = 0; i < std::size(LOCKS); ++i) locked |= uint32_t(InputIsKeyToggled(LOCKS[i])) << i;
    return locked;
}

bool EventIsButtonDown(uint32_t button) {
    ASSERT(button < BUTTONS);
    return State().buttons >> button & 1;
}

Coord2u EventGetLastWindowSize() { return State().windowSize; }
Coord2u EventGetLastDpi() { return State().dpi; }
bool EventHasWindowFocus() { return State().hasFocus; }

bool EventMouseCaptureBegin(uint32_t button) {
    if (!EventIsButtonDown(button)) return false;
    // A playback must not take the pointer of who watches it, but goes on as if it had.
    if (!EventIsPlayback()) InputCaptureBegin(button);
    return true;
}

uint32_t EventGetImeLanguage() { return State().ime.language; }
uint32_t EventGetImeState() { return State().ime.state; }
void EventSetTextInputTarget(const ImeMode& mode) { State().ime = mode; }
void EventSetTyping(EEventTyping typing) { State().typing = typing; }
void EventAddMaskedBox() { ++State().maskedBoxes; }
void EventRemoveMaskedBox() { --State().maskedBoxes; }
