// The keyboard. A key goes to the frame with the focus or to one that registered it as a hot key, and its
// release to whoever got the press. While a modal frame is open, only frames inside it get keys. On the
// interactive thread.
//
//     FrameSetFocus(Child(NAME));
//     FrameRegisterHotKey(m_frame, KEY_RETURN, FRAME_KEY_PRIORITY);
#pragma once

#include <span>

#include "Engine/Frame/Input/FrameInputMsg.h"

// None takes the focus away. A frame that can't be seen is refused, and loses the focus when it is hidden.
void FrameSetFocus(FrameId frame);
FrameId FrameGetFocus();
bool FrameHasFocus(FrameId frame);
// Whether a dialog that hears of FRAME_MSG_ACTIVATE may take it. Not while a frame is told that it loses it,
// nor when the popup in front has gone without having it: a tip that closes must not move the keyboard.
bool FrameIsFocusOffered();

// Who gets a key: a hot key on F1 to F12, then one with priority, then the focus, then a hot key that names
// its modifiers, and among equals the frame that is drawn last.
constexpr uint32_t FRAME_KEY_PRIORITY = 0x1;
constexpr uint32_t FRAME_KEY_ALT = 0x2;
constexpr uint32_t FRAME_KEY_ANY_MODIFIERS = 0x4;  // otherwise exactly the named ones
constexpr uint32_t FRAME_KEY_CTRL = 0x8;
constexpr uint32_t FRAME_KEY_REPEAT = 0x10;  // also while the held key repeats
constexpr uint32_t FRAME_KEY_SHIFT = 0x20;
constexpr uint32_t FRAME_KEY_IN_WINDOW = 0x80;  // no priority over a focus in another window
void FrameRegisterHotKey(FrameId frame, uint32_t key, uint32_t flags = 0);
void FrameUnregisterHotKey(FrameId frame, uint32_t key, uint32_t flags = 0);
// Also ends the frame's key capture.
void FrameUnregisterHotKeys(FrameId frame);

// The frame gets the typed characters in the place of the focus, and the second function ends that.
void FrameSetKeyCapture(FrameId frame, uint32_t flags = 0);
void FrameUnregisterAllKeys(FrameId frame);

// For each key, the key or command that it also stands for with hot keys.
void FrameSetKeyRemap(std::span<const uint32_t, KEYS> table);
std::span<const uint32_t, KEYS> FrameGetKeyRemap();
// The keys that stand for it.
TArray<uint32_t> FrameEnumKeyRemap(uint32_t key);

bool FrameIsKeyDown(uint32_t key);
bool FrameIsKeyToggled(uint32_t key);

// Whether this comes of what the player is doing. What else opens does so by itself.
bool FrameIsInputHandled();
