// What the gamepad's modules ask of each other, and what the other input modules ask of them.
#pragma once

#include "Engine/Frame/Input/IFrameInput.h"

// Buttons and sticks

bool IFrameGamepadIsEnabled();
uint32_t IFrameGamepadIdleMs();
void IFrameGamepadOnConnected(const InputGamepad& event);
void IFrameGamepadOnDisconnected(const InputGamepad& event);
void IFrameGamepadOnDown(const InputGamepadButton& event);
void IFrameGamepadOnUp(const InputGamepadButton& event);
void IFrameGamepadOnAxis(const InputGamepadAxis& event);
// A key is in use: a gamepad that has been idle for long stops being active.
void IFrameGamepadOnKey();
void IFrameGamepadUpdate(uint32_t elapsedMs);
void IFrameGamepadReset();

// The mapping

uint32_t IFrameGamepadGetModifier();
FrameGamepadKeys IFrameGamepadGetKeys(uint32_t button);
uint32_t IFrameGamepadGetAxisAction(uint32_t axis);
// Whether the key is a modifier's, and so goes no further.
bool IFrameGamepadModifierDown(uint32_t key, uint32_t repeat);
bool IFrameGamepadModifierUp(uint32_t key);
void IFrameGamepadSetOverrides(std::span<const FrameGamepadOverride> overrides);
void IFrameGamepadMappingReset();

// Dialogs and the gamepad focus

std::span<const FrameId> IFrameGamepadGetDialogs();
// In the order in which they are offered raw input.
void IFrameGamepadCollect(uint32_t flags, CFrameWalk& frames);
// Whether no modal frame is in the way.
bool IFrameGamepadAdmits(const Frame& frame);
Frame* IFrameGamepadGetFocus();
void IFrameGamepadSetFocus(Frame* frame);
// Goes to the dialog that has registered last, unless the cursor has been there.
void IFrameGamepadTakeUpDialog();
const Frame* IFrameGamepadFindDialogUnderCursor();
void IFrameGamepadOnCreate(Frame& frame);
void IFrameGamepadOnDestroy(Frame& frame);
void IFrameGamepadDialogsReset();

// The cursor. Points are on the screen.

bool IFrameGamepadCursorIsOn();
Coord2f IFrameGamepadCursorGetPoint();
RectF IFrameGamepadCursorGetRect();
float IFrameGamepadCursorGetRadius();
// The drop target under it while it drags, else the mouse focus.
Frame* IFrameGamepadCursorGetTarget();
void IFrameGamepadCursorSetWish(bool wish);
// After every change of what turns it on or off.
void IFrameGamepadCursorEvaluate();
void IFrameGamepadCursorSetStick(uint32_t axis, Coord2f value);
void IFrameGamepadCursorPress();
void IFrameGamepadCursorRelease(bool isCancelled);
// At once, or when the frame has its rectangle.
void IFrameGamepadCursorPlace(Frame& frame);
void IFrameGamepadCursorOnStateChange(Frame& frame, uint32_t changed);
void IFrameGamepadCursorOnDestroy(const Frame& frame);
void IFrameGamepadCursorUpdate(uint32_t elapsedMs);
void IFrameGamepadCursorReset();

// Jumps

// To the next target in the direction, which is one along an axis. False when the cursor is in no dialog.
bool IFrameGamepadFlick(Coord2f direction);
// Asks the frame, and if need be its ancestors, where the cursor lands on it. Nothing when it is to stay.
std::optional<Coord2f> IFrameGamepadFindLanding(Frame& frame);
bool IFrameGamepadTakesMouse(const Frame& frame);

// Tells a short, hard push of the stick from a movement.
class CFlickGesture {
public:
    struct Result {
        std::optional<Coord2f> flick;    // its direction
        bool hasEndedElsewhere = false;  // over another frame than it began
    };
    Result Update(Coord2f stick, float seconds, FrameId target);

    float threshold = 0.8f;
    float longestSeconds = 0.3f;

private:
    bool m_isEngaged = false;
    float m_magnitude = 0;  // smoothed
    float m_seconds = 0;
    std::optional<Coord2f> m_push;
    FrameId m_startTarget;
};
