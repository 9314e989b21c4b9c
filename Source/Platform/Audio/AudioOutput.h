// Where a mixer's sound goes: the player's speakers, or a file that a test or a person can listen to.
#pragma once

#include <memory>
#include <string>

#include "Base/Rtl/Result.h"
#include "Platform/Audio/AudioMixer.h"

// Plays from its making until it goes, from a thread of its own. The mixer outlives it.
class AudioOutput {
public:
    static Result<std::unique_ptr<AudioOutput>> Open(AudioMixer& mixer);
    ~AudioOutput();
    AudioOutput(const AudioOutput&) = delete;
    AudioOutput& operator=(const AudioOutput&) = delete;

    const std::string& GetName() const { return m_name; }
    // False once the device is gone, as when a headset is unplugged.
    bool IsAlive() const;
    // Once a frame: looks for another device when this one is gone. Until there is one, the mixer goes on
    // unheard.
    void Update();

private:
    explicit AudioOutput(AudioMixer& mixer) : m_mixer(mixer) {}
    bool OpenDevice();

    AudioMixer& m_mixer;
    uint32_t m_device = 0;
    uint32_t m_tryMs = 0;  // when to look for another device
    std::string m_name;
};

// A WAV file of stereo samples at the mixer's rate.
Result<void> AudioWriteFile(const std::string& path, std::span<const int16_t> samples);
