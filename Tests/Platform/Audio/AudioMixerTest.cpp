#include "Platform/Audio/AudioMixer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <thread>

namespace {

AudioClipPtr Tone(float hz, float seconds, uint32_t rate = AUDIO_RATE, uint32_t channels = 1) {
    auto clip = std::make_shared<AudioClip>();
    clip->rate = rate;
    clip->channels = channels;
    const auto frames = static_cast<size_t>(seconds * static_cast<float>(rate));
    for (size_t i = 0; i < frames; ++i)
        for (uint32_t c = 0; c < channels; ++c)
            clip->samples.Add(static_cast<int16_t>(
                std::lrint(16000 * std::sin(6.2831853 * hz * static_cast<double>(i) / rate))));
    return clip;
}

struct Heard {
    std::vector<int16_t> samples;

    // Root mean square of one side, from one second to another.
    double Level(int side, double from, double to) const {
        double sum = 0;
        const auto first = static_cast<size_t>(from * AUDIO_RATE),
                   last = static_cast<size_t>(to * AUDIO_RATE);
        for (size_t i = first; i < last; ++i) sum += std::pow(samples[2 * i + static_cast<size_t>(side)], 2);
        return std::sqrt(sum / static_cast<double>(last - first));
    }
    // A click is a bend that no tone of this pitch and loudness has.
    double SharpestBend() const {
        double worst = 0;
        for (size_t i = 4; i < samples.size(); ++i)
            worst = std::max<double>(worst, std::abs(samples[i] - 2 * samples[i - 2] + samples[i - 4]));
        return worst;
    }
};

Heard Listen(AudioMixer& mixer, double seconds) {
    Heard heard{std::vector<int16_t>(static_cast<size_t>(seconds * AUDIO_RATE) * 2)};
    // Outputs ask for as much as they like.
    constexpr size_t piece = 200;
    for (size_t at = 0; at < heard.samples.size(); at += piece)
        mixer.Render(std::span(heard.samples).subspan(at, std::min(piece, heard.samples.size() - at)));
    return heard;
}

}  // namespace

TEST(AudioMixer, LoudnessFollowsDistanceAndDirection) {
    AudioMixer mixer({.isSilentBeyondMaximum = true});
    const AudioVoice voice = mixer.AddVoice(Tone(500, 1));
    AudioVoiceState state{.isPlaying = true, .isLooping = true, .hasPlace = true};
    state.referenceDistance = 100;
    state.maximumDistance = 1000;
    auto levelsAt = [&](Coord3f position) {
        state.position = position;
        mixer.Set(voice, state);
        Listen(mixer, 0.05);
        const Heard heard = Listen(mixer, 0.1);
        return std::pair(heard.Level(0, 0, 0.1), heard.Level(1, 0, 0.1));
    };
    const auto [near, nearRight] = levelsAt({0, 100, 0});
    EXPECT_NEAR(near, nearRight, 1);
    EXPECT_NEAR(levelsAt({0, 50, 0}).first, near, 1);  // no louder inside the reference distance
    EXPECT_NEAR(levelsAt({0, 200, 0}).first, near / 2, near * 0.01);
    EXPECT_NEAR(levelsAt({0, 800, 0}).first, near / 8, near * 0.01);
    EXPECT_EQ(levelsAt({0, 1001, 0}).first, 0);
    const auto [left, right] = levelsAt({200, 0, 0});
    EXPECT_LT(left, right * 0.01);
    EXPECT_NEAR(right, near / 2 * std::sqrt(2.0), near * 0.01);
}

TEST(AudioMixer, PitchChangesTheToneAndTheLength) {
    AudioMixer mixer;
    for (const auto& [rate, pitch] :
         {std::pair(48000u, 2.0f), std::pair(22050u, 1.0f), std::pair(44100u, 0.5f)}) {
        const AudioVoice voice = mixer.AddVoice(Tone(400, 1, rate));
        mixer.Set(voice, {.pitch = pitch, .isPlaying = true});
        const Heard heard = Listen(mixer, 0.4);
        int crossings = 0;
        for (size_t i = 2; i < heard.samples.size(); i += 2)
            crossings += heard.samples[i - 2] < 0 && heard.samples[i] >= 0;
        EXPECT_NEAR(crossings / 0.4, 400 * pitch, 5) << rate;
        Listen(mixer, 1 / pitch - 0.45);
        EXPECT_TRUE(mixer.IsPlaying(voice)) << rate;
        Listen(mixer, 0.1);
        EXPECT_FALSE(mixer.IsPlaying(voice)) << rate;
        mixer.Remove(voice);
    }
}

TEST(AudioMixer, NeverClicks) {
    AudioMixer mixer;
    // Whole waves, so that the loop's seam is smooth by itself.
    const AudioVoice voice = mixer.AddVoice(Tone(480, 0.1f));
    mixer.Set(voice, {.isPlaying = true, .isLooping = true});
    const double smooth = Listen(mixer, 0.09).SharpestBend();
    EXPECT_LT(Listen(mixer, 0.5).SharpestBend(), smooth * 1.5);  // over the seam
    mixer.Set(voice, {.gain = 0.1f, .pan = 1, .isPlaying = true, .isLooping = true});
    EXPECT_LT(Listen(mixer, 0.1).SharpestBend(), smooth * 3);
    mixer.Set(voice, {.isPlaying = true, .isLooping = true});
    Listen(mixer, 0.1021);
    mixer.Remove(voice);  // in the middle of a wave
    const Heard end = Listen(mixer, 0.1);
    EXPECT_LT(end.SharpestBend(), smooth * 3);
    EXPECT_EQ(end.Level(0, 0.05, 0.1), 0);
}

// A crowd goes back a little, all of it together, so that nothing is cut off.
TEST(AudioMixer, ACrowdIsLoudButClean) {
    AudioMixer mixer;
    const double alone = [&] {
        const AudioVoice voice = mixer.AddVoice(Tone(500, 1));
        mixer.Set(voice, {.isPlaying = true});
        const Heard heard = Listen(mixer, 0.1);
        mixer.Remove(voice);
        return heard.SharpestBend() / heard.Level(0, 0, 0.1);
    }();
    std::vector<AudioVoice> crowd;
    for (int i = 0; i < 20; ++i) {
        crowd.push_back(mixer.AddVoice(Tone(500, 1)));
        mixer.Set(crowd.back(), {.isPlaying = true});
    }
    Listen(mixer, 0.1);
    const Heard heard = Listen(mixer, 0.5);
    EXPECT_GT(heard.Level(0, 0, 0.5), 20000);
    EXPECT_LT(heard.SharpestBend() / heard.Level(0, 0, 0.5), alone * 1.2);
}

TEST(AudioMixer, StreamsGoOnWithoutASeam) {
    AudioMixer mixer;
    const AudioClipPtr tone = Tone(440, 1, 44100, 2);
    const AudioVoice stream = mixer.AddStream(44100, 2);
    mixer.Set(stream, {.isPlaying = true});
    Heard heard;
    for (size_t at = 0; at < tone->samples.Count();) {
        const size_t count = std::min<size_t>(4410, tone->samples.Count() - at);
        mixer.Queue(stream, std::span(tone->samples).subspan(at, count));
        at += count;
        const Heard part = Listen(mixer, 0.04);
        heard.samples.insert(heard.samples.end(), part.samples.begin(), part.samples.end());
    }
    AudioMixer other;
    const AudioVoice clip = other.AddVoice(tone);
    other.Set(clip, {.isPlaying = true});
    const Heard whole = Listen(other, static_cast<double>(heard.samples.size()) / 2 / AUDIO_RATE);
    EXPECT_EQ(heard.samples, whole.samples);
    EXPECT_TRUE(mixer.IsPlaying(stream));
    Listen(mixer, 1);
    EXPECT_FALSE(mixer.IsPlaying(stream));
    EXPECT_EQ(mixer.GetQueued(stream), 0u);
}

TEST(AudioMixer, RoomsAnswerAndWallsMuffle) {
    AudioMixer mixer;
    mixer.SetReverb({.gain = 1, .decaySeconds = 2});
    const AudioVoice voice = mixer.AddVoice(Tone(600, 0.1f));
    mixer.Set(voice, {.isPlaying = true, .reverbSend = 1});
    Listen(mixer, 0.15);
    const Heard tail = Listen(mixer, 3);
    const double early = tail.Level(0, 0, 0.2), late = tail.Level(0, 1, 1.2);
    EXPECT_GT(early, 100);
    // 60 decibels in two seconds.
    EXPECT_NEAR(20 * std::log10(early / late), 30, 6);

    AudioMixer dry;
    auto levelOf = [&](float hz, float low, float high) {
        const AudioVoice source = dry.AddVoice(Tone(hz, 1));
        dry.Set(source, {.isPlaying = true, .directLow = low, .directHigh = high});
        const double level = Listen(dry, 0.2).Level(0, 0.1, 0.2);
        dry.Remove(source);
        Listen(dry, 0.1);
        return level;
    };
    EXPECT_LT(levelOf(8000, 0.8f, 0.1f), levelOf(8000, 1, 1) * 0.25);
    EXPECT_GT(levelOf(100, 0.8f, 0.1f), levelOf(100, 1, 1) * 0.7);
}
