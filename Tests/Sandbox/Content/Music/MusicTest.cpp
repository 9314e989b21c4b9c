// Sounds and music, as a client decodes them.
#include <gtest/gtest.h>

#include <cmath>

#include "Base/Rtl/Math.h"
#include "Engine/Sound/Mp3/Mp3Decoder.h"
#include "Engine/Sound/SndTask.h"
#include "Sandbox/Content/Audio/Loudness.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Music/Tune.h"

namespace {

// One entry for each channel, without what the header drops.
TArray<TArray<float>> Decode(const ByteArray& file) {
    const SndFileHeader header = SndFileReadHeader(file);
    CMp3Decoder decoder;
    const uint32_t channels = decoder.Open(header.frames)->channels;
    TArray<int16_t> samples;
    int16_t frame[MP3_MAX_FRAME_SAMPLES];
    while (const size_t count = decoder.DecodeFrame(frame).samples) samples.Append({frame, count});
    TArray<TArray<float>> result;
    result.SetCount(channels);
    for (size_t i = header.skipStart; i < samples.Count() - header.skipEnd; ++i)
        result[i % channels].Add(float(samples[i]) / 32768);
    return result;
}

float GetPower(std::span<const float> samples, float hertz) {
    double sine = 0, cosine = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const double radians = 2 * double(MATH_PI) * hertz * double(i) / SYNTH_RATE;
        sine += samples[i] * std::sin(radians), cosine += samples[i] * std::cos(radians);
    }
    return float(sine * sine + cosine * cosine);
}

}  // namespace

TEST(Loudness, MeasuresAsTheStandardSays) {
    TArray<float> tone, quiet;
    tone.SetCount(3 * SYNTH_RATE);
    for (size_t i = 0; i < tone.Count(); ++i)
        tone[i] = std::sin(2 * MATH_PI * std::fmod(997 * float(i) / SYNTH_RATE, 1.0f));
    for (const float sample : tone) quiet.Add(sample / 10);
    const TArray<float> both[] = {tone, tone};
    EXPECT_NEAR(LoudnessMeasure({&tone, 1}, SYNTH_RATE), -3.01f, 0.05f);
    EXPECT_NEAR(LoudnessMeasure(both, SYNTH_RATE), 0, 0.05f);
    EXPECT_NEAR(LoudnessMeasure({&quiet, 1}, SYNTH_RATE), -23.01f, 0.05f);
    // A pause isn't part of it.
    tone.SetCount(30 * SYNTH_RATE);
    EXPECT_NEAR(LoudnessMeasure({&tone, 1}, SYNTH_RATE), -3.01f, 0.4f);
}

TEST(Synth, AllSoundsAreEquallyLoud) {
    CSynth hiss(1), bell(2);
    hiss.AddNoise({.envelope = {.hold = 1, .gain = 0.01f}, .frequency = 3000});
    bell.AddTone({.envelope = {.decay = 0.5f, .gain = 5}, .frequency = 200, .partials = SYNTH_METAL});
    for (const ByteArray& file : {hiss.Encode(), bell.Encode()})
        EXPECT_NEAR(LoudnessMeasure(Decode(file), SYNTH_RATE), -20, 1);
}

TEST(Music, ReadsAbc) {
    const MusicScore score = MusicReadScore(R"("Bm"B,2c3/2^A/ | "F#"F'2_b2 | "Eb"z2f2 |)", 2);
    const MusicNote notes[] = {{59, 0, 2}, {73, 2, 1.5f}, {70, 3.5f, 0.5f},
                               {78, 4, 2}, {82, 6, 2},    {78, 10, 2}};
    ASSERT_EQ(score.notes.Count(), std::size(notes));
    for (size_t i = 0; i < std::size(notes); ++i) {
        EXPECT_EQ(score.notes[i].pitch, notes[i].pitch) << i;
        EXPECT_EQ(score.notes[i].start, notes[i].start) << i;
        EXPECT_EQ(score.notes[i].length, notes[i].length) << i;
    }
    EXPECT_EQ(score.GetChord(3.5f).root, 11);
    EXPECT_EQ(score.GetChord(3.5f).third, 3);
    EXPECT_EQ(score.GetChord(4).root, 6);
    EXPECT_EQ(score.GetChord(11).root, 3);
    EXPECT_EQ(score.GetChord(11).length, 4);
    EXPECT_EQ(score.StepDown(74), 73);  // the key has C sharp
    EXPECT_EQ(score.StepDown(73), 71);
}

TEST(Music, EachVoiceIsInTune) {
    for (uint32_t voice = 0; voice < MUSIC_VOICES; ++voice)
        for (const auto& [pitch, hertz] : {std::pair(57, 220.0f), {81, 880.0f}}) {
            CBand band(1.5f);
            band.Play(EMusicVoice(voice), {.start = 0, .seconds = 1.5f, .pitch = pitch});
            const TArray<TArray<float>> heard = Decode(band.Encode());
            const auto samples = std::span(heard[0]).subspan(SYNTH_RATE / 4, SYNTH_RATE);
            float best = 0, loudest = 0;
            for (float near = 0.98f; near < 1.02f; near += 0.001f)
                if (const float power = GetPower(samples, near * hertz); power > loudest)
                    loudest = power, best = near;
            EXPECT_NEAR(best, 1, 0.004f) << voice << " " << pitch;
        }
}

// What still rings at the end goes on at the start.
TEST(Music, RepeatsWithoutASeam) {
    CBand band(2);
    band.Play(MUSIC_FLUTE, {.start = 0.5f, .seconds = 2, .pitch = 60});
    const TArray<TArray<float>> heard = Decode(band.Encode(2));
    EXPECT_EQ(heard[0].Count(), 2 * SYNTH_RATE);
    const auto getPower = [&](size_t start) {
        float power = 0;
        for (size_t i = 0; i < SYNTH_RATE / 50; ++i)
            power += std::pow(heard[0][(start + i) % heard[0].Count()], 2.0f);
        return power;
    };
    const float before = getPower(2 * SYNTH_RATE - SYNTH_RATE / 10);
    EXPECT_GT(before, 1);
    EXPECT_NEAR(getPower(2 * SYNTH_RATE - SYNTH_RATE / 100), before, before / 5);
    EXPECT_LT(std::abs(heard[0][0] - heard[0].Top()), 0.05f);
}
