// A software mixer: voices play clips or streams, with or without a position relative to a listener, into
// 16-bit stereo. Any thread may call. Changes take effect with the next block, and are faded in to avoid
// clicks.
//
//     AudioMixer mixer;
//     const AudioVoice voice = mixer.AddVoice(clip);
//     mixer.Set(voice, {.gain = 0.5f, .isPlaying = true});
#pragma once

#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <span>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Platform/Audio/AudioReverb.h"

constexpr uint32_t AUDIO_RATE = 48000;  // of the mixed output

struct AudioClip {
    uint32_t rate;
    uint32_t channels;  // 1 or 2
    TArray<int16_t> samples;

    size_t Frames() const { return samples.Count() / channels; }
};
using AudioClipPtr = std::shared_ptr<const AudioClip>;

// The panning of different sound systems that the mixer can imitate.
enum EAudioPanLaw : uint8_t {
    AUDIO_PAN_POWER,    // constant power at every position, as on a circle around the listener
    AUDIO_PAN_LINEAR,   // the far side fades to silence linearly
    AUDIO_PAN_DECIBEL,  // the far side fades in decibels, by 100 at the end
};
struct AudioMixerStyle {
    EAudioPanLaw panLaw = AUDIO_PAN_POWER;
    bool isSilentBeyondMaximum = false;  // otherwise as loud as at the maximum distance
};

struct AudioVoiceState {
    float gain = 1;
    float pitch = 1;
    float pan = 0;  // −1 left to 1 right; for voices without a position
    bool isPlaying = false;
    bool isLooping = false;

    bool hasPlace = false;
    Coord3f position = {0, 0, 0};
    float referenceDistance = 1;  // full volume within it
    float maximumDistance = 1e9f;
    float rolloff = 1;

    // How much of the low and high frequencies walls let through on the direct path, and how much goes to the
    // reverb, of high frequencies once more.
    float directLow = 1;
    float directHigh = 1;
    float reverbSend = 0;
    float reverbHigh = 1;
};

class AudioVoiceData;
using AudioVoice = std::shared_ptr<AudioVoiceData>;

struct AudioListener {
    Coord3f position = {0, 0, 0};
    Coord3f front = {0, 1, 0};
    Coord3f right = {1, 0, 0};
    float rolloff = 1;  // of all voices, on top of their own
};

class AudioMixer {
public:
    explicit AudioMixer(AudioMixerStyle style = {});
    ~AudioMixer();
    AudioMixer(const AudioMixer&) = delete;
    AudioMixer& operator=(const AudioMixer&) = delete;

    AudioVoice AddVoice(AudioClipPtr clip);
    // A stream plays the samples queued to it, and at the end waits for more.
    AudioVoice AddStream(uint32_t rate, uint32_t channels);
    // Fades the voice out within a block, then removes it.
    void Remove(const AudioVoice& voice);

    AudioVoiceState Get(const AudioVoice& voice) const;
    void Set(const AudioVoice& voice, const AudioVoiceState& state);
    void Restart(const AudioVoice& voice);
    // False once a clip has ended or a stream has no samples left.
    bool IsPlaying(const AudioVoice& voice) const;
    // Frames played since the start. For a looping clip, the position in the clip.
    uint64_t GetPosition(const AudioVoice& voice) const;

    void Queue(const AudioVoice& stream, std::span<const int16_t> samples);
    // Frames that are queued and not played yet.
    size_t GetQueued(const AudioVoice& stream) const;

    void SetListener(const AudioListener& listener);
    void SetReverb(const AudioReverbProps& props);

    // Mixes the next frames, with two samples each. Called by one thread at a time, normally the output's.
    void Render(std::span<int16_t> samples);

private:
    void RenderBlock(std::span<int16_t> samples);
    void MixVoice(AudioVoiceData& voice, size_t frames);
    void WriteSamples(std::span<int16_t> samples);

    const AudioMixerStyle m_style;

    // Locked only briefly, never while mixing.
    mutable std::mutex m_mutex;
    TArray<AudioVoice> m_voices;
    AudioListener m_listener;
    AudioReverbProps m_reverbProps;
    bool m_isReverbChanged = true;

    // Only for the thread that renders.
    TArray<AudioVoice> m_mixed;
    AudioListener m_heardFrom;
    AudioReverb m_reverb;
    TArray<float> m_left, m_right, m_send;
    float m_headroom = 1;  // below 1 while the mix is too loud
};
