// The gamepad as the game has it: what its buttons do, and how its cursor feels. On the interactive thread.
#pragma once

#include <array>

#include "Base/Rtl/Coord.h"

// Commands that only a gamepad or a touch gives. Their numbers follow those of ConstKey.h.
enum EUiGamepadKey : uint32_t {
    UI_KEY_TARGET_SMART = 300,
    UI_KEY_CAMERA_SUBJECT,
    UI_KEY_CANCEL,
    UI_KEY_START_MENU,
    UI_KEY_HIGHLIGHT_TOGGLE,
    UI_KEY_TARGET_RIGHT,
    UI_KEY_TARGET_LEFT,
    UI_KEY_MODIFIER_1,
    UI_KEY_MODIFIER_2,
    UI_KEY_PARTY_FOCUS,
    UI_KEY_INVENTORY,
    UI_KEY_NEARBY_ACT,
    UI_KEY_NEARBY_NEXT,
    UI_KEY_MAP_ZOOM_IN,
    UI_KEY_MAP_ZOOM_OUT,
    UI_KEY_WEAPON_SET_NEXT,
    UI_KEY_WEAPON_SET_PREVIOUS,
    UI_KEY_CURSOR_TOGGLE,
};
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
