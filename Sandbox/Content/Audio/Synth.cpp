#include "Sandbox/Content/Audio/Synth.h"

#include <lame/lame.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <mutex>
#include <random>

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Audio/Loudness.h"

namespace {

constexpr float RATE = SYNTH_RATE;
constexpr float HIGHEST_FREQUENCY = 16'000;
constexpr float INAUDIBLE_DECAYS = 9;
constexpr float END_FADE_SECONDS = 0.005f;
constexpr size_t LOOP_MARGIN = 2304;  // two frames of the codec

size_t ToSamples(float seconds) { return static_cast<size_t>(seconds * RATE); }

// Calls `function`(sample, seconds since the start) while the envelope is audible.
template <class Function>
void ForAudible(std::span<float> samples, const SynthEnvelope& envelope, Function&& function) {
    const float length = envelope.attack + envelope.hold + envelope.decay * INAUDIBLE_DECAYS;
    const size_t first = ToSamples(envelope.start), end = std::min(first + ToSamples(length), samples.size());
    for (size_t i = first; i < end; ++i) function(samples[i], static_cast<float>(i - first) / RATE);
}

float Glide(float frequency, float glide, float time) { return frequency * std::exp2(glide * time); }

struct Mp3 {
    ByteArray frames;
    uint32_t decodedSamples;
    uint32_t delaySamples;
};

Mp3 EncodeMp3(std::span<const TArray<float>> channels) {
    constexpr int DECODER_DELAY = 529, RESERVE_BYTES = 16'384;
    constexpr float QUALITY = 7;  // 0 is the best, and 9 the smallest
    // The encoder fills shared tables when it starts, always with the same values.
    static std::mutex s_mutex;
    std::unique_lock lock(s_mutex);
    const std::unique_ptr<lame_global_flags, decltype(&lame_close)> encoder(lame_init(), lame_close);
    lame_t lame = encoder.get();
    lame_set_in_samplerate(lame, SYNTH_RATE);
    lame_set_out_samplerate(lame, SYNTH_RATE);
    lame_set_num_channels(lame, static_cast<int>(channels.size()));
    lame_set_mode(lame, channels.size() > 1 ? JOINT_STEREO : MONO);
    lame_set_VBR(lame, vbr_mtrh);
    lame_set_VBR_quality(lame, QUALITY);
    lame_set_bWriteVbrTag(lame, 0);
    lame_set_scale(lame, 1);
    lame_init_params(lame);
    lock.unlock();

    const size_t count = channels[0].Count();
    ByteArray frames;
    frames.SetCountRaw(count * 2 + RESERVE_BYTES);
    auto* out = reinterpret_cast<unsigned char*>(frames.data());
    const auto room = static_cast<int>(frames.Count());
    int size = lame_encode_buffer_ieee_float(lame, channels.front().data(), channels.back().data(),
                                             static_cast<int>(count), out, room);
    size += lame_encode_flush(lame, out + size, room - size);
    frames.SetCount(static_cast<size_t>(size));
    return {std::move(frames), static_cast<uint32_t>(lame_get_frameNum(lame) * lame_get_framesize(lame)),
            static_cast<uint32_t>(lame_get_encoder_delay(lame) + DECODER_DELAY)};
}

}  // namespace

float SynthEnvelope::At(float time) const {
    if (time < attack) return gain * time / attack;
    return gain * std::exp(-std::max(time - attack - hold, 0.0f) / decay);
}

CSynth::CSynth(float seconds) { m_samples.SetCount(ToSamples(seconds)); }

CSynth& CSynth::AddTone(const SynthTone& tone) {
    for (const SynthPartial& partial : tone.partials) {
        SynthEnvelope envelope = tone.envelope;
        envelope.decay /= std::sqrt(partial.ratio);
        envelope.gain *= partial.gain;
        float turns = 0;
        ForAudible(m_samples, envelope, [&](float& sample, float time) {
            const float frequency = Glide(tone.frequency * partial.ratio, tone.glide, time);
            if (frequency < HIGHEST_FREQUENCY) sample += std::sin(2 * MATH_PI * turns) * envelope.At(time);
            turns = std::fmod(turns + frequency / RATE, 1.0f);
        });
    }
    return *this;
}

// The filter is a state-variable one with trapezoidal integrators, which stays stable while its frequency
// moves.
CSynth& CSynth::AddNoise(const SynthNoise& noise) {
    std::mt19937 random(noise.seed);
    float bandState = 0, lowState = 0;
    ForAudible(m_samples, noise.envelope, [&](float& sample, float time) {
        const float frequency = std::min(Glide(noise.frequency, noise.glide, time), HIGHEST_FREQUENCY);
        const float warped = std::tan(MATH_PI * frequency / RATE), damping = 1 / noise.resonance;
        const float white = static_cast<float>(static_cast<int32_t>(random())) / 0x80000000u;
        const float band = (bandState + warped * (white - lowState)) / (1 + warped * (warped + damping));
        bandState = 2 * band - bandState;
        lowState += 2 * warped * band;
        // Makes narrow bands as loud as wide ones.
        sample += band * std::sqrt(damping / warped) * noise.envelope.At(time);
    });
    return *this;
}

// Parallel comb filters, whose delays have no common factor.
CSynth& CSynth::AddRoom(float decay, float gain) {
    constexpr size_t DELAYS[] = {881, 1087, 1277, 1487, 1699, 1931};
    constexpr float DULLING = 0.35f;
    const TArray<float> dry = m_samples;
    for (const size_t delay : DELAYS) {
        const float feedback = std::pow(0.001f, static_cast<float>(delay) / RATE / decay);
        TArray<float> line = dry;
        float echo = 0;
        for (size_t i = delay; i < line.Count(); ++i) {
            echo = line[i - delay] * feedback * (1 - DULLING) + echo * DULLING;
            line[i] += echo;
            m_samples[i] += echo * gain;
        }
    }
    return *this;
}

CSynth& CSynth::MakeLoop(float overlap) {
    const size_t count = ToSamples(overlap), end = m_samples.Count() - count;
    ASSERT(count * 2 <= m_samples.Count());
    for (size_t i = 0; i < count; ++i) {
        const float angle = MATH_PI / 2 * static_cast<float>(i) / static_cast<float>(count);
        m_samples[i] = m_samples[i] * std::sin(angle) + m_samples[end + i] * std::cos(angle);
    }
    m_samples.SetCount(end);
    m_isLoop = true;
    return *this;
}

ByteArray CSynth::Encode() const { return SynthEncode({&m_samples, 1}, m_isLoop); }

ByteArray SynthEncode(std::span<const TArray<float>> channels, bool isLoop) {
    constexpr float LOUDNESS_LUFS = -20, PEAK_MAX = 0.9f, INAUDIBLE = 0.0005f;
    float peak = 1e-6f;
    for (const TArray<float>& channel : channels)
        for (const float sample : channel) peak = std::max(peak, std::abs(sample));
    const float gain = std::min(std::pow(10.0f, (LOUDNESS_LUFS - LoudnessMeasure(channels, SYNTH_RATE)) / 20),
                                PEAK_MAX / peak);

    size_t count = channels[0].Count();
    const auto isSilent = [&](const TArray<float>& channel) {
        return std::abs(channel[count - 1]) < INAUDIBLE * peak;
    };
    while (!isLoop && count > 1 && std::ranges::all_of(channels, isSilent)) --count;

    // A loop is encoded with what comes before and after it, so that the seam sounds like any other place.
    const size_t margin = isLoop ? std::min<size_t>(LOOP_MARGIN, count) : 0;
    TArray<float> wholes[2];
    for (size_t i = 0; i < channels.size(); ++i) {
        const auto samples = std::span(channels[i]).first(count);
        TArray<float>& whole = wholes[i];
        whole.Append(samples.last(margin));
        whole.Append(samples);
        whole.Append(samples.first(margin));
        for (float& sample : whole) sample *= gain;
        // A clip that is cut off would click.
        const size_t fade = isLoop ? 0 : std::min(ToSamples(END_FADE_SECONDS), count);
        for (size_t left = 0; left < fade; ++left)
            whole[count - 1 - left] *= static_cast<float>(left) / static_cast<float>(fade);
    }
    const Mp3 mp3 = EncodeMp3(std::span(wholes).first(channels.size()));
    const size_t start = mp3.delaySamples + margin;
    ByteWriter file;
    file.Write(std::array{'H', 'M', 'P'});
    for (const size_t skipped : {start, mp3.decodedSamples - start - count})
        file.Write(static_cast<uint32_t>(skipped * channels.size()));
    file.WriteBytes(mp3.frames);
    return file.Take();
}
