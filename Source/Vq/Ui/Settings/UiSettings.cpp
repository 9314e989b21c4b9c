#include "Vq/Ui/Settings/UiSettings.h"

#include "Base/Rtl/Recall.h"
#include "Engine/Event/EventInput.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Map/Map.h"
#include "Engine/Services/PostProc/PostProc.h"
#include "Engine/Sound/Snd.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiGamepad.h"
#include "Vq/Ui/Display/UiDisplay.h"
#include "Vq/Ui/Screen/UiScreens.h"

namespace {

constexpr UiVolumeSetting VOLUMES[] = {
    {SND_TYPE_CATEGORY, PREF_VALUE_VOL_BACKGROUND}, {SND_TYPE_EFFECT, PREF_VALUE_VOL_EFFECT},
    {SND_TYPE_INTERFACE, PREF_VALUE_VOL_UI},        {SND_TYPE_MUSIC, PREF_VALUE_VOL_MUSIC},
    {SND_TYPE_DIALOG, PREF_VALUE_VOL_DIALOG},
};

float GetFraction(EPrefValue percent) { return static_cast<float>(PrefGetValue(percent)) / 100; }
uint32_t GetLevel(EPrefEnum pref) { return static_cast<uint32_t>(PrefGetEnum(pref)); }

void ApplyVolumes() {
    for (const auto& [type, pref] : VOLUMES) SndSetTypeVolume(type, GetFraction(pref));
    SndSetMasterVolume(GetFraction(PREF_VALUE_VOL_MASTER));
}

void ApplySoundQuality() { SndSetQuality(static_cast<int>(PrefGetValue(PREF_VALUE_SOUND_QUALITY))); }

// The sound module ignores unchanged values, so only a real change reopens its device.
void ApplySoundDevice() {
    SndSetOpenAlEnabled(PrefGetFlag(PREF_FLAG_SOUND_SOFTWARE_3D));
    SndSetForceStereo(PrefGetFlag(PREF_FLAG_SOUND_OPTIMIZE_STEREO));
    SndSetHardwareEnabled(PrefGetFlag(PREF_FLAG_SOUND_HARDWARE_3D));
    SndSetReverbEnabled(PrefGetFlag(PREF_FLAG_SOUND_EAX));
    SndSetBackgroundPlay(PrefGetFlag(PREF_FLAG_SOUND_GLOBAL_FOCUS));
}

void ApplyPostProcessing() {
    PostProcReset();
    if (PrefGetFlag(PREF_FLAG_POST_PROCESS)) PostProcInit(PrefGetPostProcessFlags());
}

void ApplyMap() {
    MapSetPref(MAP_PREF_REFLECTIONS, GetLevel(PREF_ENUM_REFLECTIONS));
    MapSetPref(MAP_PREF_TEX_QUALITY, GetLevel(PREF_ENUM_TERRAIN_QUALITY));
    MapSetPref(MAP_PREF_HIGH_DETAIL, PrefGetFlag(PREF_FLAG_NO_LOD));
    MapApplyPrefs();
}

void ApplyShadows() { AvPrefSet(AV_PREF_SHADOW_DETAIL, GetLevel(PREF_ENUM_SHADOW_QUALITY)); }

void ApplyCamera() {
    if (const auto setCamera = UiScreensGet().setCameraOptions)
        setCamera(PrefGetValue(PREF_VALUE_CAMERA_FOV), GetFraction(PREF_VALUE_CAMERA_ROTATION_SPEED));
}

void ApplyDpiScaling() {
    const UiPlatformProfile* profile = UiGetPlatformProfile();
    FrameSetDpiScaling(profile || PrefGetFlag(PREF_FLAG_DPI_SCALING), profile ? profile->dpi : 0);
}

template <EGrMetric METRIC>
void ApplyMetric() {
    DisplayApplyPreference(METRIC);
}

struct Effect {
    EUiSettingGroup group;
    void (*apply)();
    std::initializer_list<UiSetting> settings;  // the settings that `apply` reads
};
constinit const Effect EFFECTS[] = {
    {UI_SETTINGS_DEVICE, ApplyMetric<GR_METRIC_GAMMA>, {PREF_VALUE_FULLSCREEN_GAMMA}},
    {UI_SETTINGS_DEVICE, ApplyMetric<GR_METRIC_VSYNC>, {PREF_FLAG_VERTICAL_SYNC}},
    {UI_SETTINGS_DEVICE, ApplyMetric<GR_METRIC_ANTIALIAS>, {PREF_ENUM_MULTI_SAMPLE}},
    {UI_SETTINGS_DEVICE, ApplyMetric<GR_METRIC_DETAIL>, {PREF_ENUM_SHADER_QUALITY}},
    {UI_SETTINGS_DEVICE, ApplyMetric<GR_METRIC_TEXTURE_FILTER>, {PREF_VALUE_TEX_FILTER_MODE}},
    {UI_SETTINGS_DEVICE, ApplyMetric<GR_METRIC_TEXTURE_DETAIL>, {PREF_VALUE_TEXTURE_LOD}},

    {UI_SETTINGS_SOUND,
     ApplyVolumes,
     {PREF_VALUE_VOL_MASTER, PREF_VALUE_VOL_BACKGROUND, PREF_VALUE_VOL_EFFECT, PREF_VALUE_VOL_UI,
      PREF_VALUE_VOL_MUSIC, PREF_VALUE_VOL_DIALOG}},
    {UI_SETTINGS_SOUND, ApplySoundQuality, {PREF_VALUE_SOUND_QUALITY}},
    {UI_SETTINGS_SOUND,
     ApplySoundDevice,
     {PREF_FLAG_SOUND_SOFTWARE_3D, PREF_FLAG_SOUND_OPTIMIZE_STEREO, PREF_FLAG_SOUND_HARDWARE_3D,
      PREF_FLAG_SOUND_EAX, PREF_FLAG_SOUND_GLOBAL_FOCUS}},

    {UI_SETTINGS_WORLD,
     ApplyPostProcessing,
     {PREF_FLAG_POST_PROCESS, PREF_FLAG_POST_PROC_BLOOM_HD, PREF_FLAG_POST_PROC_FXAA,
      PREF_FLAG_POST_PROC_SSAO}},
    {UI_SETTINGS_WORLD, ApplyMap, {PREF_ENUM_REFLECTIONS, PREF_ENUM_TERRAIN_QUALITY, PREF_FLAG_NO_LOD}},
    {UI_SETTINGS_WORLD, ApplyShadows, {PREF_ENUM_SHADOW_QUALITY}},
    {UI_SETTINGS_WORLD, ApplyCamera, {PREF_VALUE_CAMERA_FOV, PREF_VALUE_CAMERA_ROTATION_SPEED}},

    {UI_SETTINGS_FRAMES, ApplyDpiScaling, {PREF_FLAG_DPI_SCALING}},
    {UI_SETTINGS_FRAMES, UiSettingsApplyScale, {PREF_ENUM_UI_SCALE, PREF_VALUE_MOBILE_UI_SCALE}},
    {UI_SETTINGS_FRAMES,
     UiGamepadApplyPreferences,
     {PREF_VALUE_GAMEPAD_CURSOR_SPEED, PREF_FLAG_ENABLE_GAMEPAD}},
};

int32_t Get(EPrefFlag pref) { return PrefGetFlag(pref); }
int32_t Get(EPrefValue pref) { return static_cast<int32_t>(PrefGetValue(pref)); }
int32_t Get(EPrefEnum pref) { return PrefGetEnum(pref); }
void Store(EPrefFlag pref, int32_t value) { PrefSetFlag(pref, value); }
void Store(EPrefValue pref, int32_t value) { PrefSetValue(pref, static_cast<uint32_t>(value)); }
void Store(EPrefEnum pref, int32_t value) { PrefSetEnum(pref, value); }

// A device with less video memory is too weak for the initial settings.
constexpr uint32_t INITIAL_QUALITY_MEMORY = 256 << 20;

struct Quality {
    UiSetting setting;
    int32_t value;
};
std::array<Quality, 11> GetQualityForDevice() {
    const PrefDisplayDefaults best = PrefGetDisplayDefaults(GrDeviceGetMetric(GR_METRIC_VIDEO_MEMORY) >> 20);
    const bool isAdvanced = best.advancedPostProcess && FeatureEnabled(FEATURE_ADVANCED_POST_PROCESSING);
    return {{
        {PREF_ENUM_TERRAIN_QUALITY, int32_t(best.terrain)},
        {PREF_ENUM_REFLECTIONS, int32_t(best.reflections)},
        {PREF_VALUE_TEXTURE_LOD, int32_t(best.textureLod)},
        {PREF_ENUM_SHADOW_QUALITY, int32_t(best.shadows)},
        {PREF_VALUE_TEX_FILTER_MODE, best.forcedFiltering},
        {PREF_FLAG_POST_PROCESS, best.postProcess},
        {PREF_FLAG_POST_PROC_BLOOM_HD, isAdvanced},
        {PREF_FLAG_POST_PROC_SSAO, isAdvanced},
        {PREF_FLAG_VERTICAL_SYNC, true},
        {PREF_FLAG_PLAYER_RESOLUTION, false},
        {PREF_FLAG_NO_LOD, false},
    }};
}

int32_t GetInitial(EPrefFlag pref) { return PREF_FLAG_INFO[pref].initial; }
int32_t GetInitial(EPrefValue pref) { return static_cast<int32_t>(PREF_VALUE_INFO[pref].initial); }
int32_t GetInitial(EPrefEnum pref) { return PREF_ENUM_INFO[pref].initial; }

bool IsInitial(const Quality& quality) {
    return std::visit([](auto pref) { return Get(pref) == GetInitial(pref); }, quality.setting);
}

}  // namespace

void UiSettingsChooseForDevice() {
    for (const auto& [setting, value] : GetQualityForDevice()) UiSettingSet(setting, value);
}

void UiSettingsChooseAtStart() {
    // Stored at the first start. Later on, the initial settings count as the player's choice.
    if (PrefGetValue(PREF_VALUE_LAST_VIDEO_CARD)) return;
    PrefSetValue(PREF_VALUE_LAST_VIDEO_CARD, std::max(GrDeviceGetMetric(GR_METRIC_ADAPTER_DEVICE), 1u));
    const bool isWeak = Recall(GrDeviceGetMetric(GR_METRIC_VIDEO_MEMORY) < INITIAL_QUALITY_MEMORY);
    if (isWeak && std::ranges::all_of(GetQualityForDevice(), IsInitial)) UiSettingsChooseForDevice();
}

int32_t UiSettingGet(UiSetting setting) {
    return std::visit([](auto pref) { return Get(pref); }, setting);
}

void UiSettingSet(UiSetting setting, int32_t value) {
    if (value == UiSettingGet(setting)) return;
    std::visit([&](auto pref) { Store(pref, value); }, setting);
    for (const Effect& effect : EFFECTS)
        if (std::ranges::count(effect.settings, setting)) effect.apply();
}

void UiSettingsApply(EUiSettingGroup group) {
    for (const Effect& effect : EFFECTS)
        if (effect.group == group) effect.apply();
}

UiSetting UiSettingsGetScale() {
    return NetGameClientPlatformIsSteamDeck() ? UiSetting(PREF_VALUE_MOBILE_UI_SCALE) : PREF_ENUM_UI_SCALE;
}

bool UiSettingsIsWindowSmall() {
    constexpr Coord2u largestSmall = {800, 600};
    const Coord2u size = EventGetLastWindowSize();
    return size.x && (size.x <= largestSmall.x || size.y <= largestSmall.y);
}

void UiSettingsApplyScale() {
    const UiPlatformProfile* profile = UiGetPlatformProfile();
    int32_t scale = profile ? profile->uiScale
                    : UiSettingsIsWindowSmall()
                        ? UI_SCALE_SMALLEST
                        : std::clamp(UiSettingGet(UiSettingsGetScale()), UI_SCALE_SMALLEST,
                                     PREF_ENUM_INFO[PREF_ENUM_UI_SCALE].highest);
    // The options window must fit (Options.form), since the player chooses another scale there.
    const auto hasRoom = [](Coord2f screen) { return !screen.x || (screen.x >= 660 && screen.y >= 480); };
    while (scale > UI_SCALE_SMALLEST && !hasRoom(FrameGetScreenSizeAt(scale))) --scale;
    if (scale != FrameGetUiScale()) FrameSetUiScale(scale);
}

std::span<const UiVolumeSetting> UiSettingsGetVolumes() { return VOLUMES; }
