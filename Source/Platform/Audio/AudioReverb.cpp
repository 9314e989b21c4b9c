#include "Platform/Audio/AudioReverb.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

// In seconds. The lengths have no common divisor, so that echoes never coincide.
constexpr float s_lineSeconds[8] = {0.0297f, 0.0331f, 0.0371f, 0.0411f, 0.0437f, 0.0477f, 0.0523f, 0.0571f};
constexpr float s_reflections[4] = {0, 0.0061f, 0.0113f, 0.0179f};
constexpr float LONGEST_DELAY = 1.4f;  // the sum of both maximum delays and the last reflection
constexpr float HIGH_HZ = 5000;
constexpr float GLIDE_SECONDS = 0.02f;  // from one room to the next, to avoid clicks

}  // namespace

AudioReverb::AudioReverb(uint32_t rate) : m_rate(static_cast<float>(rate)) {
    m_input.SetCount(std::bit_ceil(static_cast<size_t>(LONGEST_DELAY * m_rate)));
    for (size_t i = 0; i < LINES; ++i)
        m_lines[i].samples.SetCount(static_cast<size_t>(s_lineSeconds[i] * m_rate));
    SetProps({});
}

void AudioReverb::SetProps(const AudioReverbProps& props) {
    m_props = props;
    m_oldTaps = m_taps;
    m_change = 0;
    for (size_t i = 0; i < 4; ++i)
        m_taps[i] = {static_cast<size_t>((props.reflectionsDelay + s_reflections[i]) * m_rate),
                     props.reflections};
    m_taps[4] = {static_cast<size_t>((props.reflectionsDelay + props.tailDelay) * m_rate),
                 props.tail * 0.35f};
    // One-pole low-pass filters that let through gainHigh, and the share of high frequencies that remains
    // after each pass.
    const float pole = std::exp(-2 * 3.14159265f * HIGH_HZ / m_rate);
    m_highCut = pole * (1 - props.gainHigh);
    for (Line& line : m_lines) {
        const float seconds = static_cast<float>(line.samples.Count()) / m_rate;
        line.feedback = std::pow(10.0f, -3 * seconds / props.decaySeconds);
    }
    const float lineSeconds = s_lineSeconds[LINES / 2];
    const float high =
        std::pow(10.0f, -3 * lineSeconds * (1 / props.decayHighRatio - 1) / props.decaySeconds);
    m_damping = std::fmin(std::fmax(1 - high, 0.0f), 0.95f) * (1 - pole * 0.5f);
}

void AudioReverb::Process(std::span<const float> send, std::span<float> left, std::span<float> right) {
    bool isSilent = m_props.gain == 0;
    if (!isSilent) isSilent = std::all_of(send.begin(), send.end(), [](float sample) { return sample == 0; });
    m_silentFrames = isSilent ? m_silentFrames + send.size() : 0;
    // After the delays and one and a half decay times, the reverb is inaudible.
    const bool isOver =
        static_cast<float>(m_silentFrames) > (m_props.decaySeconds * 1.5f + LONGEST_DELAY) * m_rate;
    if (isOver) {
        for (size_t i = 0; i < send.size(); ++i) m_input[++m_inputAt & (m_input.Count() - 1)] = 0;
        return;
    }

    float* input = m_input.data();
    const size_t mask = m_input.Count() - 1;
    const float glide = 1 / (GLIDE_SECONDS * m_rate);
    for (size_t i = 0; i < send.size(); ++i) {
        m_highState += (send[i] - m_highState) * (1 - m_highCut);
        m_gain += (m_props.gain - m_gain) * glide;
        input[++m_inputAt & mask] = m_highState * m_gain;

        float taps[5];
        for (size_t k = 0; k < 5; ++k) taps[k] = Read(m_taps[k]);
        if (m_change < 1) {
            for (size_t k = 0; k < 5; ++k) taps[k] += (Read(m_oldTaps[k]) - taps[k]) * (1 - m_change);
            m_change += glide;
        }

        float out[LINES], sum = 0;
        for (size_t k = 0; k < LINES; ++k) {
            Line& line = m_lines[k];
            line.damped += (line.samples.data()[line.at] * line.feedback - line.damped) * (1 - m_damping);
            out[k] = line.damped;
            sum += out[k];
        }
        // Mixes the lines with a Householder reflection, which keeps the total energy.
        const float mean = sum * (2.0f / LINES) * m_props.diffusion;
        for (size_t k = 0; k < LINES; ++k) {
            Line& line = m_lines[k];
            line.samples.data()[line.at] = taps[4] * (k & 1 ? 1.0f : -1.0f) + out[(k + 1) % LINES] - mean;
            if (++line.at == line.samples.Count()) line.at = 0;
        }
        left[i] += taps[0] + taps[2] + (out[0] - out[2] + out[4] - out[6]) * 0.5f;
        right[i] += taps[1] + taps[3] + (out[1] - out[3] + out[5] - out[7]) * 0.5f;
    }
}
