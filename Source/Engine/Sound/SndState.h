// What the parts of the sound module share. All of it belongs to the interactive thread.
#pragma once

#include <unordered_map>

#include "Base/Rtl/Random.h"
#include "Engine/Sound/SndDevice.h"
#include "Engine/Sound/SndReverbProps.h"
#include "Engine/Sound/SndVolume.h"

struct SndQuality {
    int maxVoices;
    uint32_t decodeLimit;   // whole files in work at once
    uint32_t decodeFrames;  // decoded before other tasks get their turn
    uint32_t faderPeriodMs;
    uint32_t listenerPeriodMs;
    float moveThresholdSq;  // how far things move before the device is told
    float turnThreshold;    // cosine
};

enum ESndHardwareMode { SND_HARDWARE, SND_HARDWARE_FEW, SND_HARDWARE_NONE };

struct SndState {
    ISndDevice* device = &SndDeviceGetNull();
    ESndDevice choice = SND_DEVICE_DEFAULT;
    int qualityLevel = 2;
    ESndHardwareMode hardwareMode = SND_HARDWARE_NONE;
    int voiceLimit = 32;

    int32_t typeVolumes[SND_NUM_TYPES] = {};
    CSndFader typeFaders[SND_NUM_TYPES];
    CSndFader sendFader;  // caps what walls let through

    bool isReverbOn = true;
    bool isHardwareOn = false;
    bool isForcedStereo = false;
    bool playsInBackground = false;
    bool hasFocus = true;

    Coord3f listenerPosition = {0, 0, 0};
    Coord3f listenerFront = {0, 1, 0};
    bool isListenerMoved = true;  // or told where it stands
    bool isListenerDirty = true;  // what it hears is looked at anew
    Snd3dParams params3d;
    SndReverbProps environment;
    SndSightTest sightTest;

    uint32_t nowMs = 0;
    uint32_t elapsedMs = 0;       // of the frame, at most 200
    float voiceAvailability = 1;  // smoothed part of the voices that are free

    std::unordered_map<uint32_t, int32_t> variables;
    std::unordered_map<uint32_t, std::function<void()>> functions;
    CContextRandom random;

    bool IsOn() const { return device != &SndDeviceGetNull(); }
    const SndQuality& GetQuality() const;
    int32_t GetTypeVolume(uint32_t type) const { return typeVolumes[type] + typeFaders[type].GetDb(); }
    // A number from `a` to `b`, both included, in either order.
    int32_t GetRandom(int32_t a, int32_t b);
    float GetDistanceSq(const Coord3f& position) const;
};
SndState& SndGetState();

constexpr uint32_t SND_KEY_EVENT = SndKeyFromName("eventid");
constexpr uint32_t SND_KEY_EVENT_ARGUMENT = SndKeyFromName("evtparm");
constexpr uint32_t SND_KEY_MISSION = SndKeyFromName("mission");
