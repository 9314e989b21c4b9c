// Preferences that a module must be told to take effect. Start-up and the options window both use these
// functions, so a restart never changes anything. Any other preference is only stored, and its users follow
// the broadcasts of UiPref.h. On the interactive thread.
//
//     UiSettingsApply(UI_SETTINGS_SOUND);                    at start-up
//     UiSettingSet(PREF_VALUE_VOL_MUSIC, 40);                heard at once, and tomorrow
#pragma once

#include <span>
#include <variant>

#include "Vq/Pref/PrefIds.h"

using UiSetting = std::variant<EPrefFlag, EPrefValue, EPrefEnum>;

int32_t UiSettingGet(UiSetting setting);
// Stores and applies the value. Does nothing if the setting has it already.
void UiSettingSet(UiSetting setting, int32_t value);

// Sets the quality that suits the device. Shader quality and frame rate limit stay as they are.
void UiSettingsChooseForDevice();
// At the client's first start: adapts the quality to a device that is too weak for the initial settings,
// unless the player has changed any.
void UiSettingsChooseAtStart();

// The settings grouped by when their modules start.
enum EUiSettingGroup : uint8_t {
    UI_SETTINGS_DEVICE,  // DisplayCreate has already applied these to its own device
    UI_SETTINGS_SOUND,
    UI_SETTINGS_WORLD,
    UI_SETTINGS_FRAMES,
};
void UiSettingsApply(EUiSettingGroup group);

// The setting for the interface's scale. A handheld has its own.
UiSetting UiSettingsGetScale();
// A small window has room only for the smallest scale, whatever the player prefers.
constexpr int32_t UI_SCALE_SMALLEST = -1;
bool UiSettingsIsWindowSmall();
// Call it also when the window's size has changed.
void UiSettingsApplyScale();

struct UiVolumeSetting {
    uint32_t soundType;
    EPrefValue pref;  // percent
};
std::span<const UiVolumeSetting> UiSettingsGetVolumes();
