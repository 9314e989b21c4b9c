#include "Platform/Audio/AudioOutput.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <thread>

#include "Base/Rtl/Prop.h"

namespace {

// Stands at an hour of playing, when the readings are long past the sign's change.
struct LateClock final : IClock {
    uint32_t ms = 0x80000000 + 3'600'000;

    uint32_t GetMs() override { return ms; }
    uint64_t GetFileTime() override { return 0; }
};

}  // namespace

// A headset that is unplugged: sound goes on through another device.
TEST(AudioOutput, FindsAnotherDeviceWhenItsOwnIsGone) {
    LateClock clock;
    PropContext context(true, &clock);
    const CPropScope scope(&context);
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
    const auto unplug = [&] {
        for (SDL_AudioDeviceID device = 2; (*output)->IsAlive() && device < 20; ++device)
            SDL_CloseAudioDevice(device);
        return !(*output)->IsAlive();
    };
    EXPECT_TRUE(goesOn());
    ASSERT_TRUE(unplug());
    (*output)->Update();
    EXPECT_TRUE((*output)->IsAlive());
    EXPECT_TRUE(goesOn());

    // Looking takes a moment, so it doesn't do so in each frame.
    ASSERT_TRUE(unplug());
    (*output)->Update();
    EXPECT_FALSE((*output)->IsAlive());
    clock.ms += 3000;
    (*output)->Update();
    EXPECT_TRUE((*output)->IsAlive());
}
