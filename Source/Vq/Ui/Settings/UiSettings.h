// Preferences that must be handed to a module to take effect. Start-up and the options window both go
// through here, so that a change and a restart can't disagree. Any other preference is only stored: whoever
// shows it follows the broadcasts of UiPref.h. On the interactive thread.
//
//     UiSettingsApply(UI_SETTINGS_SOUND);                    at start-up
//     UiSettingSet(PREF_VALUE_VOL_MUSIC, 40);                heard at once, and tomorrow
#pragma once

#include <span>
#include <variant>

#include "Vq/Pref/PrefIds.h"

using UiSetting = std::variant<EPrefFlag, EPrefValue, EPrefEnum>;

int32_t UiSettingGet(UiSetting setting);
// Stores and applies it. Nothing happens when it has that value already.
void UiSettingSet(UiSetting setting, int32_t value);

// Gives the quality settings that suit this device. The shaders and the frame rate's limit stay as they are.
void UiSettingsChooseForDevice();
// At the client's start. Does so once for a device that is too weak for the initial settings, unless the
// player has chosen any himself.
void UiSettingsChooseAtStart();

// By when their modules start.
enum EUiSettingGroup : uint8_t {
    UI_SETTINGS_DEVICE,  // DisplayCreate has applied these to its own
    UI_SETTINGS_SOUND,
    UI_SETTINGS_WORLD,
    UI_SETTINGS_FRAMES,
};
void UiSettingsApply(EUiSettingGroup group);

// The interface's scale. A handheld keeps its own.
UiSetting UiSettingsGetScale();
// A small window has room for the smallest only, whatever the player prefers.
constexpr int32_t UI_SCALE_SMALLEST = -1;
bool UiSettingsIsWindowSmall();
// Whether the window has room at that scale for all that is to be seen now.
bool UiSettingsHasRoom(int32_t scale);
// Also when the window has another size, or the store opens or closes.
void UiSettingsApplyScale();

struct UiVolumeSetting {
    uint32_t soundType;
    EPrefValue pref;  // percent
};
std::span<const UiVolumeSetting> UiSettingsGetVolumes();
