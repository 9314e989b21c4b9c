// The polyphase filter bank: from 32 subbands to samples. Four time slots lie side by side.
#pragma once

#include <cstddef>
#include <cstdint>

#include "Engine/Sound/Mp3/Mp3Hybrid.h"

constexpr int MP3_HISTORY = 16;  // slots that the window looks back, rounded up
constexpr int MP3_FRAME_SLOTS = 2 * MP3_SLOTS;
constexpr int MP3_COLUMNS = MP3_HISTORY + MP3_FRAME_SLOTS + 4;  // a frame may be written four slots at a time

// One channel: a row for each subband, with the slots before the frame in its first columns.
struct alignas(16) Mp3Synthesis {
    float rows[MP3_SUBBANDS][MP3_COLUMNS];

    // Where the hybrid filter bank writes a granule, with MP3_COLUMNS as stride.
    float* GranuleStart(int granule) { return rows[0] + MP3_HISTORY + granule * MP3_SLOTS; }
};

// Turns `slots` slots of one or two channels into interleaved samples, 32 in a slot for each channel.
void Mp3SynthesisRun(Mp3Synthesis* channels, int channelCount, int slots, int16_t* samples);
