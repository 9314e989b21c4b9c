#include "Platform/Audio/AudioOutput.h"

#include <SDL2/SDL.h>

#include "Base/Os/Library.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"

// About 23 ms: short enough that sounds match the picture, long enough for a busy computer.
constexpr uint16_t OUTPUT_FRAMES = 1024;

// SDL may play through ALSA, which prints an error to the terminal for each missing device.
static void IgnoreAlsaError(const char*, int, const char*, int, const char*, ...) {}
static void SilenceAlsa() {
    static const auto s_library = OsLibrary::Load("libasound.so.2");
    int (*setHandler)(decltype(&IgnoreAlsaError)) = nullptr;
    if (s_library && (*s_library)->Bind("snd_lib_error_set_handler", setHandler)) setHandler(IgnoreAlsaError);
}

Result<std::unique_ptr<AudioOutput>> AudioOutput::Open(AudioMixer& mixer) {
    SilenceAlsa();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO)) return Fail("no sound: %s", SDL_GetError());
    std::unique_ptr<AudioOutput> output(new AudioOutput(mixer));
    if (!output->OpenDevice()) return Fail("no sound: %s", SDL_GetError());
    return output;
}

AudioOutput::~AudioOutput() {
    if (m_device) SDL_CloseAudioDevice(m_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool AudioOutput::OpenDevice() {
    SDL_AudioSpec wanted{}, got{};
    wanted.freq = AUDIO_RATE;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = OUTPUT_FRAMES;
    wanted.userdata = &m_mixer;
    wanted.callback = [](void* user, uint8_t* bytes, int count) {
        static_cast<AudioMixer*>(user)->Render(
            {reinterpret_cast<int16_t*>(bytes), static_cast<size_t>(count) / 2});
    };
    const uint32_t device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &got, 0);
    if (!device) return false;
    // Only one device may call the mixer. A new device is paused until SDL_PauseAudioDevice starts it.
    if (m_device && m_device != device) SDL_CloseAudioDevice(m_device);
    m_device = device;
    char* name = nullptr;
    SDL_AudioSpec preferred;
    if (SDL_GetDefaultAudioInfo(&name, &preferred, 0) == 0 && name) m_name = name;
    SDL_free(name);
    SDL_PauseAudioDevice(m_device, 0);
    return true;
}

bool AudioOutput::IsAlive() const { return SDL_GetAudioDeviceStatus(m_device) != SDL_AUDIO_STOPPED; }

void AudioOutput::Update() {
    constexpr uint32_t againMs = 3000;  // not each frame, since looking may take a moment
    const uint32_t now = TimeGetMs();
    if (IsAlive() || (m_triedMs && now - *m_triedMs < againMs)) return;
    m_triedMs = now;
    if (OpenDevice()) LogPrintf(LOG_PERF, "Sound goes on through '%s'", m_name);
}
