// Reverb, the room that a listener is in: early reflections and a dense tail out of eight delay lines that
// feed each other.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "Base/Rtl/Array.h"

struct AudioReverbProps {
    float gain = 0;      // of all of it; 0 is off
    float gainHigh = 1;  // what the room leaves of high sounds
    float decaySeconds = 1.49f;
    float decayHighRatio = 0.83f;
    float reflections = 0.05f;  // gain of the early ones
    float reflectionsDelay = 0.007f;
    float tail = 1.26f;  // gain of the late ones
    float tailDelay = 0.011f;
    float diffusion = 1;

    bool operator==(const AudioReverbProps&) const = default;
};

class AudioReverb {
public:
    explicit AudioReverb(uint32_t rate);

    void SetProps(const AudioReverbProps& props);
    // Adds the room's answer to both sides.
    void Process(std::span<const float> send, std::span<float> left, std::span<float> right);

private:
    static constexpr size_t LINES = 8;

    struct Line {
        TArray<float> samples;
        size_t at = 0;
        float damped = 0;
        float feedback = 0;
    };

    // Where the room's input is read again: four early reflections, then the tail.
    struct Tap {
        size_t delay = 0;
        float gain = 0;
    };
    using Taps = std::array<Tap, 5>;

    float Read(const Tap& tap) const {
        return m_input.data()[(m_inputAt - tap.delay) & (m_input.Count() - 1)] * tap.gain;
    }

    const float m_rate;
    AudioReverbProps m_props;
    TArray<float> m_input;  // a ring; its length is a power of two
    size_t m_inputAt = 0;
    Taps m_taps, m_oldTaps;
    float m_change = 1;  // from 0 to 1 as the new taps take over
    float m_gain = 0;    // follows the properties
    float m_highCut = 0;
    float m_highState = 0;
    float m_damping = 0;
    std::array<Line, LINES> m_lines;
    size_t m_silentFrames = 0;
};
