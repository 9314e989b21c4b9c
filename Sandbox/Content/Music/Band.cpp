#include "Sandbox/Content/Music/Band.h"

#include <algorithm>
#include <cmath>

#include "Base/Rtl/Math.h"
#include "Platform/Audio/AudioReverb.h"
#include "Sandbox/Content/Audio/Synth.h"

namespace {

constexpr float RATE = SYNTH_RATE, TURN = 2 * MATH_PI;

constexpr float FLUTE[] = {1, 0.42f, 0.2f, 0.09f, 0.05f, 0.025f},
                REED[] = {0.6f, 0.19f, 0.55f, 0.15f, 0.3f, 0.09f, 0.17f, 0.05f, 0.09f, 0.03f, 0.04f},
                HORN[] = {0.63f, 0.56f, 0.38f, 0.25f, 0.15f, 0.09f, 0.06f, 0.03f, 0.02f};

float GetFrequency(int pitch) { return 440 * std::exp2(float(pitch - 69) / 12); }

float Smooth(float share) {
    share = std::clamp(share, 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

// One sample of a saw-tooth wave, with its edge rounded so that it has no false partials.
float Saw(float phase, float step) {
    float sample = 2 * phase - 1;
    if (phase < step) {
        const float t = phase / step;
        sample -= 2 * t - t * t - 1;
    } else if (phase > 1 - step) {
        const float t = (phase - 1) / step;
        sample -= t * t + 2 * t + 1;
    }
    return sample;
}

}  // namespace

CBand::CBand(float seconds) {
    constexpr float RINGING_SECONDS = 5;
    m_random.Init(7);
    for (TArray<float>* channel : {&m_left, &m_right})
        channel->SetCount(static_cast<size_t>((seconds + RINGING_SECONDS) * RATE));
}

template <class Next>
void CBand::Mix(float start, float seconds, float pan, Next&& next) {
    const float angle = MATH_PI / 4 * (1 + pan), left = std::cos(angle), right = std::sin(angle);
    const auto first = static_cast<size_t>(std::max(start, 0.0f) * RATE);
    const size_t end = std::min(first + static_cast<size_t>(seconds * RATE), m_left.Count());
    for (size_t i = first; i < end; ++i) {
        const float sample = next(static_cast<float>(i - first) / RATE);
        m_left.data()[i] += sample * left;
        m_right.data()[i] += sample * right;
    }
}

// A plucked string after Karplus and Strong: a wave that goes round in a delay line, and loses its high
// partials first. `dullness` is how many decibels a second those at 3 kHz lose.
void CBand::Pluck(const MusicTone& tone, float ringSeconds, float dullness) {
    constexpr float PLACE = 0.15f, SOFTNESS = 0.6f, NOISE = 0.12f, RELEASE = 0.09f;
    const float frequency = GetFrequency(tone.pitch), period = RATE / frequency;
    const float damping = 0.5f - std::sqrt(0.25f - std::min(dullness / (0.78f * frequency), 0.25f));
    const auto length = static_cast<size_t>(period - damping - 0.1f);
    const float rest = period - damping - static_cast<float>(length), tuning = (1 - rest) / (1 + rest);
    const float kept = std::pow(0.001f, 1 / (frequency * ringSeconds));

    // A finger pulls the string away at one place, and lets go.
    TArray<float> string;
    string.SetCount(length);
    const float finger = PLACE * static_cast<float>(length);
    for (float soft = 0; const int round : {0, 1})
        for (size_t i = 0; i < length; ++i) {
            const float pulled = (static_cast<float>(i) < finger) - PLACE;
            soft += SOFTNESS * (pulled + round * NOISE * (2 * m_random.GetFloat() - 1) - soft);
            string[i] = soft;
        }

    size_t at = 0;
    float last = 0, in = 0, out = 0;
    Mix(tone.start, tone.seconds + 5 * RELEASE, tone.pan, [&](float time) {
        float& sample = string.data()[at];
        const float heard = sample, damped = kept * ((1 - damping) * heard + damping * last);
        last = heard;
        out = tuning * (damped - out) + in;
        in = damped;
        sample = out;
        if (++at == length) at = 0;
        return tone.gain * heard * (time < tone.seconds ? 1 : std::exp((tone.seconds - time) / RELEASE));
    });
}

// Partials, and a breath that is strongest at the start.
void CBand::Blow(const MusicTone& tone, std::span<const float> partials, float breath) {
    constexpr float ATTACK = 0.06f, RELEASE = 0.1f, VIBRATO_HERTZ = 5.1f, VIBRATO_AFTER = 0.25f;
    const float frequency = GetFrequency(tone.pitch);
    float phase = 0, air = 0, breeze = 0, wind = 0;
    Mix(tone.start, tone.seconds + RELEASE, tone.pan, [&](float time) {
        const float vibrato = Smooth((time - VIBRATO_AFTER) / 0.4f) * std::sin(TURN * VIBRATO_HERTZ * time);
        phase += frequency * (1 + 0.005f * vibrato) / RATE;
        phase -= std::floor(phase);
        // All partials from one sine and cosine.
        float before = 0, now = std::sin(TURN * phase), sum = 0;
        const float twice = 2 * std::cos(TURN * phase);
        for (const float partial : partials) {
            sum += partial * now;
            before = std::exchange(now, twice * now - before);
        }
        // Noise between 400 and 3000 Hz.
        air += 0.35f * (2 * m_random.GetFloat() - 1 - air);
        breeze += 0.35f * (air - breeze);
        wind += 0.06f * (breeze - wind);
        const float body = Smooth(time / ATTACK) * Smooth((tone.seconds + RELEASE - time) / RELEASE) *
                           (0.85f + 0.15f * Smooth(time / tone.seconds) + 0.06f * vibrato);
        const float chiff = 1 + 3 * std::exp(-time / 0.03f);
        return 0.3f * tone.gain * body * (sum + breath * chiff * (breeze - wind));
    });
}

// Three players who aren't quite in tune, side by side.
void CBand::Bow(const MusicTone& tone) {
    constexpr float ATTACK = 0.35f, RELEASE = 0.5f, DETUNED = 0.0028f, APART = 0.55f;
    for (const float player : {-1.0f, 0.0f, 1.0f}) {
        const float step = GetFrequency(tone.pitch) * (1 + DETUNED * player) / RATE;
        float phase = m_random.GetFloat(), first = 0, second = 0;
        Mix(tone.start, tone.seconds + RELEASE, std::clamp(tone.pan + APART * player, -1.0f, 1.0f),
            [&](float time) {
                const float bow = Smooth(time / ATTACK) * Smooth((tone.seconds + RELEASE - time) / RELEASE);
                const float open = std::min(TURN * (500 + 2200 * bow) / RATE, 0.9f);
                if ((phase += step) >= 1) --phase;
                first += open * (Saw(phase, step) - first);
                second += open * (first - second);
                return 0.13f * tone.gain * bow * second;
            });
    }
}

void CBand::Strike(const MusicTone& tone) {
    constexpr SynthPartial BELL[] = {{1, 1}, {2.01f, 0.5f}, {3.01f, 0.28f}, {4.2f, 0.16f}, {6.8f, 0.08f}};
    for (const auto& [ratio, gain] : BELL) {
        const float step = TURN * GetFrequency(tone.pitch) * ratio / RATE, decay = 0.7f / ratio;
        float phase = 0;
        Mix(tone.start, 6 * decay, tone.pan, [&, part = gain](float time) {
            phase += step;
            return 0.28f * tone.gain * part * std::sin(phase) * std::exp(-time / decay);
        });
    }
}

void CBand::Play(EMusicVoice voice, const MusicTone& tone) {
    switch (voice) {
        case MUSIC_HARP: return Pluck(tone, 3.5f, 70);
        case MUSIC_LUTE: return Pluck(tone, 1.9f, 90);
        case MUSIC_DULCIMER: {
            // Each note has two strings.
            MusicTone half = tone;
            half.gain *= 0.75f;
            Pluck(half, 2.8f, 45);
            half.start += 0.011f;
            return Pluck(half, 2.8f, 55);
        }
        case MUSIC_FLUTE: return Blow(tone, FLUTE, 0.25f);
        case MUSIC_REED: return Blow(tone, REED, 0.08f);
        case MUSIC_HORN: return Blow(tone, HORN, 0.05f);
        case MUSIC_STRINGS: return Bow(tone);
        default: return Strike(tone);
    }
}

void CBand::Beat(EMusicDrum drum, float start, float gain) {
    const struct {
        float hertz, decay, body, snap, snapDecay, cut;
    } skins[] = {{72, 0.16f, 1, 0.5f, 0.012f, 0.25f},
                 {330, 0.025f, 0.6f, 0.9f, 0.02f, 0.6f},
                 {0, 0.01f, 0, 0.5f, 0.035f, 1}};
    const auto& skin = skins[drum];
    float phase = 0, low = 0;
    Mix(start, 6 * std::max(skin.decay, skin.snapDecay), drum == MUSIC_DRUM_LOW ? 0 : 0.3f, [&](float time) {
        phase += TURN * skin.hertz * (1 + 0.7f * std::exp(-time / 0.03f)) / RATE;
        const float noise = 2 * m_random.GetFloat() - 1;
        const float sharp = drum == MUSIC_DRUM_SHAKER ? noise - low : low;
        low += (drum == MUSIC_DRUM_SHAKER ? 0.5f : skin.cut) * (noise - low);
        return gain * (skin.body * std::sin(phase) * std::exp(-time / skin.decay) +
                       skin.snap * sharp * std::exp(-time / skin.snapDecay));
    });
}

ByteArray CBand::Encode(float loopSeconds) {
    TArray<float> send;
    send.SetCount(m_left.Count());
    for (size_t i = 0; i < send.Count(); ++i) send[i] = m_left[i] + m_right[i];
    AudioReverb hall(SYNTH_RATE);
    hall.SetProps({.gain = 0.12f, .gainHigh = 0.8f, .decaySeconds = 1.9f, .decayHighRatio = 0.55f});
    hall.Process(send, m_left, m_right);
    const auto loop = static_cast<size_t>(loopSeconds * RATE);
    for (TArray<float>* channel : {&m_left, &m_right}) {
        if (!loop) continue;
        for (size_t i = loop; i < channel->Count(); ++i) (*channel)[i - loop] += (*channel)[i];
        channel->SetCount(loop);
    }
    const TArray<float> channels[] = {std::move(m_left), std::move(m_right)};
    return SynthEncode(channels, loop != 0);
}
