// The gamepad as the game has it: what its buttons do, and how its cursor feels. On the interactive thread.
#pragma once

#include <array>

#include "Base/Rtl/Coord.h"

// What FRAME_MSG_GAMEPAD_AXIS says of a stick.
enum EUiGamepadAxisAction : uint32_t { UI_AXIS_NONE, UI_AXIS_WALK, UI_AXIS_CAMERA };

struct UiGamepadSettings {
    float autorunCancelCosine = 0.70710678f;
    float cursorAccelerationSeconds = 0.5f;
    float cursorMaxSnapArea = 10'000;
    float cursorDiameter = 40, cursorOverlaySize = 14;
    std::array<float, 3> cursorSpeeds = {1, 1, 1};
    Coord2f cursorDeadZone = {0.05f, 0.05f};
    float flickThreshold = 0.8f, flickTimeoutSeconds = 0.3f;
};
const UiGamepadSettings& UiGetGamepadSettings();

// To be called once, after the frame engine has started.
void UiGamepadStart();
// In the form of a preference (UiPrefToFloat): the player's choice, within the three speeds, or else the
// middle one.
uint32_t UiGamepadGetCursorSpeed();
// Applies the cursor's speed, and whether modifiers are held or toggled.
void UiGamepadApplyPreferences();
