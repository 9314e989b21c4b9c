// The default device, which plays through the program's own mixer as through an OpenAL library.

#include <mutex>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Engine/Sound/SndDevice.h"
#include "Platform/Audio/OpenAl.h"

namespace {

constexpr int SOURCES = 28;

const OpenAl& s_al = OpenAlGetMixer();
std::string s_name;
Snd3dParams s_params;

// Sees to it that an error is told once and costs one voice, not the program.
bool Succeeded(const char* what) {
    const int32_t error = s_al.alGetError();
    if (error) LogPrintfThrottled(LOG_ERROR, "OpenAL: %s failed %#x", what, error);
    return !error;
}

int32_t FormatOf(const SndFormat& format) {
    return format.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16;
}

struct Buffer {
    uint32_t name = 0;

    Buffer() { s_al.alGenBuffers(1, &name); }
    ~Buffer() { s_al.alDeleteBuffers(1, &name); }
    Buffer(const Buffer&) = delete;
    Buffer& operator=(const Buffer&) = delete;
};

class OpenAlVoice final : public ISndVoice {
public:
    OpenAlVoice(std::shared_ptr<Buffer> buffer, const SndFormat& format, size_t streamSamples)
        : m_buffer(std::move(buffer)), m_format(format), m_streamSamples(streamSamples) {}
    ~OpenAlVoice() override {
        if (!m_source) return;
        s_al.alSourceStop(m_source);
        s_al.alDeleteSources(1, &m_source);
    }

    void Play(const SndPlayInfo& info, const SndReverbSend& send) override {
        const std::lock_guard lock(m_mutex);
        if (!MakeSource()) return;
        m_isPlayed = true;
        s_al.alSourcef(m_source, AL_GAIN, SndDbToGain(info.finalVolume));
        if (info.flags & SND_FLAG_PITCH) s_al.alSourcef(m_source, AL_PITCH, info.pitch);
        m_hasPlace = info.flags & SND_FLAG_3D;
        s_al.alSourcei(m_source, AL_SOURCE_RELATIVE, !m_hasPlace);
        if (m_hasPlace) {
            const float range = info.flags & SND_FLAG_RANGE ? info.range : s_params.defaultDistance;
            s_al.alSourcef(m_source, AL_REFERENCE_DISTANCE, range * s_params.minScale);
            s_al.alSourcef(m_source, AL_MAX_DISTANCE, range * s_params.maxScale);
            s_al.alSourcef(m_source, AL_ROLLOFF_FACTOR, s_params.rolloff);
            s_al.alSourcefv(m_source, AL_POSITION, &info.position.x);
            Send(send);
        } else {
            Pan(info.flags & SND_FLAG_PAN ? info.pan : 0);
        }
        if (m_buffer)
            s_al.alSourcei(m_source, AL_LOOPING, (info.flags & (SND_FLAG_LOOPING | SND_FLAG_TIMED)) != 0);
        s_al.alSourcePlay(m_source);
        Succeeded("playing");
    }
    bool IsPlaying() const override {
        const std::lock_guard lock(m_mutex);
        if (!m_isPlayed) return false;
        // A stream that waits for data has not ended.
        return Get(AL_SOURCE_STATE) == AL_PLAYING || (!m_buffer && !m_isStreamEnded);
    }
    void SetVolume(int32_t db) override {
        const std::lock_guard lock(m_mutex);
        if (MakeSource()) s_al.alSourcef(m_source, AL_GAIN, SndDbToGain(db));
    }
    void SetPan(float pan) override {
        const std::lock_guard lock(m_mutex);
        if (MakeSource() && !m_hasPlace) Pan(pan);
    }
    void SetPitch(float pitch) override {
        const std::lock_guard lock(m_mutex);
        if (MakeSource()) s_al.alSourcef(m_source, AL_PITCH, pitch);
    }
    void SetPosition(const Coord3f& position) override {
        const std::lock_guard lock(m_mutex);
        if (MakeSource()) s_al.alSourcefv(m_source, AL_POSITION, &position.x);
    }
    void SetReverbSend(const SndReverbSend& send) override {
        const std::lock_guard lock(m_mutex);
        if (m_source && m_hasPlace) Send(send);
    }

    size_t GetRoom() const override {
        const std::lock_guard lock(m_mutex);
        return m_streamSamples - std::min(m_streamSamples, GetQueued());
    }
    void Write(std::span<const int16_t> samples) override {
        const std::lock_guard lock(m_mutex);
        if (!MakeSource()) return;
        // Buffers that have been played serve again.
        int32_t processed = Get(AL_BUFFERS_PROCESSED);
        for (; processed > 0; --processed) {
            uint32_t name = 0;
            s_al.alSourceUnqueueBuffers(m_source, 1, &name);
            m_free.Add(std::move(m_queue[0]));
            m_queue.RemoveAt(0);
        }
        Queued next = m_free.IsEmpty() ? Queued{std::make_unique<Buffer>(), 0} : m_free.Pop();
        next.samples = samples.size();
        const auto bytes = static_cast<int32_t>(samples.size_bytes());
        s_al.alBufferData(next.buffer->name, FormatOf(m_format), samples.data(), bytes,
                          static_cast<int32_t>(m_format.rate));
        s_al.alSourceQueueBuffers(m_source, 1, &next.buffer->name);
        m_queue.Add(std::move(next));
        Succeeded("streaming");
        // A source that ran out of data has stopped.
        if (m_isPlayed && Get(AL_SOURCE_STATE) != AL_PLAYING) s_al.alSourcePlay(m_source);
    }
    void EndStream() override {
        const std::lock_guard lock(m_mutex);
        m_isStreamEnded = true;
    }

    const std::shared_ptr<Buffer>& GetBuffer() const { return m_buffer; }
    const SndFormat& GetFormat() const { return m_format; }

private:
    struct Queued {
        std::unique_ptr<Buffer> buffer;
        size_t samples;
    };

    // Sources are scarce, so a voice takes one when it first needs it.
    bool MakeSource() {
        if (m_source) return true;
        s_al.alGenSources(1, &m_source);
        if (!Succeeded("making a source")) {
            m_source = 0;
            return false;
        }
        if (m_buffer) s_al.alSourcei(m_source, AL_BUFFER, static_cast<int32_t>(m_buffer->name));
        return true;
    }
    int32_t Get(int32_t what) const {
        int32_t value = 0;
        if (m_source) s_al.alGetSourcei(m_source, what, &value);
        return value;
    }
    size_t GetQueued() const {
        size_t samples = 0;
        for (size_t i = static_cast<size_t>(Get(AL_BUFFERS_PROCESSED)); i < m_queue.Count(); ++i)
            samples += m_queue[i].samples;
        return samples;
    }
    void Send(const SndReverbSend& send) {
        const float high = SndDbToGain(send.occlusion);
        const float low =
            SndDbToGain(static_cast<int32_t>(static_cast<float>(send.occlusion) * send.occlusionLfRatio));
        // A wall takes more from the room's sound than from the direct way.
        const float room = SndDbToGain(send.room) * SndDbToGain(send.occlusion * 3 / 2);
        s_al.effects.setSend(m_source, low, high, room, SndDbToGain(send.roomHf));
    }
    // On a circle around the listener, 30° to each side.
    void Pan(float pan) {
        const float x = std::sin(pan * MATH_PI / 6);
        const float position[3] = {x, 0, std::sqrt(1 - x * x)};
        s_al.alSourcefv(m_source, AL_POSITION, position);
    }

    mutable std::mutex m_mutex;
    const std::shared_ptr<Buffer> m_buffer;  // null for a stream
    const SndFormat m_format;
    const size_t m_streamSamples;
    uint32_t m_source = 0;
    bool m_isPlayed = false;
    bool m_hasPlace = false;
    bool m_isStreamEnded = false;
    TArray<Queued> m_queue, m_free;
};

class OpenAlDevice final : public ISndDevice {
public:
    Result<void> Init(bool) override {
        m_device = s_al.alcOpenDevice(s_name.empty() ? nullptr : s_name.c_str());
        if (!m_device) return Fail("OpenAL: failed to open default device: %s", OpenAlGetMixerFailure());
        m_context = s_al.alcCreateContext(m_device, nullptr);
        if (!m_context || !s_al.alcMakeContextCurrent(m_context)) {
            Close();
            return Fail("OpenAL: failed to create and select a context");
        }
        s_al.alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
        m_name = s_al.alcGetString(m_device, ALC_DEVICE_SPECIFIER);
        m_vendor = s_al.alGetString(AL_VENDOR);
        return {};
    }
    void Close() override {
        if (m_context) s_al.alcDestroyContext(m_context);
        if (m_device) s_al.alcCloseDevice(m_device);
        m_context = m_device = nullptr;
    }

    SndVoice CreateSound(uint32_t, const SndFormat& format, std::span<const int16_t> samples) override {
        auto buffer = std::make_shared<Buffer>();
        const auto bytes = static_cast<int32_t>(samples.size_bytes());
        s_al.alBufferData(buffer->name, FormatOf(format), samples.data(), bytes,
                          static_cast<int32_t>(format.rate));
        if (!Succeeded("making a sound")) return nullptr;
        return std::make_shared<OpenAlVoice>(std::move(buffer), format, 0);
    }
    SndVoice CreateStream(uint32_t, const SndFormat& format, size_t samples) override {
        return std::make_shared<OpenAlVoice>(nullptr, format, samples);
    }
    SndVoice Duplicate(const SndVoice& voice) override {
        const auto& original = static_cast<const OpenAlVoice&>(*voice);
        return std::make_shared<OpenAlVoice>(original.GetBuffer(), original.GetFormat(), 0);
    }

    void Set3dParams(const Snd3dParams& params) override { s_params = params; }
    void UpdateListener(const Coord3f& position, const Coord3f& front) override {
        s_al.alListenerfv(AL_POSITION, &position.x);
        // The world's axes are left-handed, OpenAL's are not.
        const float orientation[6] = {front.x, front.y, front.z, 0, 0, 1};
        s_al.alListenerfv(AL_ORIENTATION, orientation);
    }
    void SetReverb(const SndReverbProps& props) override {
        s_al.effects.setReverb({.gain = SndDbToGain(props.roomEffect),
                                .gainHigh = SndDbToGain(props.roomEffectHf),
                                .decaySeconds = props.decayTime,
                                .decayHighRatio = props.decayHfRatio,
                                .reflections = SndDbToGain(props.reflections),
                                .reflectionsDelay = props.reflectionsDelay,
                                .tail = SndDbToGain(props.reverb),
                                .tailDelay = props.reverbDelay,
                                .diffusion = props.environmentDiffusion});
    }
    void Update(uint32_t) override { s_al.alcProcessContext(m_context); }
    bool HasFailed() const override { return false; }

    std::string GetDeviceName() const override { return m_name; }
    std::string GetVendorName() const override { return m_vendor; }
    int GetReverbVersion() const override { return 4; }
    int Get2dChannelCount() const override { return SOURCES; }
    int Get3dChannelCount() const override { return SOURCES; }

private:
    void* m_device = nullptr;
    void* m_context = nullptr;
    std::string m_name, m_vendor;
};

}  // namespace

void SndDeviceSetOpenAlName(std::string name) { s_name = std::move(name); }

ISndDevice& SndDeviceGetOpenAl() {
    static OpenAlDevice s_device;
    return s_device;
}
