#include "Engine/Sound/Snd.h"

#include <algorithm>

#include "Base/Os/Crash.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Recall.h"
#include "Base/Rtl/Time.h"
#include "Engine/Sound/SndCache.h"
#include "Engine/Sound/SndMusic.h"
#include "Engine/Sound/SndPlugin.h"
#include "Engine/Sound/SndSound.h"

namespace {

constexpr uint32_t ELAPSED_MAX_MS = 200;
constexpr int SOFTWARE_VOICES = 28;
constexpr float DEFAULT_VOLUME = 0.8f;

constexpr SndQuality s_qualities[] = {
    {28, 6, 4, 80, 200, 1296, 0.97029573f}, {36, 8, 6, 60, 150, 900, 0.97437006f},
    {44, 10, 8, 40, 100, 576, 0.97814760f}, {60, 12, 10, 30, 50, 324, 0.98162718f},
    {92, 14, 12, 20, 25, 144, 0.98480775f},
};
// How often the listener is looked at where hardware does the work.
constexpr uint32_t s_hardwareListenerMs[] = {100, 50, 0, 0, 0};

SndState s_state;
uint32_t s_listenerMs;
uint32_t s_fadersMs;

CSound* SoundOf(const HSound& handle) {
    ASSERT(handle);
    return HandleGetObject(handle)->sound;
}

// The device that has reverb.
bool IsOpenAl() { return s_state.choice == SND_DEVICE_DEFAULT || s_state.choice == SND_DEVICE_OPENAL; }

ISndDevice& ChooseDevice() {
    switch (s_state.choice) {
        case SND_DEVICE_DEFAULT:
        case SND_DEVICE_OPENAL: return SndDeviceGetOpenAl();
        case SND_DEVICE_FMOD: return SndDeviceGetFmod();
        case SND_DEVICE_DIRECT_SOUND: return SndDeviceGetDirectSound();
        case SND_DEVICE_MUTE: return SndDeviceGetMute();
        default: return SndDeviceGetNull();
    }
}

void UpdateVoiceLimit() {
    const int quality = s_state.GetQuality().maxVoices;
    switch (s_state.hardwareMode) {
        case SND_HARDWARE: s_state.voiceLimit = std::min(s_state.device->Get3dChannelCount(), quality); break;
        case SND_HARDWARE_FEW: s_state.voiceLimit = SOFTWARE_VOICES; break;
        case SND_HARDWARE_NONE: s_state.voiceLimit = quality; break;
    }
}

void CloseDevice() {
    SndTaskThreadStop();
    SndPluginUnload();
    s_state.device->Close();
    s_state.device = &SndDeviceGetNull();
}

Result<void> OpenDevice() {
    ISndDevice& device = ChooseDevice();
    TRY(device.Init(s_state.isForcedStereo));
    s_state.device = &device;
    SndPluginLoad();
    SndTaskThreadStart();
    s_state.hardwareMode = !s_state.isHardwareOn                          ? SND_HARDWARE_NONE
                           : device.Get2dChannelCount() < SOFTWARE_VOICES ? SND_HARDWARE_FEW
                                                                          : SND_HARDWARE;
    UpdateVoiceLimit();
    device.Set3dParams(s_state.params3d);
    SndReverbApply();
    s_state.isListenerDirty = true;
    EdPrintSection(
        "Sound Device",
        StrPrintf("Name        = %s\nVendor      = %s\n3D channels = %d\n2D channels = %d\nReverb      = %d",
                  device.GetDeviceName(), device.GetVendorName(), device.Get3dChannelCount(),
                  device.Get2dChannelCount(), device.GetReverbVersion()));
    return {};
}

// A setting has changed that only a fresh device can follow.
void Reinitialize() {
    if (!s_state.IsOn()) return;
    SndSoundsRestart();
    SndMusicDestroyAll();
    SndCacheDropAudio();
    CloseDevice();
    if (const auto result = OpenDevice(); !result) {
        LogPrintf(LOG_PLAYER, "Sound failed to re-initialize: %s", result.Error());
        SndShutdown();
    }
}

void UpdateVolumes(int type = -1) {
    SndSoundsUpdateVolumes(type);
    if (type < 0 || type == SND_TYPE_MUSIC) SndMusicUpdateVolume();
}

void UpdateFaders() {
    if (s_state.nowMs - s_fadersMs < s_state.GetQuality().faderPeriodMs) return;
    s_fadersMs = s_state.nowMs;
    for (uint32_t type = 0; type < SND_NUM_TYPES; ++type)
        if (s_state.typeFaders[type].Advance(s_state.nowMs)) UpdateVolumes(static_cast<int>(type));
}

void UpdateListener() {
    constexpr int QUALITY_THAT_WAITS = 1;
    const bool hasHardware = s_state.hardwareMode != SND_HARDWARE_NONE;
    const uint32_t period =
        hasHardware ? s_hardwareListenerMs[s_state.qualityLevel] : s_state.GetQuality().listenerPeriodMs;
    const bool isDue = s_state.nowMs - s_listenerMs >= period;
    const bool waits = !hasHardware && s_state.qualityLevel <= QUALITY_THAT_WAITS;
    const bool isChanged =
        isDue ? s_state.isListenerMoved || s_state.isListenerDirty : s_state.isListenerDirty && !waits;
    const bool isForEachFrame =
        s_state.choice == SND_DEVICE_FMOD || (s_state.choice == SND_DEVICE_DEFAULT && !hasHardware);
    if (!isChanged && !isForEachFrame) return;
    s_listenerMs = s_state.nowMs;
    s_state.isListenerMoved = s_state.isListenerDirty = false;
    s_state.device->UpdateListener(s_state.listenerPosition, s_state.listenerFront);
    SndSoundsUpdateVoices();
}

void UpdateAvailability() {
    const uint32_t used = SndGetPerfValue(SND_PERF_VOICES);
    const float free = 1 - std::min(static_cast<float>(used) / static_cast<float>(s_state.voiceLimit), 1.0f);
    const float seconds = static_cast<float>(s_state.elapsedMs) / 1000;
    float& availability = s_state.voiceAvailability;
    // Slowly up, quickly down, and not at all for small changes.
    if (free > availability + 0.1f) availability += std::min(free - availability, 0.03f) * seconds;
    if (free < availability - 0.1f) availability -= std::min(availability - free, 0.5f) * seconds;
    availability = std::clamp(availability, 0.0f, 1.0f);
    SndCategoriesUpdate(availability);
}

}  // namespace

SndState& SndGetState() { return s_state; }

const SndQuality& SndState::GetQuality() const { return s_qualities[qualityLevel]; }

int32_t SndState::GetRandom(int32_t a, int32_t b) {
    const int64_t low = std::min(a, b), high = std::max(a, b);
    return static_cast<int32_t>(
        low + static_cast<int64_t>(random.GetUnsigned() % static_cast<uint64_t>(high - low + 1)));
}

float SndState::GetDistanceSq(const Coord3f& position) const {
    const Coord3f way = position - listenerPosition;
    return MathLengthSq(way);
}

HSound SndPlay(const FilePath& name, uint32_t flags) {
    constexpr uint32_t NOT_ALLOWED = 0xF0001F80;
    ASSERT(!(flags & NOT_ALLOWED));
    return SndCreate(name, {.flags = flags});
}

HSound SndPlay3d(const FilePath& name, uint32_t flags, const Coord3f& position, float range) {
    constexpr uint32_t NOT_ALLOWED = 0xF0000380;
    ASSERT(!(flags & NOT_ALLOWED));
    return SndCreate(name,
                     {.flags = flags | SND_FLAG_3D | SND_FLAG_RANGE, .range = range, .position = position});
}

bool SndIsActive(const HSound& sound) { return Recall(SoundOf(sound) != nullptr); }

void SndFadeOut(const HSound& handle, uint32_t ms) {
    if (CSound* sound = SoundOf(handle)) sound->FadeOut(ms);
}

void SndDetach(const HSound& handle) {
    if (CSound* sound = SoundOf(handle)) sound->ForgetHandle();
}

void SndSetVolume(const HSound& handle, float volume) {
    ASSERT(volume >= 0);
    ASSERT(volume <= 1);
    if (CSound* sound = SoundOf(handle)) sound->SetVolume(volume);
}

bool SndSetPosition(const HSound& handle, const Coord3f& position) {
    CSound* sound = SoundOf(handle);
    return Recall(sound && sound->SetPosition(position));
}

float SndGetLevel(const HSound& handle) {
    const CSound* sound = SoundOf(handle);
    return Recall(sound ? sound->GetLevel() : 0);
}

void SndSetSoundVariable(const HSound& handle, uint32_t key, int32_t value) {
    if (CSound* sound = SoundOf(handle)) sound->SetVariable(key, value);
}

void SndStopAll(uint32_t ms) {
    SndMusicFadeAll(ms);  // before its script lets go of it, which would fade it in its own time
    SndSoundsStopAll(ms);
    SndMusicDestroyAll();
}

void SndSetVariable(uint32_t key, int32_t value) { s_state.variables[key] = value; }

int32_t SndGetVariable(uint32_t key) {
    const auto found = s_state.variables.find(key);
    return found == s_state.variables.end() ? 0 : found->second;
}

void SndRegisterScriptFunction(uint32_t key, std::function<void()> function) {
    ASSERT(function);
    s_state.functions[key] = std::move(function);
}

void SndUnregisterScriptFunction(uint32_t key) { s_state.functions.erase(key); }

void SndSetMusicContext(int32_t eventId, int32_t eventArgument) {
    SndSetVariable(SND_KEY_EVENT, eventId);
    SndSetVariable(SND_KEY_EVENT_ARGUMENT, eventArgument);
}

int32_t SndGetMusicState() { return SndGetVariable(SND_KEY_EVENT); }
void SndSetMapId(int32_t mapId) { SndSetVariable(SND_KEY_MISSION, mapId); }

uint32_t SndUpdate() {
    const CRecallScope unheard(nullptr);  // see SndCreate
    const uint32_t now = TimeGetMs();
    s_state.elapsedMs = std::min(now - s_state.nowMs, ELAPSED_MAX_MS);
    s_state.nowMs = now;
    if (!s_state.IsOn()) return now;

    SndSoundsUpdate();
    UpdateListener();
    SndReverbBeginFrame();
    SndSoundsUpdateEffects();
    SndMusicUpdate();
    UpdateFaders();
    SndCacheEvict();
    UpdateAvailability();
    s_state.device->Update(s_state.elapsedMs);
    if (s_state.device->HasFailed()) {
        LogPrintf(LOG_PLAYER, "A serious sound error occurred, turning off sound.");
        SndShutdown();
    }
    return now;
}

void SndSetListener(const Coord3f& position, const Coord3f& direction) {
    const SndQuality& quality = s_state.GetQuality();
    // Also when it stands still: which sounds have a voice depends on more than the listener.
    s_state.isListenerMoved = true;
    const bool hasMoved = s_state.GetDistanceSq(position) > quality.moveThresholdSq;
    // Turning right round counts too, so the sign matters.
    if (!hasMoved && MathDot(direction, s_state.listenerFront) >= quality.turnThreshold) return;
    s_state.listenerPosition = position;
    s_state.listenerFront = direction;
}

void SndSetTypeVolume(uint32_t type, float volume) {
    ASSERT(type < SND_NUM_TYPES);
    const int32_t db = SndVolumeToDb(std::clamp(volume, 0.0f, 1.0f));
    if (std::exchange(s_state.typeVolumes[type], db) != db) UpdateVolumes(type);
}

float SndGetTypeVolume(uint32_t type) {
    ASSERT(type < SND_NUM_TYPES);
    return std::clamp(SndDbToGain(s_state.typeVolumes[type]), 0.0f, 1.0f);
}

void SndSetMasterVolume(float scale) {
    for (CSndFader& fader : s_state.typeFaders) fader.SetScale(std::clamp(scale, 0.0f, 1.0f));
}

void SndFadeType(uint32_t type, float scale, uint32_t ms) {
    ASSERT(type < SND_NUM_TYPES);
    ASSERT(scale >= 0.0f && scale <= 1.0f);
    s_state.typeFaders[type].FadeTo(s_state.nowMs, scale, ms);
}

void SndSetQuality(int level) {
    s_state.qualityLevel = std::clamp(level, 0, static_cast<int>(std::size(s_qualities)) - 1);
    UpdateVoiceLimit();
}
int SndGetQuality() { return s_state.qualityLevel; }

void SndSetReverbEnabled(bool on) {
    s_state.isReverbOn = on || s_state.choice == SND_DEVICE_OPENAL;
    SndReverbApply();
}
bool SndGetReverbEnabled() { return s_state.isReverbOn; }

void SndSetForceStereo(bool on) {
    if (std::exchange(s_state.isForcedStereo, on) != on) Reinitialize();
}
bool SndGetForceStereo() { return s_state.isForcedStereo; }

void SndSetHardwareEnabled(bool on) {
    if (std::exchange(s_state.isHardwareOn, on) != on) Reinitialize();
}
bool SndGetHardwareEnabled() { return s_state.isHardwareOn; }

void SndSetOpenAlEnabled(bool on) {
    // A device that somebody chose for good reasons, such as silence, stays.
    if (!IsOpenAl()) return;
    const ESndDevice choice = on ? SND_DEVICE_OPENAL : SND_DEVICE_DEFAULT;
    if (std::exchange(s_state.choice, choice) == choice) return;
    SndSetReverbEnabled(on);
    Reinitialize();
}
bool SndGetOpenAlEnabled() { return s_state.choice == SND_DEVICE_OPENAL; }

void SndSetBackgroundPlay(bool on) {
    s_state.playsInBackground = on;
    UpdateVolumes();
}
bool SndGetBackgroundPlay() { return s_state.playsInBackground; }

void SndSetFocus(bool on) {
    s_state.hasFocus = on;
    UpdateVolumes();
}

void SndResetSettings() {
    const bool isNewDevice = s_state.isHardwareOn || s_state.isForcedStereo;
    s_state.playsInBackground = s_state.isHardwareOn = s_state.isForcedStereo = false;
    SndSetReverbEnabled(IsOpenAl());
    SndSetQuality(2);
    for (uint32_t type = 0; type < SND_NUM_TYPES; ++type)
        SndSetTypeVolume(static_cast<uint32_t>(type), DEFAULT_VOLUME);
    if (isNewDevice) Reinitialize();
}

void SndSetRolloff(float rolloff, float minScale, float maxScale, float defaultDistance) {
    ASSERT(rolloff >= 0);
    ASSERT(rolloff <= 10);
    s_state.params3d = {rolloff, minScale, maxScale, defaultDistance};
    s_state.isListenerDirty = true;
    s_state.device->Set3dParams(s_state.params3d);
}

void SndSetDeviceChoice(ESndDevice choice) { s_state.choice = choice; }
ESndDevice SndGetDeviceChoice() { return s_state.choice; }
void SndLoadCategories(const FilePath& path) { SndCategoriesLoad(path); }
bool SndLoadEaxPresets(const FilePath& path) { return SndReverbLoadPresets(path); }

void SndInit(uint32_t seed) {
    ASSERT(!s_state.IsOn());
    s_state.nowMs = TimeGetMs();
    s_state.random.Init(seed ? seed : TimeGetRealNs());
    s_state.listenerPosition = {0, 0, 0};
    s_state.listenerFront = {0, 1, 0};
    s_state.params3d = {};
    s_state.voiceAvailability = 1;
    SndCacheSetBudget();
    for (CSndFader& fader : s_state.typeFaders) fader.FadeTo(s_state.nowMs, 1, 0);
    if (s_state.choice == SND_DEVICE_NONE) return;
    if (const auto result = OpenDevice(); !result) {
        LogPrintf(LOG_PLAYER, "Sound failed to init: %s", result.Error());
        SndShutdown();
        return;
    }
    SndSetMusicContext(0, 0);
    SndSetMapId(0);
}

bool SndIsOn() { return Recall(s_state.IsOn()); }

void SndShutdown() {
    s_state.functions.clear();
    s_state.variables.clear();
    SndSoundsDestroyAll();
    SndMusicDestroyAll();
    SndCacheClear();
    CloseDevice();
    SndReverbClear();
    SndCategoriesClear();
}

void SndSetSightTest(SndSightTest test) { s_state.sightTest = std::move(test); }

uint32_t SndGetPerfValue(int kind) {
    const auto isStreaming = [](const CSound& sound) { return sound.HasVoice() && sound.IsStreaming(); };
    switch (kind) {
        case SND_PERF_VOICES:
            return SndSoundsCount(
                [](const CSound& sound) { return sound.HasVoice() && !sound.IsStreaming(); });
        case SND_PERF_STREAMS: return SndSoundsCount(isStreaming) + SndMusicGetStreams();
        case SND_PERF_SCRIPTS: return SndSoundsCount([](const CSound& sound) { return sound.IsScripted(); });
        case SND_PERF_CACHE_BYTES: return SndCacheGetBytes();
        case SND_PERF_DECODES: return SndDecodeGetRunning();
        default: return 0;
    }
}

int SndGetMusicPluginState() { return Recall(SndPluginGetStatus()); }
