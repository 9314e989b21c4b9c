// Two devices with the habits of the sound systems that content and settings know. Both play through the
// program's own mixer.

#include <atomic>

#include "Base/Rtl/Math.h"
#include "Engine/Sound/SndDevice.h"
#include "Platform/Audio/AudioOutput.h"

namespace {

constexpr int VOICES = 256;

struct Shared {
    AudioMixer mixer;
    std::unique_ptr<AudioOutput> output;
    Snd3dParams params;
    AudioListener listener;

    explicit Shared(AudioMixerStyle style) : mixer(style) {}
};

class MixerVoice final : public ISndVoice {
public:
    MixerVoice(std::shared_ptr<Shared> shared, AudioVoice voice, AudioClipPtr clip, size_t streamSamples,
               const SndFormat& format)
        : m_shared(std::move(shared)),
          m_voice(std::move(voice)),
          m_clip(std::move(clip)),
          m_streamSamples(streamSamples),
          m_format(format) {}
    ~MixerVoice() override { m_shared->mixer.Remove(m_voice); }

    void Play(const SndPlayInfo& info, const SndReverbSend&) override {
        AudioVoiceState state;
        state.gain = SndDbToGain(info.finalVolume);
        if (info.flags & SND_FLAG_PAN) state.pan = info.pan;
        if (info.flags & SND_FLAG_PITCH) state.pitch = info.pitch;
        state.hasPlace = info.flags & SND_FLAG_3D;
        const Snd3dParams& params = m_shared->params;
        const float range = info.flags & SND_FLAG_RANGE ? info.range : params.defaultDistance;
        state.position = info.position;
        state.referenceDistance = range * params.minScale;
        state.maximumDistance = range * params.maxScale;
        state.isLooping = info.flags & (SND_FLAG_LOOPING | SND_FLAG_TIMED);
        state.isPlaying = true;
        if (m_clip) m_shared->mixer.Restart(m_voice);
        m_shared->mixer.Set(m_voice, state);
    }
    bool IsPlaying() const override {
        return m_shared->mixer.IsPlaying(m_voice) || (!m_clip && !m_isStreamEnded);
    }
    void SetVolume(int32_t db) override {
        Change([&](AudioVoiceState& state) { state.gain = SndDbToGain(db); });
    }
    void SetPan(float pan) override {
        Change([&](AudioVoiceState& state) { state.pan = pan; });
    }
    void SetPitch(float pitch) override {
        Change([&](AudioVoiceState& state) { state.pitch = pitch; });
    }
    void SetPosition(const Coord3f& position) override {
        Change([&](AudioVoiceState& state) { state.position = position; });
    }
    void SetReverbSend(const SndReverbSend&) override {}

    size_t GetRoom() const override {
        const size_t queued = m_shared->mixer.GetQueued(m_voice) * m_format.channels;
        return m_streamSamples - std::min(m_streamSamples, queued);
    }
    void Write(std::span<const int16_t> samples) override { m_shared->mixer.Queue(m_voice, samples); }
    void EndStream() override { m_isStreamEnded = true; }

    const AudioClipPtr& GetClip() const { return m_clip; }

private:
    template <class Function>
    void Change(Function&& function) {
        AudioVoiceState state = m_shared->mixer.Get(m_voice);
        function(state);
        m_shared->mixer.Set(m_voice, state);
    }

    const std::shared_ptr<Shared> m_shared;
    const AudioVoice m_voice;
    const AudioClipPtr m_clip;
    const size_t m_streamSamples;
    const SndFormat m_format;
    std::atomic<bool> m_isStreamEnded = false;
};

class MixerDevice final : public ISndDevice {
public:
    // A device that goes on through another output when its own has gone never fails.
    MixerDevice(AudioMixerStyle style, bool goesOn) : m_style(style), m_goesOn(goesOn) {}

    Result<void> Init(bool) override {
        auto shared = std::make_shared<Shared>(m_style);
        auto output = TRY(AudioOutput::Open(shared->mixer));
        shared->output = std::move(output);
        m_shared = std::move(shared);
        return {};
    }
    void Close() override {
        if (m_shared) m_shared->output.reset();  // a voice may still hold the rest
        m_shared.reset();
    }

    SndVoice CreateSound(uint32_t, const SndFormat& format, std::span<const int16_t> samples) override {
        auto clip =
            std::make_shared<AudioClip>(AudioClip{format.rate, format.channels, TArray<int16_t>(samples)});
        return MakeVoice(clip);
    }
    SndVoice CreateStream(uint32_t, const SndFormat& format, size_t samples) override {
        AudioVoice voice = m_shared->mixer.AddStream(format.rate, format.channels);
        return std::make_shared<MixerVoice>(m_shared, voice, nullptr, samples, format);
    }
    SndVoice Duplicate(const SndVoice& voice) override {
        return MakeVoice(static_cast<const MixerVoice&>(*voice).GetClip());
    }

    void Set3dParams(const Snd3dParams& params) override {
        m_shared->params = params;
        m_shared->listener.rolloff = params.rolloff;
        m_shared->mixer.SetListener(m_shared->listener);
    }
    void UpdateListener(const Coord3f& position, const Coord3f& front) override {
        // The world's z axis points down.
        const Coord3f up = {0, 0, -1};
        m_shared->listener = {position, front, MathNormalize(MathCross(up, front)), m_shared->params.rolloff};
        m_shared->mixer.SetListener(m_shared->listener);
    }
    void SetReverb(const SndReverbProps&) override {}
    void Update(uint32_t) override {
        if (m_goesOn) m_shared->output->Update();
    }
    bool HasFailed() const override { return !m_goesOn && m_shared && !m_shared->output->IsAlive(); }
    std::string GetDeviceName() const override {
        const std::string& name = m_shared->output->GetName();
        return name.empty() ? ISndDevice::GetDeviceName() : name;
    }
    int Get2dChannelCount() const override { return VOICES; }
    int Get3dChannelCount() const override { return VOICES; }

private:
    SndVoice MakeVoice(const AudioClipPtr& clip) {
        return std::make_shared<MixerVoice>(m_shared, m_shared->mixer.AddVoice(clip), clip, 0,
                                            SndFormat{clip->rate, clip->channels});
    }

    const AudioMixerStyle m_style;
    const bool m_goesOn;
    std::shared_ptr<Shared> m_shared;
};

}  // namespace

ISndDevice& SndDeviceGetDirectSound() {
    static MixerDevice s_device({.panLaw = AUDIO_PAN_DECIBEL, .isSilentBeyondMaximum = true}, false);
    return s_device;
}

ISndDevice& SndDeviceGetFmod() {
    static MixerDevice s_device({.panLaw = AUDIO_PAN_LINEAR}, true);
    return s_device;
}
