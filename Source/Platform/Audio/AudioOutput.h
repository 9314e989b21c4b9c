// Outputs for a mixer: the player's speakers, or a file.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Base/Rtl/Result.h"
#include "Platform/Audio/AudioMixer.h"

// Plays until it is destroyed, on its own thread. The mixer must outlive it.
class AudioOutput {
public:
    static Result<std::unique_ptr<AudioOutput>> Open(AudioMixer& mixer);
    ~AudioOutput();
    AudioOutput(const AudioOutput&) = delete;
    AudioOutput& operator=(const AudioOutput&) = delete;

    const std::string& GetName() const { return m_name; }
    // False if the device has gone, for example an unplugged headset.
    bool IsAlive() const;
    // Call it each frame: it looks for another device if the present one has gone. Until there is one, no
    // sound is mixed or played.
    void Update();

private:
    explicit AudioOutput(AudioMixer& mixer) : m_mixer(mixer) {}
    bool OpenDevice();

    AudioMixer& m_mixer;
    uint32_t m_device = 0;
    std::optional<uint32_t> m_triedMs;  // when it last looked for another device
    std::string m_name;
};
