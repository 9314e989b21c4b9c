#include "Platform/Audio/AudioOutput.h"

#include <SDL2/SDL.h>

#include "Base/File/File.h"
#include "Base/Rtl/ByteCursor.h"

// About 23 ms: short enough for a stroke to sound when it hits, long enough for a busy machine.
constexpr uint16_t OUTPUT_FRAMES = 1024;

Result<std::unique_ptr<AudioOutput>> AudioOutput::Open(AudioMixer& mixer) {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO)) return Fail("no sound: %s", SDL_GetError());
    std::unique_ptr<AudioOutput> output(new AudioOutput);
    SDL_AudioSpec wanted{}, got{};
    wanted.freq = AUDIO_RATE;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = OUTPUT_FRAMES;
    wanted.userdata = &mixer;
    wanted.callback = [](void* user, uint8_t* bytes, int count) {
        static_cast<AudioMixer*>(user)->Render(
            {reinterpret_cast<int16_t*>(bytes), static_cast<size_t>(count) / 2});
    };
    char* name = nullptr;
    SDL_AudioSpec preferred;
    if (SDL_GetDefaultAudioInfo(&name, &preferred, 0) == 0 && name) output->m_name = name;
    SDL_free(name);
    output->m_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &got, 0);
    if (!output->m_device) return Fail("no sound: %s", SDL_GetError());
    SDL_PauseAudioDevice(output->m_device, 0);
    return output;
}

AudioOutput::~AudioOutput() {
    if (m_device) SDL_CloseAudioDevice(m_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool AudioOutput::IsAlive() const { return SDL_GetAudioDeviceStatus(m_device) != SDL_AUDIO_STOPPED; }

Result<void> AudioWriteFile(const std::string& path, std::span<const int16_t> samples) {
    const auto bytes = std::as_bytes(samples);
    const auto size = static_cast<uint32_t>(bytes.size());
    ByteWriter writer;
    const auto text = [&](const char* tag) { writer.WriteBytes(std::as_bytes(std::span(tag, 4))); };
    text("RIFF");
    writer.Write(size + 36);
    text("WAVE");
    text("fmt ");
    writer.Write(uint32_t(16));
    writer.Write(uint16_t(1));
    writer.Write(uint16_t(2));
    writer.Write(AUDIO_RATE);
    writer.Write(AUDIO_RATE * 4);
    writer.Write(uint16_t(4));
    writer.Write(uint16_t(16));
    text("data");
    writer.Write(size);
    writer.WriteBytes(bytes);
    return FileWrite(FilePath::FromDisk(path), writer.Bytes());
}
