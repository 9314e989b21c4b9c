// The gamepad. A button is, in this order: the click of the gamepad's cursor, an action that frames are
// offered, a jump of the cursor to the next frame, and last a key, by the mapping of the current modifier.
// The cursor shows while a gamepad is in use and a dialog has asked for it; to frames it is the mouse.
// Nothing happens before FrameEnableGamepad. On the interactive thread.
//
//     FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);                           a dialog
//     FrameGamepadRegister(m_frame);
//     FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);  a button
#pragma once

#include <span>

#include "Base/File/FilePath.h"
#include "Engine/Frame/Input/FrameInputMsg.h"

void FrameEnableGamepad();
bool FrameIsGamepadActive();
int32_t FrameGetGamepadUser();  // −1 when none is active

// Frames

constexpr uint32_t FRAME_GAMEPAD_FLAG_ACTION = 0x1;  // gets actions, as key focus or inside the gamepad focus
// With these two and FrameGamepadMoveToEnd it gets the raw input: the highest layer first, and there the
// last.
constexpr uint32_t FRAME_GAMEPAD_FLAG_AXIS = 0x2;
constexpr uint32_t FRAME_GAMEPAD_FLAG_BUTTON = 0x4;
constexpr uint32_t FRAME_GAMEPAD_FLAG_DIALOG = 0x8;   // has the gamepad focus while the cursor is in it
constexpr uint32_t FRAME_GAMEPAD_FLAG_TARGET = 0x10;  // the cursor jumps to it
constexpr uint32_t FRAME_GAMEPAD_FLAG_SNAP = 0x20;    // draws a cursor that comes to rest on it to its middle
constexpr uint32_t FRAME_GAMEPAD_FLAG_SCOPE = 0x40;   // jumps that begin inside it stay there
constexpr uint32_t FRAME_GAMEPAD_FLAG_FLICK = 0x80;   // is asked before the cursor jumps away
void FrameSetGamepadFlags(FrameId frame, uint32_t set, uint32_t clear);
void FrameGamepadMoveToEnd(FrameId frame);
// Makes it seem that much nearer to a jump.
void FrameSetGamepadValue(FrameId frame, float bias);
// The frame asks for the cursor, which jumps into it.
void FrameGamepadRegister(FrameId frame);
void FrameGamepadUnregister(FrameId frame);

// The mapping

constexpr uint32_t FRAME_GAMEPAD_MODIFIER_NONE = 0, FRAME_GAMEPAD_MODIFIERS = 3;

// Keys; 0 is none. Where there is one for a tap or for holding, the first doesn't count.
struct FrameGamepadKeys {
    uint32_t press = 0, tap = 0, hold = 0;
};
void FrameSetGamepadMapping(uint32_t modifier,
                            std::span<const FrameGamepadKeys, GAMEPAD_BUTTON_COUNT> buttons,
                            std::span<const uint32_t, GAMEPAD_AXIS_COUNT> axisActions);

// What a button presses instead while the frame has the gamepad focus.
struct FrameGamepadOverride {
    uint32_t button;
    uint32_t key;
    uint32_t modifier = FRAME_GAMEPAD_MODIFIER_NONE;
};
void FrameSetGamepadMode(FrameId frame, std::span<const FrameGamepadOverride> overrides);

enum EFrameGamepadSlot : uint8_t {
    FRAME_GAMEPAD_SLOT_PRESS,
    FRAME_GAMEPAD_SLOT_TAP,
    FRAME_GAMEPAD_SLOT_HOLD
};
struct FrameGamepadBinding {
    uint32_t modifier;
    uint32_t button;
    EFrameGamepadSlot slot;
};
// All ways to the key as the mapping stands, by modifier, then button, then slot.
TArray<FrameGamepadBinding> FrameFindGamepadBinding(uint32_t key);

// The keys that switch the mapping while they are down; the first of the three doesn't count.
void FrameSetGamepadModifierKeys(std::span<const uint32_t, FRAME_GAMEPAD_MODIFIERS> keys);
uint32_t FrameGetGamepadModifierKey(uint32_t modifier);
bool FrameIsGamepadModifierActive(uint32_t modifier);
// One press switches a modifier on, and the next off.
void FrameSetGamepadModifierLatch(bool latch);

// The cursor

// Sizes are UI units; the hot spot is measured from the top left. In its top right corner it shows the
// mouse's cursor, unless that is the arrow. Without art there is no cursor.
void FrameSetGamepadCursorArt(const FilePath& art, Coord2f artSize, Coord2f hotSpot, float overlaySize);
// Units in a millisecond, and what that gains in a second; 0 is all at once.
void FrameSetGamepadCursorSpeed(float speed, float acceleration);
// A push of the stick beyond the threshold that is over in time is a jump.
void FrameSetGamepadCursorTuning(float flickThreshold, float longestFlickSeconds, float largestSnapArea);
void FrameSetGamepadCursorDeadZone(Coord2f deadZone);
// On the screen.
void FrameSetGamepadCursorPos(Coord2f point);
// Asks for it without a dialog, or takes that back.
void FrameToggleGamepadCursor();
