#include "Platform/Audio/OpenAl.h"

#include <cstring>
#include <deque>
#include <mutex>
#include <unordered_map>

#include "Base/Rtl/Math.h"
#include "Platform/Audio/AudioOutput.h"

namespace {

enum EError : int32_t {
    NO_ERROR = 0,
    INVALID_NAME = 0xA001,
    INVALID_VALUE = 0xA003,
    INVALID_OPERATION = 0xA004
};

struct Queued {
    uint32_t buffer;
    uint64_t firstFrame, endFrame;  // counted from the start of the stream
};

struct Source {
    AudioVoiceState state;
    AudioVoice voice;  // null until there is something to play
    uint32_t buffer = 0;
    bool isRelative = false;
    Coord3f position = {0, 0, 0};
    std::deque<Queued> queue;
    uint64_t queuedFrames = 0;  // since the start
};

// The program uses only one device at a time.
struct Device {
    AudioMixer mixer;
    std::unique_ptr<AudioOutput> output;
    std::string name = "Tessarine mixer";
    uint32_t lastName = 0;
    std::unordered_map<uint32_t, AudioClipPtr> buffers;
    std::unordered_map<uint32_t, Source> sources;
};

std::recursive_mutex s_mutex;
std::unique_ptr<Device> s_device;
int32_t s_error = NO_ERROR;
std::string s_failure;

void SetError(int32_t error) {
    if (!s_error) s_error = error;
}

// Calls the function with the named source, if it exists.
template <class Function>
void WithSource(uint32_t name, Function&& function) {
    const std::lock_guard lock(s_mutex);
    const auto found = s_device ? s_device->sources.find(name) : decltype(s_device->sources.end()){};
    if (!s_device || found == s_device->sources.end())
        SetError(INVALID_NAME);
    else
        function(found->second);
}

void Apply(Source& source) {
    AudioVoiceState& state = source.state;
    state.hasPlace = !source.isRelative;
    state.position = source.position;
    // A source that moves with the listener is treated as a point on a circle around him, with the speakers
    // at 30° to each side.
    const float length = MathLength(source.position);
    state.pan = source.isRelative && length > 0 ? 2 * source.position.x / length : 0;
    if (source.voice) s_device->mixer.Set(source.voice, state);
}

void* OpenDevice(const char* name) {
    const std::lock_guard lock(s_mutex);
    if (s_device) return nullptr;
    s_device = std::make_unique<Device>();
    if (name && !std::strcmp(name, "silent")) return s_device.get();
    auto output = AudioOutput::Open(s_device->mixer);
    if (!output) {
        s_failure = output.Error();
        s_device.reset();
        return nullptr;
    }
    s_device->output = std::move(*output);
    if (!s_device->output->GetName().empty()) s_device->name = s_device->output->GetName();
    return s_device.get();
}

char CloseDevice(void*) {
    const std::lock_guard lock(s_mutex);
    if (s_device) s_device->output.reset();
    s_device.reset();
    return 1;
}

void GenNames(int32_t count, uint32_t* names) {
    for (int32_t i = 0; i < count; ++i) names[i] = ++s_device->lastName;
}

void BufferData(uint32_t buffer, int32_t format, const void* data, int32_t bytes, int32_t rate) {
    const std::lock_guard lock(s_mutex);
    if (!s_device || !s_device->buffers.contains(buffer)) return SetError(INVALID_NAME);
    const bool isStereo = format == AL_FORMAT_STEREO16;
    if ((!isStereo && format != AL_FORMAT_MONO16) || bytes < 0 || rate <= 0) return SetError(INVALID_VALUE);
    auto clip = std::make_shared<AudioClip>();
    clip->rate = static_cast<uint32_t>(rate);
    clip->channels = isStereo ? 2 : 1;
    const size_t count = static_cast<size_t>(bytes) / (2 * clip->channels) * clip->channels;
    clip->samples.SetCountRaw(count);
    if (count) std::memcpy(clip->samples.data(), data, count * 2);
    s_device->buffers[buffer] = std::move(clip);
}

void DeleteSources(int32_t count, const uint32_t* names) {
    for (int32_t i = 0; i < count; ++i)
        WithSource(names[i], [&](Source& source) {
            if (source.voice) s_device->mixer.Remove(source.voice);
            s_device->sources.erase(names[i]);
        });
}

void SourceFloat(uint32_t name, int32_t what, float value) {
    WithSource(name, [&](Source& source) {
        switch (what) {
            case AL_GAIN: source.state.gain = value; break;
            case AL_PITCH: source.state.pitch = value; break;
            case AL_REFERENCE_DISTANCE: source.state.referenceDistance = value; break;
            case AL_MAX_DISTANCE: source.state.maximumDistance = value; break;
            case AL_ROLLOFF_FACTOR: source.state.rolloff = value; break;
            default: return SetError(INVALID_VALUE);
        }
        Apply(source);
    });
}

void SourceInt(uint32_t name, int32_t what, int32_t value) {
    WithSource(name, [&](Source& source) {
        if (what == AL_SOURCE_RELATIVE)
            source.isRelative = value;
        else if (what == AL_LOOPING)
            source.state.isLooping = value;
        else if (what == AL_BUFFER)
            source.buffer = static_cast<uint32_t>(value);
        else
            return SetError(INVALID_VALUE);
        Apply(source);
    });
}

size_t FrameBytes(const Source& source) {
    const uint32_t buffer = source.queue.empty() ? source.buffer : source.queue.front().buffer;
    const auto found = s_device->buffers.find(buffer);
    return found != s_device->buffers.end() && found->second ? found->second->channels * 2 : 2;
}

void GetSourceInt(uint32_t name, int32_t what, int32_t* value) {
    WithSource(name, [&](Source& source) {
        const uint64_t position = source.voice ? s_device->mixer.GetPosition(source.voice) : 0;
        if (what == AL_SOURCE_STATE) {
            *value = source.voice && s_device->mixer.IsPlaying(source.voice) ? AL_PLAYING : 0;
        } else if (what == AL_BUFFERS_QUEUED) {
            *value = static_cast<int32_t>(source.queue.size());
        } else if (what == AL_BUFFERS_PROCESSED) {
            *value = 0;
            for (const Queued& queued : source.queue) *value += queued.endFrame <= position;
        } else if (what == AL_BYTE_OFFSET) {
            const uint64_t start = source.queue.empty() ? 0 : source.queue.front().firstFrame;
            *value = static_cast<int32_t>((position - start) * FrameBytes(source));
        } else {
            SetError(INVALID_VALUE);
        }
    });
}

void Play(uint32_t name) {
    WithSource(name, [&](Source& source) {
        if (!source.voice) {
            const auto buffer = s_device->buffers.find(source.buffer);
            if (buffer == s_device->buffers.end() || !buffer->second) return SetError(INVALID_OPERATION);
            source.voice = s_device->mixer.AddVoice(buffer->second);
        } else if (source.queue.empty()) {
            s_device->mixer.Restart(source.voice);
        }
        source.state.isPlaying = true;
        Apply(source);
    });
}

void QueueBuffers(uint32_t name, int32_t count, const uint32_t* buffers) {
    WithSource(name, [&](Source& source) {
        for (int32_t i = 0; i < count; ++i) {
            const auto found = s_device->buffers.find(buffers[i]);
            if (found == s_device->buffers.end() || !found->second) return SetError(INVALID_NAME);
            const AudioClip& clip = *found->second;
            if (!source.voice) {
                source.voice = s_device->mixer.AddStream(clip.rate, clip.channels);
                Apply(source);
            }
            s_device->mixer.Queue(source.voice, clip.samples);
            const uint64_t start = std::exchange(source.queuedFrames, source.queuedFrames + clip.Frames());
            source.queue.push_back({buffers[i], start, source.queuedFrames});
        }
    });
}

void UnqueueBuffers(uint32_t name, int32_t count, uint32_t* buffers) {
    int32_t processed = 0;
    GetSourceInt(name, AL_BUFFERS_PROCESSED, &processed);
    WithSource(name, [&](Source& source) {
        if (count > processed) return SetError(INVALID_VALUE);
        for (int32_t i = 0; i < count; ++i) {
            buffers[i] = source.queue.front().buffer;
            source.queue.pop_front();
        }
    });
}

void SetListener(int32_t what, const float* values) {
    const std::lock_guard lock(s_mutex);
    static AudioListener s_listener;
    if (what == AL_POSITION) s_listener.position = {values[0], values[1], values[2]};
    if (what == AL_ORIENTATION) {
        s_listener.front = MathNormalize(Coord3f{values[0], values[1], values[2]});
        s_listener.right =
            MathNormalize(MathCross(s_listener.front, Coord3f{values[3], values[4], values[5]}));
    }
    if (s_device) s_device->mixer.SetListener(s_listener);
}

constexpr OpenAl s_mixer = {
    .alcOpenDevice = OpenDevice,
    .alcCloseDevice = CloseDevice,
    .alcCreateContext = [](void* device, const int32_t*) { return device; },
    .alcMakeContextCurrent = [](void*) -> char { return 1; },
    .alcProcessContext =
        [](void*) {
            const std::lock_guard lock(s_mutex);
            if (s_device && s_device->output) s_device->output->Update();
        },
    .alcDestroyContext = [](void*) {},
    .alcGetString = [](void*, int32_t) { return s_device ? s_device->name.c_str() : ""; },
    .alGetString = [](int32_t) { return "Tessarine"; },
    .alGetError =
        [] {
            const std::lock_guard lock(s_mutex);
            return std::exchange(s_error, NO_ERROR);
        },
    .alDistanceModel = [](int32_t) {},
    .alListenerfv = SetListener,
    .alGenBuffers =
        [](int32_t count, uint32_t* names) {
            const std::lock_guard lock(s_mutex);
            GenNames(count, names);
            for (int32_t i = 0; i < count; ++i) s_device->buffers[names[i]] = nullptr;
        },
    .alDeleteBuffers =
        [](int32_t count, const uint32_t* names) {
            const std::lock_guard lock(s_mutex);
            for (int32_t i = 0; s_device && i < count; ++i) s_device->buffers.erase(names[i]);
        },
    .alBufferData = BufferData,
    .alGenSources =
        [](int32_t count, uint32_t* names) {
            const std::lock_guard lock(s_mutex);
            GenNames(count, names);
            for (int32_t i = 0; i < count; ++i) s_device->sources[names[i]];
        },
    .alDeleteSources = DeleteSources,
    .alSourcef = SourceFloat,
    .alSourcefv =
        [](uint32_t name, int32_t what, const float* values) {
            WithSource(name, [&](Source& source) {
                if (what != AL_POSITION) return SetError(INVALID_VALUE);
                source.position = {values[0], values[1], values[2]};
                Apply(source);
            });
        },
    .alSourcei = SourceInt,
    .alGetSourcei = GetSourceInt,
    .alSourcePlay = Play,
    .alSourceStop =
        [](uint32_t name) {
            WithSource(name, [](Source& source) {
                source.state.isPlaying = false;
                Apply(source);
            });
        },
    .alSourceQueueBuffers = QueueBuffers,
    .alSourceUnqueueBuffers = UnqueueBuffers,
    .effects =
        {
            .setReverb =
                [](const AudioReverbProps& props) {
                    const std::lock_guard lock(s_mutex);
                    if (s_device) s_device->mixer.SetReverb(props);
                },
            .setSend =
                [](uint32_t name, float directLow, float directHigh, float reverbSend, float reverbHigh) {
                    WithSource(name, [&](Source& source) {
                        source.state.directLow = directLow;
                        source.state.directHigh = directHigh;
                        source.state.reverbSend = reverbSend;
                        source.state.reverbHigh = reverbHigh;
                        Apply(source);
                    });
                },
        },
};

}  // namespace

const OpenAl& OpenAlGetMixer() { return s_mixer; }
const std::string& OpenAlGetMixerFailure() { return s_failure; }

AudioMixer& OpenAlGetOpenMixer() {
    ASSERT(s_device);
    return s_device->mixer;
}
