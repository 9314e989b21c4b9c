// Sound synthesis: builds a mono clip from layers, and encodes it as a sound file for the client. All files
// are equally loud, and the categories tell what stands above what: see SoundSettings.cpp.
//
//     CSynth knock(0.3f);
//     knock.AddTone({.envelope = {.decay = 0.05f}, .frequency = 190, .partials = SYNTH_WOOD});
//     knock.AddNoise({.envelope = {.decay = 0.01f, .gain = 0.4f}, .frequency = 2500});
//     return knock.AddRoom(0.2f, 0.15f).Encode();
//
// Times are seconds and frequencies hertz.
#pragma once

#include <span>

#include "Base/Rtl/Array.h"

constexpr uint32_t SYNTH_RATE = 44'100;

// Rises, holds, and falls exponentially. `decay` is the time of falling to about a third.
struct SynthEnvelope {
    float start = 0;
    float attack = 0.002f;
    float hold = 0;
    float decay = 0.1f;
    float gain = 1;

    float At(float time) const;
};

// A frequency at which a body resonates, relative to its lowest one.
struct SynthPartial {
    float ratio, gain;
};
inline constexpr SynthPartial SYNTH_PURE[] = {{1, 1}};
inline constexpr SynthPartial SYNTH_STRING[] = {{1, 1},     {2, 0.55f}, {3, 0.32f},
                                                {4, 0.18f}, {5, 0.1f},  {6, 0.05f}};
inline constexpr SynthPartial SYNTH_WOOD[] = {{1, 1}, {2.57f, 0.5f}, {4.64f, 0.28f}, {6.98f, 0.12f}};
inline constexpr SynthPartial SYNTH_METAL[] = {
    {1, 0.7f}, {2.76f, 1}, {5.4f, 0.6f}, {8.93f, 0.4f}, {13.3f, 0.2f}};

// A struck or plucked body. High partials fade first.
struct SynthTone {
    SynthEnvelope envelope{};
    float frequency = 440;
    float glide = 0;  // octaves a second
    std::span<const SynthPartial> partials = SYNTH_PURE;
};

// Noise through a band-pass filter: wind, hiss, a swing, the first moment of a blow.
struct SynthNoise {
    SynthEnvelope envelope{};
    float frequency = 1000;
    float glide = 0;
    float resonance = 0.7f;  // higher is narrower
    uint32_t seed = 1;
};

class CSynth {
public:
    explicit CSynth(float seconds);

    std::span<float> GetSamples() { return m_samples; }

    CSynth& AddTone(const SynthTone& tone);
    CSynth& AddNoise(const SynthNoise& noise);
    // Adds reverberation that falls to a thousandth in `decay` seconds.
    CSynth& AddRoom(float decay, float gain);
    // Fades the last seconds into the first and cuts them off, so that the clip loops without a seam.
    CSynth& MakeLoop(float overlap);

    ByteArray Encode() const;

private:
    TArray<float> m_samples;
    bool m_isLoop = false;
};

// Returns an MP3 file with one or two channels, after a header for trimming the codec's silence.
ByteArray SynthEncode(std::span<const TArray<float>> channels, bool isLoop);
