// The program's own mixer with the interface of an OpenAL 1.1 library: a table of functions, and the
// constants of the public interface.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Platform/Audio/AudioMixer.h"

enum EOpenAl : int32_t {
    AL_NONE = 0,
    AL_SOURCE_RELATIVE = 0x202,
    AL_PITCH = 0x1003,
    AL_POSITION = 0x1004,
    AL_LOOPING = 0x1007,
    AL_BUFFER = 0x1009,
    AL_GAIN = 0x100A,
    AL_ORIENTATION = 0x100F,
    AL_SOURCE_STATE = 0x1010,
    AL_PLAYING = 0x1012,
    AL_BUFFERS_QUEUED = 0x1015,
    AL_BUFFERS_PROCESSED = 0x1016,
    AL_REFERENCE_DISTANCE = 0x1020,
    AL_ROLLOFF_FACTOR = 0x1021,
    AL_MAX_DISTANCE = 0x1023,
    AL_BYTE_OFFSET = 0x1026,
    AL_FORMAT_MONO16 = 0x1101,
    AL_FORMAT_STEREO16 = 0x1103,
    AL_VENDOR = 0xB001,
    AL_INVERSE_DISTANCE_CLAMPED = 0xD002,
    ALC_DEVICE_SPECIFIER = 0x1005,
};

// Extensions of the interface: the listener's room, and the effect of walls on a source.
struct OpenAlEffects {
    void (*setReverb)(const AudioReverbProps& props);
    void (*setSend)(uint32_t source, float directLow, float directHigh, float reverbSend, float reverbHigh);
};

struct OpenAl {
    void* (*alcOpenDevice)(const char* name);
    char (*alcCloseDevice)(void* device);
    void* (*alcCreateContext)(void* device, const int32_t* attributes);
    char (*alcMakeContextCurrent)(void* context);
    void (*alcProcessContext)(void* context);
    void (*alcDestroyContext)(void* context);
    const char* (*alcGetString)(void* device, int32_t name);
    const char* (*alGetString)(int32_t name);
    int32_t (*alGetError)();
    void (*alDistanceModel)(int32_t model);
    void (*alListenerfv)(int32_t name, const float* values);
    void (*alGenBuffers)(int32_t count, uint32_t* buffers);
    void (*alDeleteBuffers)(int32_t count, const uint32_t* buffers);
    void (*alBufferData)(uint32_t buffer, int32_t format, const void* data, int32_t bytes, int32_t rate);
    void (*alGenSources)(int32_t count, uint32_t* sources);
    void (*alDeleteSources)(int32_t count, const uint32_t* sources);
    void (*alSourcef)(uint32_t source, int32_t name, float value);
    void (*alSourcefv)(uint32_t source, int32_t name, const float* values);
    void (*alSourcei)(uint32_t source, int32_t name, int32_t value);
    void (*alGetSourcei)(uint32_t source, int32_t name, int32_t* value);
    void (*alSourcePlay)(uint32_t source);
    void (*alSourceStop)(uint32_t source);
    void (*alSourceQueueBuffers)(uint32_t source, int32_t count, const uint32_t* buffers);
    void (*alSourceUnqueueBuffers)(uint32_t source, int32_t count, uint32_t* buffers);
    OpenAlEffects effects;
};

// The program's own mixer. Its devices play through the speakers, or silently with the name "silent".
const OpenAl& OpenAlGetMixer();
// The mixer of the open device. Tests use it to render without an output.
AudioMixer& OpenAlGetOpenMixer();

// Why the device couldn't be opened the last time.
const std::string& OpenAlGetMixerFailure();
