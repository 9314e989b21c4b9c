// Sounds and music. A name is a sound file or a sound script, which plays others; it may be an archive file
// that isn't there yet. Everything runs on the interactive thread, and does nothing while sound is off.
//
//     SndPlay(CLICK_SOUND, SND_TYPE_INTERFACE | SND_FLAG_NO_HANDLE);
//     m_fire = SndPlay3d(FIRE_SOUND, SND_TYPE_EFFECT | SND_FLAG_LOOPING, position);   // until m_fire goes
#pragma once

#include <functional>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Handle.h"

// A sound's flags hold its type in their low bits. Each type has its volume in the options.
enum ESndFlags : uint32_t {
    SND_TYPE_CATEGORY = 0,  // as the sound's category says; when that says none either, the background's
    SND_TYPE_EFFECT = 1,
    SND_TYPE_INTERFACE = 2,
    SND_TYPE_MUSIC = 3,
    SND_TYPE_DIALOG = 4,
    SND_FLAG_TYPE = 0xF,
    SND_FLAG_LOOPING = 0x10,
    SND_FLAG_UNIQUE = 0x20,     // not when a sound of this name plays already
    SND_FLAG_NO_HANDLE = 0x40,  // plays to its end by itself; not for loops
    SND_FLAG_KEEP_VOLUME = 0x80,
    SND_FLAG_PAN = 0x100,
    SND_FLAG_PITCH = 0x200,
    SND_FLAG_3D = 0x400,
    SND_FLAG_3D_FOLLOW = 0x800,  // SndSetPosition moves it
    SND_FLAG_RANGE = 0x1000,
    SND_FLAG_PRIORITY = 0x2000,
    SND_FLAG_TIMED = 0x4000,  // for a duration instead of to its end
    // In the flags of music: what comes next waits for its end instead of fading it out.
    SND_FLAG_UNINTERRUPTED = 0x8000,
    SND_FLAG_LEVEL = 0x10000,  // SndGetLevel tells its loudness
    SND_FLAG_CATEGORY = 0x40000,
    SND_FLAG_VOLUME_ENV = 0x80000,
    SND_FLAG_PITCH_ENV = 0x100000,
    SND_FLAG_PAN_ENV = 0x200000,
    SND_FLAG_NO_PLUGIN = 0x10000000,
    SND_FLAG_COUNTED = 0x20000000,
    SND_FLAG_STREAMING = 0x40000000,
    SND_FLAG_ORPHAN = 0x80000000,
};

constexpr uint32_t SND_NUM_TYPES = 5;

class CSoundHandle;
// When the last handle of a loop or a script goes, the sound ends; others play to their end.
using HSound = THandle<CSoundHandle>;

HSound SndPlay(const FilePath& name, uint32_t flags);
// The sound has its full volume up to 0.3 times its range, and can be heard up to 40 times. A range of 0 is
// the usual one (see SndSetRolloff).
HSound SndPlay3d(const FilePath& name, uint32_t flags, const Coord3f& position, float range = 0);

bool SndIsActive(const HSound& sound);
void SndFadeOut(const HSound& sound, uint32_t ms);  // and ends it
void SndDetach(const HSound& sound);                // it plays on, whatever becomes of the handle
void SndSetVolume(const HSound& sound, float volume);
bool SndSetPosition(const HSound& sound, const Coord3f& position);  // false once it has ended
float SndGetLevel(const HSound& sound);                             // 0 to 0.4; moves lips
void SndStopAll(uint32_t ms);

// Scripts know names by a number, which seven lower-case letters make.
constexpr uint32_t SndKeyFromName(std::string_view name) {
    // The digit of each letter from a to z; some share one.
    constexpr uint8_t digits[26] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  9,  10, 11,
                                    12, 13, 14, 15, 16, 17, 18, 19, 15, 20, 21, 22, 21};
    uint32_t key = 0, place = 1;
    for (const char c : name.substr(0, 7)) {
        if (c < 'a' || c > 'z') continue;
        key += digits[c - 'a'] * place;
        place *= 23;
    }
    return key + 0x30000000;
}

// Variables that every script can read, and functions that it can call.
void SndSetVariable(uint32_t key, int32_t value);
int32_t SndGetVariable(uint32_t key);  // 0 when it was never set
void SndSetSoundVariable(const HSound& sound, uint32_t key, int32_t value);
void SndRegisterScriptFunction(uint32_t key, std::function<void()> function);
void SndUnregisterScriptFunction(uint32_t key);
// What goes on in the world, from which scripts choose the music.
void SndSetMusicContext(int32_t eventId, int32_t eventArgument);
int32_t SndGetMusicState();
void SndSetMapId(int32_t mapId);

// Once a frame. Returns its time.
uint32_t SndUpdate();
void SndSetListener(const Coord3f& position, const Coord3f& direction);

// Settings of the player. Volumes go from 0 to 1.
void SndSetTypeVolume(uint32_t type, float volume);
float SndGetTypeVolume(uint32_t type);
void SndSetMasterVolume(float scale);
void SndFadeType(uint32_t type, float scale, uint32_t ms);
void SndSetQuality(int level);  // 0 to 4
int SndGetQuality();
void SndSetReverbEnabled(bool on);
bool SndGetReverbEnabled();
void SndSetForceStereo(bool on);
bool SndGetForceStereo();
void SndSetHardwareEnabled(bool on);
bool SndGetHardwareEnabled();
void SndSetOpenAlEnabled(bool on);
bool SndGetOpenAlEnabled();
void SndSetBackgroundPlay(bool on);  // sounds go on while the window hasn't the focus
bool SndGetBackgroundPlay();
void SndSetFocus(bool on);
void SndResetSettings();
void SndSetRolloff(float rolloff, float minScale, float maxScale, float defaultDistance);

// Start and end

enum ESndDevice : uint8_t {
    SND_DEVICE_DEFAULT,
    SND_DEVICE_FMOD,
    SND_DEVICE_DIRECT_SOUND,
    SND_DEVICE_MUTE,  // everything runs, nothing is heard
    SND_DEVICE_NONE,
    SND_DEVICE_OPENAL,
};
void SndSetDeviceChoice(ESndDevice choice);  // before SndInit
ESndDevice SndGetDeviceChoice();
void SndLoadCategories(const FilePath& path);
bool SndLoadEaxPresets(const FilePath& path);
void SndInit(uint32_t seed = 0);
bool SndIsOn();  // false, too, when the device couldn't be opened
void SndShutdown();

// How far along the way from the listener to a sound the first wall stands, as a part of it; 1 when there is
// none. The map answers when it has one loaded.
using SndSightTest = std::function<float(const Coord3f& from, const Coord3f& to)>;
void SndSetSightTest(SndSightTest test);

enum ESndPerf { SND_PERF_VOICES, SND_PERF_STREAMS, SND_PERF_SCRIPTS, SND_PERF_CACHE_BYTES, SND_PERF_DECODES };
uint32_t SndGetPerfValue(int kind);
int SndGetMusicPluginState();  // 0 none, 1 not loaded, 2 loaded, 3 playing
