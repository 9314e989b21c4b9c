#include "Platform/Audio/AudioOutput.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <thread>

// A headset that is unplugged: sound goes on through another device.
TEST(AudioOutput, FindsAnotherDeviceWhenItsOwnIsGone) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    AudioMixer mixer;
    auto clip = std::make_shared<AudioClip>(AudioClip{AUDIO_RATE, 1, {}});
    clip->samples.SetCount(AUDIO_RATE * 60);
    const AudioVoice voice = mixer.AddVoice(clip);
    mixer.Set(voice, {.isPlaying = true});
    const auto goesOn = [&] {
        const uint64_t before = mixer.GetPosition(voice);
        for (int i = 0; i < 6000 && mixer.GetPosition(voice) == before; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return mixer.GetPosition(voice) > before;
    };
    auto output = AudioOutput::Open(mixer);
    unsetenv("SDL_AUDIODRIVER");
    ASSERT_TRUE(output) << output.Error();
    EXPECT_TRUE(goesOn());
    for (SDL_AudioDeviceID device = 2; (*output)->IsAlive() && device < 20; ++device)
        SDL_CloseAudioDevice(device);
    ASSERT_FALSE((*output)->IsAlive());
    (*output)->Update();
    EXPECT_TRUE((*output)->IsAlive());
    EXPECT_TRUE(goesOn());
}
