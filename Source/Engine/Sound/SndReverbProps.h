// The room around the listener, and what reaches a voice's listener of it. Levels are hundredths of decibels,
// times seconds.
#pragma once

#include <cstdint>

#include "Base/Rtl/Coord.h"

struct SndReverbProps {
    int32_t roomEffect = -1000;
    int32_t roomEffectHf = -100;
    int32_t roomEffectLf = 0;
    float roomRolloffFactor = 0;
    float decayTime = 1.49f;
    float decayHfRatio = 0.83f;
    float decayLfRatio = 1;
    int32_t reflections = -2602;
    float reflectionsDelay = 0.007f;
    Coord3f reflectionsPan = {0, 0, 0};
    float echoTime = 0.25f;
    float echoDepth = 0;
    float modulationTime = 0.25f;
    float modulationDepth = 0;
    int32_t reverb = 200;
    float reverbDelay = 0.011f;
    Coord3f reverbPan = {0, 0, 0};
    float environmentDiffusion = 0;
    float airAbsorptionHf = -5;

    bool operator==(const SndReverbProps&) const = default;
};

constexpr int32_t SND_ROOM_SEND_MAX = 1000;

struct SndReverbSend {
    int32_t room = 0;
    int32_t roomHf = 0;
    int32_t occlusion = 0;  // of high sounds; of low ones, the part that the ratio tells
    float occlusionLfRatio = 0.25f;

    bool operator==(const SndReverbSend&) const = default;
};
