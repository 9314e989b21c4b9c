#include "Vq/Ui/Common/UiGamepad.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Base/Services/Profile.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Cursors/UiCursors.h"

namespace {

UiGamepadSettings s_settings;

// The keys of a button alone, with the left trigger, and with the right trigger. Each trigger puts four
// skills on the four face buttons.
constexpr struct {
    uint32_t button;
    FrameGamepadKeys keys[FRAME_GAMEPAD_MODIFIERS];
} s_mapping[] = {
    {GAMEPAD_BOTTOM, {{CONST_KEY_INTERACT}, {CONST_KEY_SKILL1}, {CONST_KEY_SKILL1 + 4}}},
    {GAMEPAD_RIGHT, {{UI_KEY_CANCEL}, {CONST_KEY_SKILL1 + 1}, {CONST_KEY_SKILL1 + 5}}},
    {GAMEPAD_LEFT, {{UI_KEY_NEARBY_ACT}, {CONST_KEY_SKILL1 + 2}, {CONST_KEY_SKILL1 + 6}}},
    {GAMEPAD_TOP, {{UI_KEY_TARGET_SMART}, {CONST_KEY_SKILL1 + 3}, {CONST_KEY_SKILL1 + 7}}},
    {GAMEPAD_LEFT_SHOULDER, {{UI_KEY_TARGET_LEFT}, {CONST_KEY_TARGET_SELF}, {UI_KEY_WEAPON_SET_PREVIOUS}}},
    {GAMEPAD_RIGHT_SHOULDER, {{UI_KEY_TARGET_RIGHT}, {CONST_KEY_TARGET_CALLED}, {UI_KEY_WEAPON_SET_NEXT}}},
    {GAMEPAD_LEFT_TRIGGER, {{UI_KEY_MODIFIER_1}, {UI_KEY_MODIFIER_1}, {UI_KEY_MODIFIER_1}}},
    {GAMEPAD_RIGHT_TRIGGER, {{UI_KEY_MODIFIER_2}, {UI_KEY_MODIFIER_2}, {UI_KEY_MODIFIER_2}}},
    {GAMEPAD_LEFT_STICK, {{CMD_KEY_AUTO_RUN}, {CONST_KEY_FOLLOW}, {CMD_KEY_TURN_AROUND}}},
    {GAMEPAD_RIGHT_STICK, {{UI_KEY_CURSOR_TOGGLE}, {UI_KEY_CAMERA_SUBJECT}, {UI_KEY_HIGHLIGHT_TOGGLE}}},
    {GAMEPAD_BACK,
     {{.tap = UI_KEY_INVENTORY, .hold = CONST_KEY_PANEL_WORLD_MAP},
      {CONST_KEY_PANEL_MAP},
      {CONST_KEY_PANEL_QUESTS}}},
    {GAMEPAD_START,
     {{.tap = UI_KEY_START_MENU, .hold = CONST_KEY_GAME_MENU},
      {CONST_KEY_PANEL_OPTIONS},
      {CONST_KEY_SCREENSHOT}}},
    {GAMEPAD_PAD_DOWN, {{CONST_KEY_TARGET_MEMBER_NEXT}, {CONST_KEY_ZOOM_OUT}, {CONST_KEY_DROP_BUNDLE}}},
    {GAMEPAD_PAD_UP, {{CONST_KEY_TARGET_MEMBER_PREVIOUS}, {CONST_KEY_ZOOM_IN}, {CONST_KEY_TARGET_ALLY}}},
    {GAMEPAD_PAD_LEFT, {{UI_KEY_PARTY_FOCUS}, {CONST_KEY_TARGET_ITEM_PREVIOUS}, {CONST_KEY_TARGET_PREVIOUS}}},
    {GAMEPAD_PAD_RIGHT, {{UI_KEY_NEARBY_NEXT}, {CONST_KEY_TARGET_ITEM_NEXT}, {CONST_KEY_TARGET_NEXT}}},
};

void SetMapping() {
    constexpr std::array<uint32_t, GAMEPAD_AXIS_COUNT> axes = {UI_AXIS_WALK, UI_AXIS_CAMERA};
    for (uint32_t modifier = 0; modifier < FRAME_GAMEPAD_MODIFIERS; ++modifier) {
        std::array<FrameGamepadKeys, GAMEPAD_BUTTON_COUNT> buttons;
        for (const auto& row : s_mapping) buttons[row.button] = row.keys[modifier];
        FrameSetGamepadMapping(modifier, buttons, axes);
    }
    FrameSetGamepadModifierKeys(
        std::array<uint32_t, FRAME_GAMEPAD_MODIFIERS>{0, UI_KEY_MODIFIER_1, UI_KEY_MODIFIER_2});
}

void LoadSettings() {
    CProfile profile;
    if (!profile.AddFile(FORM_GAMEPAD))
        return LogPrintf(LOG_ERROR, "Frame: Failed to load form file %#08x", FORM_GAMEPAD);
    // No setting can be negative.
    const auto read = [&](std::u16string_view name, float& value, size_t index = 0) {
        if (const float stored = profile.Get({}, name)[index].ToFloat(value); stored >= 0) value = stored;
    };
    UiGamepadSettings& settings = s_settings = {};
    float cancelDegrees = 45;
    read(u"GamepadAutorunCancelAngle", cancelDegrees);
    settings.autorunCancelCosine = std::cos(cancelDegrees * MATH_PI / 180);
    read(u"GamepadCursorAccelerationTime", settings.cursorAccelerationSeconds);
    read(u"GamepadCursorMaxSnapArea", settings.cursorMaxSnapArea);
    read(u"GamepadCursorDiameter", settings.cursorDiameter);
    read(u"GamepadCursorOverlaySize", settings.cursorOverlaySize);
    for (size_t i = 0; i < settings.cursorSpeeds.size(); ++i)
        read(u"GamepadCursorSpeeds", settings.cursorSpeeds[i], i);
    read(u"GamepadCursorXDeadzone", settings.cursorDeadZone.x);
    read(u"GamepadCursorYDeadzone", settings.cursorDeadZone.y);
    read(u"GamepadFlickThreshold", settings.flickThreshold);
    read(u"GamepadFlickTimeout", settings.flickTimeoutSeconds);
}

}  // namespace

const UiGamepadSettings& UiGetGamepadSettings() { return s_settings; }

void UiGamepadStart() {
    LoadSettings();
    if (!FeatureEnabled(FEATURE_GAMEPAD)) return;
    FrameEnableGamepad();
    SetMapping();
    FrameSetGamepadCursorDeadZone(s_settings.cursorDeadZone);
    FrameSetGamepadCursorTuning(s_settings.flickThreshold, s_settings.flickTimeoutSeconds,
                                s_settings.cursorMaxSnapArea);
    UiCursorsDefineGamepad(s_settings.cursorDiameter, s_settings.cursorOverlaySize);
}

uint32_t UiGamepadGetCursorSpeed() {
    const auto [slow, usual, fast] = s_settings.cursorSpeeds;
    const uint32_t stored = PrefGetValue(PREF_VALUE_GAMEPAD_CURSOR_SPEED);
    if (!stored) return UiFloatToPref(usual);
    return std::max(std::min(stored, UiFloatToPref(fast)), UiFloatToPref(slow));
}

void UiGamepadApplyPreferences() {
    const float speed = UiPrefToFloat(UiGamepadGetCursorSpeed());
    const float seconds = s_settings.cursorAccelerationSeconds;
    FrameSetGamepadCursorSpeed(speed, seconds ? speed / seconds : 0);
    FrameSetGamepadModifierLatch(PrefGetFlag(PREF_FLAG_ENABLE_GAMEPAD));
}
