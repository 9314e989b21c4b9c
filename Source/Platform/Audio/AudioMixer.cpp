#include "Platform/Audio/AudioMixer.h"

#include <algorithm>
#include <cmath>

#include "Base/Rtl/Math.h"

namespace {

constexpr size_t BLOCK_FRAMES = 256;
constexpr double PITCH_MAX = 8;  // source frames per mixed frame
constexpr size_t SOURCE_FRAMES_MAX = static_cast<size_t>(BLOCK_FRAMES * PITCH_MAX) + 4;
constexpr float CROSSOVER_HZ = 1000;  // separates the low and high frequencies that walls affect differently

struct Gains {
    float left = 0, right = 0, send = 0, sendHigh = 1, low = 1, high = 1;
};

// A value for each sample of a block, moving from the last block's value to the new one.
class Glide {
public:
    Glide(float from, float to, size_t frames)
        : m_value(from), m_step((to - from) / static_cast<float>(frames)) {}
    float Next() { return m_value += m_step; }

private:
    float m_value, m_step;
};

Gains Sides(EAudioPanLaw law, float pan) {
    pan = std::clamp(pan, -1.0f, 1.0f);
    switch (law) {
        case AUDIO_PAN_POWER: return {std::sqrt((1 - pan) / 2), std::sqrt((1 + pan) / 2)};
        case AUDIO_PAN_LINEAR: return {std::min(1.0f, 1 - pan), std::min(1.0f, 1 + pan)};
        case AUDIO_PAN_DECIBEL:
            return {pan > 0 ? std::pow(10.0f, -5 * pan) : 1, pan < 0 ? std::pow(10.0f, 5 * pan) : 1};
    }
    ASSERT_NO_CASE(law);
}

}  // namespace

class AudioVoiceData {
public:
    AudioVoiceData(AudioClipPtr clip, uint32_t rate, uint32_t channels)
        : m_clip(std::move(clip)), m_rate(rate), m_channels(channels) {}

    Gains GetTarget(const AudioMixerStyle& style, const AudioListener& listener) const;
    // Converts frames, beginning at `first`. Missing frames are silent.
    void Fetch(int64_t first, size_t count, float* out);
    bool IsAtEnd(int64_t frame) const {
        return m_clip && !m_now.isLooping && frame >= static_cast<int64_t>(m_clip->Frames());
    }

    const AudioClipPtr m_clip;  // null for a stream
    const uint32_t m_rate;
    const uint32_t m_channels;

    // Guarded by the mixer's mutex.
    AudioVoiceState m_state;
    bool m_isRemoved = false;
    bool m_isRestarted = false;
    TArray<int16_t> m_incoming;  // queued to a stream, not yet taken by the thread that renders
    uint64_t m_queuedFrames = 0;

    std::atomic<bool> m_hasEnded = false;
    std::atomic<uint64_t> m_position = 0;

    // Only for the thread that renders.
    AudioVoiceState m_now;
    bool m_isGoing = false;  // fades out in this block
    bool m_isFresh = true;
    double m_cursor = 0;  // in source frames
    Gains m_gains;
    float m_low[2] = {};
    float m_sendLow = 0;
    TArray<int16_t> m_stream;  // a stream's samples from frame m_streamStart on
    int64_t m_streamStart = 0;
};

Gains AudioVoiceData::GetTarget(const AudioMixerStyle& style, const AudioListener& listener) const {
    const AudioVoiceState& s = m_now;
    float pan = s.pan, gain = s.gain;
    EAudioPanLaw panLaw = style.panLaw;
    if (s.hasPlace) {
        // Decibels are for pans that somebody has set.
        if (panLaw == AUDIO_PAN_DECIBEL) panLaw = AUDIO_PAN_POWER;
        const Coord3f way = s.position - listener.position;
        const float distance = MathLength(way);
        const float reference = std::max(s.referenceDistance, 1e-6f),
                    maximum = std::max(s.maximumDistance, reference);
        const float heard = std::clamp(distance, reference, maximum);
        gain *= reference / (reference + s.rolloff * listener.rolloff * (heard - reference));
        if (style.isSilentBeyondMaximum && distance > maximum) gain = 0;
        // Near the listener the pan goes to the centre, so that a sound passing through him doesn't jump from
        // side to side.
        pan = MathDot(way, listener.right) / std::max(distance, reference * 0.1f);
    }
    Gains gains = Sides(panLaw, pan);
    if (m_channels == 2 && panLaw == AUDIO_PAN_POWER) {
        gains.left *= std::sqrt(2.0f);
        gains.right *= std::sqrt(2.0f);
    }
    gains.left *= gain;
    gains.right *= gain;
    gains.send = gain * s.reverbSend;
    gains.sendHigh = s.reverbHigh;
    gains.low = s.directLow;
    gains.high = s.directHigh;
    return gains;
}

void AudioVoiceData::Fetch(int64_t first, size_t count, float* out) {
    constexpr float scale = 1.0f / 32768;
    const int16_t* samples = m_clip ? m_clip->samples.data() : m_stream.data();
    const auto frames = static_cast<int64_t>(m_clip ? m_clip->Frames() : m_stream.Count() / m_channels);
    int64_t at = m_clip ? first : first - m_streamStart;
    while (count) {
        if (m_clip && m_now.isLooping && at >= frames && frames) at %= frames;
        const bool isThere = at >= 0 && at < frames;
        const int64_t run = isThere ? frames - at : at < 0 ? -at : static_cast<int64_t>(count);
        const size_t now = std::min(count, static_cast<size_t>(run)) * m_channels;
        for (size_t i = 0; i < now; ++i)
            out[i] =
                isThere ? static_cast<float>(samples[static_cast<size_t>(at) * m_channels + i]) * scale : 0;
        out += now;
        count -= now / m_channels;
        at += static_cast<int64_t>(now / m_channels);
    }
}

AudioMixer::AudioMixer(AudioMixerStyle style) : m_style(style), m_reverb(AUDIO_RATE) {
    m_left.SetCount(BLOCK_FRAMES);
    m_right.SetCount(BLOCK_FRAMES);
    m_send.SetCount(BLOCK_FRAMES);
}

AudioMixer::~AudioMixer() = default;

AudioVoice AudioMixer::AddVoice(AudioClipPtr clip) {
    ASSERT(clip && (clip->channels == 1 || clip->channels == 2) && clip->rate);
    auto voice = std::make_shared<AudioVoiceData>(clip, clip->rate, clip->channels);
    const std::lock_guard lock(m_mutex);
    m_voices.Add(voice);
    return voice;
}

AudioVoice AudioMixer::AddStream(uint32_t rate, uint32_t channels) {
    ASSERT((channels == 1 || channels == 2) && rate);
    auto voice = std::make_shared<AudioVoiceData>(nullptr, rate, channels);
    const std::lock_guard lock(m_mutex);
    m_voices.Add(voice);
    return voice;
}

void AudioMixer::Remove(const AudioVoice& voice) {
    const std::lock_guard lock(m_mutex);
    voice->m_isRemoved = true;
}

AudioVoiceState AudioMixer::Get(const AudioVoice& voice) const {
    const std::lock_guard lock(m_mutex);
    return voice->m_state;
}

void AudioMixer::Set(const AudioVoice& voice, const AudioVoiceState& state) {
    const std::lock_guard lock(m_mutex);
    voice->m_state = state;
}

void AudioMixer::Restart(const AudioVoice& voice) {
    const std::lock_guard lock(m_mutex);
    voice->m_isRestarted = true;
    voice->m_hasEnded = false;
    voice->m_position = 0;
}

bool AudioMixer::IsPlaying(const AudioVoice& voice) const {
    const std::lock_guard lock(m_mutex);
    if (!voice->m_state.isPlaying) return false;
    return voice->m_clip ? !voice->m_hasEnded : voice->m_position < voice->m_queuedFrames;
}

uint64_t AudioMixer::GetPosition(const AudioVoice& voice) const { return voice->m_position; }

void AudioMixer::Queue(const AudioVoice& stream, std::span<const int16_t> samples) {
    const std::lock_guard lock(m_mutex);
    stream->m_incoming.Append(samples);
    stream->m_queuedFrames += samples.size() / stream->m_channels;
}

size_t AudioMixer::GetQueued(const AudioVoice& stream) const {
    const std::lock_guard lock(m_mutex);
    return static_cast<size_t>(stream->m_queuedFrames -
                               std::min<uint64_t>(stream->m_position, stream->m_queuedFrames));
}

void AudioMixer::SetListener(const AudioListener& listener) {
    const std::lock_guard lock(m_mutex);
    m_listener = listener;
}

void AudioMixer::SetReverb(const AudioReverbProps& props) {
    const std::lock_guard lock(m_mutex);
    m_isReverbChanged = m_isReverbChanged || props != m_reverbProps;
    m_reverbProps = props;
}

void AudioMixer::Render(std::span<int16_t> samples) {
    for (size_t at = 0; at < samples.size(); at += BLOCK_FRAMES * 2)
        RenderBlock(samples.subspan(at, std::min(BLOCK_FRAMES * 2, samples.size() - at)));
}

void AudioMixer::RenderBlock(std::span<int16_t> samples) {
    m_mixed.Clear();
    {
        const std::lock_guard lock(m_mutex);
        m_heardFrom = m_listener;
        if (m_isReverbChanged) m_reverb.SetProps(m_reverbProps);
        m_isReverbChanged = false;
        for (size_t i = 0; i < m_voices.Count();) {
            AudioVoiceData& voice = *m_voices[i];
            const bool wasPlaying = voice.m_now.isPlaying && !voice.m_hasEnded && !voice.m_isFresh;
            const bool goesOn = voice.m_state.isPlaying && !voice.m_isRemoved;
            voice.m_isGoing = !goesOn;
            if (voice.m_isRestarted) {
                voice.m_cursor = 0;
                voice.m_isFresh = true;
                voice.m_isRestarted = false;
                voice.m_hasEnded = false;  // the previous block may have ended the voice in the meantime
            }
            voice.m_now = voice.m_state;
            if (!voice.m_incoming.IsEmpty()) {
                voice.m_stream.Append(voice.m_incoming);
                voice.m_incoming.Clear();
            }
            if (goesOn || wasPlaying) m_mixed.Add(m_voices[i]);
            if (voice.m_isRemoved)
                m_voices.RemoveSwap(i);
            else
                ++i;
        }
    }

    const size_t frames = samples.size() / 2;
    std::fill(m_left.begin(), m_left.end(), 0.0f);
    std::fill(m_right.begin(), m_right.end(), 0.0f);
    std::fill(m_send.begin(), m_send.end(), 0.0f);
    for (const AudioVoice& voice : m_mixed)
        if (!voice->m_hasEnded) MixVoice(*voice, frames);
    m_mixed.Clear();
    m_reverb.Process(std::span(m_send).first(frames), m_left, m_right);
    WriteSamples(samples);
}

void AudioMixer::WriteSamples(std::span<int16_t> samples) {
    const size_t frames = samples.size() / 2;
    float peak = 0;
    for (size_t i = 0; i < frames; ++i)
        peak = std::max({peak, std::abs(m_left.data()[i]), std::abs(m_right.data()[i])});
    // Loud sounds together would clip, so the whole mix gets quieter for a while.
    const float recovered = std::min(m_headroom + static_cast<float>(frames) / AUDIO_RATE, 1.0f);
    const float headroom = std::min(recovered, 1 / std::max(peak, 1.0f));
    Glide gain(m_headroom, headroom, frames);
    m_headroom = headroom;
    const auto toSample = [](float value) {
        return static_cast<int16_t>(std::lrint(std::clamp(value * 32767, -32768.0f, 32767.0f)));
    };
    for (size_t i = 0; i < frames; ++i) {
        const float now = gain.Next();
        samples[2 * i] = toSample(m_left.data()[i] * now);
        samples[2 * i + 1] = toSample(m_right.data()[i] * now);
    }
}

void AudioMixer::MixVoice(AudioVoiceData& voice, size_t frames) {
    Gains target = voice.GetTarget(m_style, m_heardFrom);
    if (voice.m_isGoing) target.left = target.right = target.send = 0;
    if (voice.m_isFresh) {
        voice.m_gains = target;
        // A sound starts at full volume, to keep its attack. A loop may start in the middle of a wave, so it
        // fades in.
        if (voice.m_now.isLooping) voice.m_gains.left = voice.m_gains.right = voice.m_gains.send = 0;
    }
    voice.m_isFresh = false;

    const double pitch =
        std::clamp(static_cast<double>(voice.m_now.pitch) * voice.m_rate / AUDIO_RATE, 0.0, PITCH_MAX);
    const auto first = static_cast<int64_t>(voice.m_cursor);
    const double fraction = voice.m_cursor - static_cast<double>(first);
    float source[SOURCE_FRAMES_MAX * 2];
    // Interpolation needs one frame before and two frames after each position.
    voice.Fetch(first - 1, static_cast<size_t>(fraction + pitch * static_cast<double>(frames)) + 4, source);

    const Gains& last = voice.m_gains;
    Glide left(last.left, target.left, frames), right(last.right, target.right, frames);
    Glide send(last.send, target.send, frames), low(last.low, target.low, frames),
        high(last.high, target.high, frames);
    const bool isFiltered = last.low != 1 || last.high != 1 || target.low != 1 || target.high != 1;
    constexpr float lowPole = 2 * MATH_PI * CROSSOVER_HZ / AUDIO_RATE;

    const auto mix = [&]<uint32_t CHANNELS>(std::integral_constant<uint32_t, CHANNELS>) {
        double at = fraction;
        for (size_t i = 0; i < frames; ++i, at += pitch) {
            const auto whole = static_cast<uint32_t>(at);
            const float t = static_cast<float>(at - whole);
            float sample[CHANNELS];
            for (uint32_t c = 0; c < CHANNELS; ++c) {
                // Cubic interpolation between four samples.
                const float* s = source + whole * CHANNELS + c;
                const float a = s[0], b = s[CHANNELS], d = s[2 * CHANNELS], e = s[3 * CHANNELS];
                sample[c] =
                    b + 0.5f * t * (d - a + t * (2 * a - 5 * b + 4 * d - e + t * (3 * (b - d) + e - a)));
            }
            const float both = (sample[0] + sample[CHANNELS - 1]) * 0.5f;
            voice.m_sendLow += (both - voice.m_sendLow) * lowPole;
            m_send.data()[i] += (voice.m_sendLow + (both - voice.m_sendLow) * target.sendHigh) * send.Next();
            if (isFiltered) {
                const float lowGain = low.Next(), highGain = high.Next();
                for (uint32_t c = 0; c < CHANNELS; ++c) {
                    voice.m_low[c] += (sample[c] - voice.m_low[c]) * lowPole;
                    sample[c] = voice.m_low[c] * lowGain + (sample[c] - voice.m_low[c]) * highGain;
                }
            }
            m_left.data()[i] += sample[0] * left.Next();
            m_right.data()[i] += sample[CHANNELS - 1] * right.Next();
        }
    };
    if (voice.m_channels == 2)
        mix(std::integral_constant<uint32_t, 2>());
    else
        mix(std::integral_constant<uint32_t, 1>());
    voice.m_gains = target;

    voice.m_cursor += pitch * static_cast<double>(frames);
    auto position = static_cast<int64_t>(voice.m_cursor);
    if (voice.m_clip) {
        if (voice.IsAtEnd(position)) voice.m_hasEnded = true;
        const auto length = static_cast<int64_t>(voice.m_clip->Frames());
        if (voice.m_now.isLooping && length && position >= length) {
            // Stays one loop ahead, so that interpolation can look back across the seam.
            voice.m_cursor -= static_cast<double>((position / length - 1) * length);
            position %= length;
        }
    } else {
        const int64_t end =
            voice.m_streamStart + static_cast<int64_t>(voice.m_stream.Count() / voice.m_channels);
        if (position > end) {
            position = end;
            voice.m_cursor = static_cast<double>(end);
        }
        // Removes played samples in large pieces. One frame stays for interpolation.
        const int64_t played = position - 1 - voice.m_streamStart;
        if (played > AUDIO_RATE) {
            voice.m_stream.RemoveAt(0, static_cast<size_t>(played) * voice.m_channels);
            voice.m_streamStart += played;
        }
    }
    voice.m_position = static_cast<uint64_t>(position);
}
