// Reverb, for the room in which the listener is: early reflections, and a dense tail from eight delay lines
// that feed each other.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "Base/Rtl/Array.h"

struct AudioReverbProps {
    float gain = 0;      // of the whole reverb; 0 turns it off
    float gainHigh = 1;  // of high frequencies
    float decaySeconds = 1.49f;
    float decayHighRatio = 0.83f;
    float reflections = 0.05f;  // gain of the early reflections
    float reflectionsDelay = 0.007f;
    float tail = 1.26f;  // gain of the late reverb
    float tailDelay = 0.011f;
    float diffusion = 1;

    bool operator==(const AudioReverbProps&) const = default;
};

class AudioReverb {
public:
    explicit AudioReverb(uint32_t rate);

    void SetProps(const AudioReverbProps& props);
    // Adds the reverb of `send` to both channels.
    void Process(std::span<const float> send, std::span<float> left, std::span<float> right);

private:
    static constexpr size_t LINES = 8;

    struct Line {
        TArray<float> samples;
        size_t at = 0;
        float damped = 0;
        float feedback = 0;
    };

    // Positions at which the input is read again: four early reflections, and the tail.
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
    float m_change = 1;  // from 0 to 1 while the new taps replace the old ones
    float m_gain = 0;    // follows the properties
    float m_highCut = 0;
    float m_highState = 0;
    float m_damping = 0;
    std::array<Line, LINES> m_lines;
    size_t m_silentFrames = 0;
};
