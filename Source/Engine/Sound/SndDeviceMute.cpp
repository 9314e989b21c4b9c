// Devices without sound. The mute one lets everything run as if it were heard, so that scripts and timing
// stay the same; the null one refuses.

#include <mutex>

#include "Base/Rtl/List.h"
#include "Engine/Sound/SndDevice.h"

namespace {

class MuteVoice;

std::mutex s_voicesMutex;  // guards the voices

class MuteVoice final : public ISndVoice {
public:
    MuteVoice(const SndFormat& format, size_t samples, bool isStream)
        : m_format(format), m_samples(samples), m_isStream(isStream) {}
    ~MuteVoice() override {
        const std::lock_guard lock(s_voicesMutex);
        m_link.Unlink();
    }

    void Play(const SndPlayInfo& info, const SndReverbSend&) override {
        const std::lock_guard lock(s_voicesMutex);
        m_isLooping = info.flags & (SND_FLAG_LOOPING | SND_FLAG_TIMED);
        m_position = 0;
        m_isPlaying = true;
    }
    bool IsPlaying() const override {
        const std::lock_guard lock(s_voicesMutex);
        return m_isPlaying;
    }
    void SetVolume(int32_t) override {}
    void SetPan(float) override {}
    void SetPitch(float) override {}
    void SetPosition(const Coord3f&) override {}
    void SetReverbSend(const SndReverbSend&) override {}

    size_t GetRoom() const override {
        const std::lock_guard lock(s_voicesMutex);
        return m_samples - std::min(m_samples, m_queued);
    }
    void Write(std::span<const int16_t> samples) override {
        const std::lock_guard lock(s_voicesMutex);
        m_queued += samples.size();
    }
    void EndStream() override {
        const std::lock_guard lock(s_voicesMutex);
        m_isStreamEnded = true;
    }

    void Advance(uint32_t ms) {
        if (!m_isPlaying) return;
        const size_t passed = static_cast<size_t>(ms) * m_format.rate * m_format.channels / 1000;
        if (m_isStream) {
            m_queued -= std::min(m_queued, passed);
            if (!m_queued && m_isStreamEnded) m_isPlaying = false;
            return;
        }
        m_position += passed;
        if (m_position < m_samples) return;
        if (m_isLooping && m_samples)
            m_position %= m_samples;
        else
            m_isPlaying = false;
    }

    const SndFormat m_format;
    const size_t m_samples;
    const bool m_isStream;
    TLink<MuteVoice> m_link;

private:
    bool m_isPlaying = false;
    bool m_isLooping = false;
    bool m_isStreamEnded = false;
    size_t m_position = 0;
    size_t m_queued = 0;
};

class MuteDevice final : public ISndDevice {
public:
    Result<void> Init(bool) override { return {}; }
    void Close() override {}
    SndVoice CreateSound(uint32_t, const SndFormat& format, std::span<const int16_t> samples) override {
        return Add(std::make_shared<MuteVoice>(format, samples.size(), false));
    }
    SndVoice CreateStream(uint32_t, const SndFormat& format, size_t samples) override {
        return Add(std::make_shared<MuteVoice>(format, samples, true));
    }
    SndVoice Duplicate(const SndVoice& voice) override {
        const auto& mute = static_cast<const MuteVoice&>(*voice);
        return Add(std::make_shared<MuteVoice>(mute.m_format, mute.m_samples, false));
    }
    void Set3dParams(const Snd3dParams&) override {}
    void UpdateListener(const Coord3f&, const Coord3f&) override {}
    void SetReverb(const SndReverbProps&) override {}
    void Update(uint32_t elapsedMs) override {
        const std::lock_guard lock(s_voicesMutex);
        for (MuteVoice& voice : m_voices) voice.Advance(elapsedMs);
    }
    bool HasFailed() const override { return false; }

private:
    SndVoice Add(std::shared_ptr<MuteVoice> voice) {
        const std::lock_guard lock(s_voicesMutex);
        m_voices.LinkTail(*voice);
        return voice;
    }

    TList<MuteVoice, &MuteVoice::m_link> m_voices;
};

class NullDevice final : public ISndDevice {
public:
    Result<void> Init(bool) override { return Fail("no device"); }
    void Close() override {}
    SndVoice CreateSound(uint32_t, const SndFormat&, std::span<const int16_t>) override { return nullptr; }
    SndVoice CreateStream(uint32_t, const SndFormat&, size_t) override { return nullptr; }
    SndVoice Duplicate(const SndVoice&) override { return nullptr; }
    void Set3dParams(const Snd3dParams&) override {}
    void UpdateListener(const Coord3f&, const Coord3f&) override {}
    void SetReverb(const SndReverbProps&) override {}
    void Update(uint32_t) override {}
    bool HasFailed() const override { return false; }
};

}  // namespace

ISndDevice& SndDeviceGetMute() {
    static MuteDevice s_device;
    return s_device;
}

ISndDevice& SndDeviceGetNull() {
    static NullDevice s_device;
    return s_device;
}
