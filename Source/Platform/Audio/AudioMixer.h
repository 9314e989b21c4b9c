// A software mixer: voices play clips or streams, near or far from a listener, into 16-bit stereo. Any thread
// may call; what changes takes effect with the next block, gliding, so that nothing clicks.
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

constexpr uint32_t AUDIO_RATE = 48000;  // of what is mixed

struct AudioClip {
    uint32_t rate;
    uint32_t channels;  // 1 or 2
    TArray<int16_t> samples;

    size_t Frames() const { return samples.Count() / channels; }
};
using AudioClipPtr = std::shared_ptr<const AudioClip>;

// How the sound systems differ that the mixer stands for.
enum EAudioPanLaw : uint8_t {
    AUDIO_PAN_POWER,    // the same loudness everywhere, as from a point on a circle
    AUDIO_PAN_LINEAR,   // one side goes down to nothing
    AUDIO_PAN_DECIBEL,  // the same, in decibels: 100 at the far end
};
struct AudioMixerStyle {
    EAudioPanLaw panLaw = AUDIO_PAN_POWER;
    bool isSilentBeyondMaximum = false;  // else as loud as at the maximum distance
};

struct AudioVoiceState {
    float gain = 1;
    float pitch = 1;
    float pan = 0;  // −1 left to 1 right; for voices without a place
    bool isPlaying = false;
    bool isLooping = false;

    bool hasPlace = false;
    Coord3f position = {0, 0, 0};
    float referenceDistance = 1;  // full volume inside it
    float maximumDistance = 1e9f;
    float rolloff = 1;

    // What walls leave of the low and the high sounds on the direct way, and what goes to the reverb.
    float directLow = 1;
    float directHigh = 1;
    float reverbSend = 0;
};

class AudioVoiceData;
using AudioVoice = std::shared_ptr<AudioVoiceData>;

struct AudioListener {
    Coord3f position = {0, 0, 0};
    Coord3f front = {0, 1, 0};
    Coord3f right = {1, 0, 0};
};

class AudioMixer {
public:
    explicit AudioMixer(AudioMixerStyle style = {});
    ~AudioMixer();
    AudioMixer(const AudioMixer&) = delete;
    AudioMixer& operator=(const AudioMixer&) = delete;

    AudioVoice AddVoice(AudioClipPtr clip);
    // Plays what is queued to it, and waits for more at the end.
    AudioVoice AddStream(uint32_t rate, uint32_t channels);
    // Fades the voice out within a block and forgets it.
    void Remove(const AudioVoice& voice);

    AudioVoiceState Get(const AudioVoice& voice) const;
    void Set(const AudioVoice& voice, const AudioVoiceState& state);
    void Restart(const AudioVoice& voice);
    // False once a clip has come to its end or a stream has nothing left.
    bool IsPlaying(const AudioVoice& voice) const;
    // Frames played since the start; of a looping clip, within the clip.
    uint64_t GetPosition(const AudioVoice& voice) const;

    void Queue(const AudioVoice& stream, std::span<const int16_t> samples);
    // Frames that were queued and not played yet.
    size_t GetQueued(const AudioVoice& stream) const;

    void SetListener(const AudioListener& listener);
    void SetReverb(const AudioReverbProps& props);

    // Mixes the next frames: two samples each. One thread at a time, normally the output's.
    void Render(std::span<int16_t> samples);

private:
    void RenderBlock(std::span<int16_t> samples);
    void MixVoice(AudioVoiceData& voice, size_t frames);
    void WriteSamples(std::span<int16_t> samples);

    const AudioMixerStyle m_style;

    // Held for a moment only, never while mixing.
    mutable std::mutex m_mutex;
    TArray<AudioVoice> m_voices;
    AudioListener m_listener;
    AudioReverbProps m_reverbProps;
    bool m_isReverbChanged = true;

    // Of the thread that renders.
    TArray<AudioVoice> m_mixed;
    AudioListener m_heardFrom;
    AudioReverb m_reverb;
    TArray<float> m_left, m_right, m_send;
    float m_headroom = 1;  // less than 1 while everything together is too loud
};
