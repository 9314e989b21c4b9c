#include "Engine/Sound/Snd.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <thread>

#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Base/Services/Riff.h"
#include "Base/Services/Settings.h"
#include "Engine/Sound/SndCache.h"
#include "Engine/Sound/SndState.h"
#include "Platform/Audio/OpenAl.h"
#include "Tests/Engine/Sound/Mp3/Mp3Encode.h"

namespace {

std::string TestPath(const std::string& name) {
    return testing::TempDir() + "SndTest" + std::to_string(getpid()) + name;
}

FilePath WriteTestFile(const std::string& name, std::span<const std::byte> bytes) {
    const std::string path = TestPath(name);
    EXPECT_TRUE(FileWrite(FilePath::FromDisk(path), bytes));
    return FilePath::FromDisk(path);
}

FilePath MakeTone(double seconds, const std::string& name = "tone.mp3") {
    return WriteTestFile(name, Mp3Encode({44100, 1, 64, MONO}, seconds));
}

// Its files lie beside it.
FilePath MakeScript(const std::string& name, std::span<const uint8_t> code, std::u16string_view file = {}) {
    CRiffWriter writer(RIFF_TYPE_SOUND_SCRIPT);
    ByteWriter names;
    names.WriteString(std::u16string(file));
    writer.Set(1, names.Take());
    writer.Set(2, ByteArray(std::as_bytes(code)));
    return WriteTestFile(name, writer.Save());
}

class Snd : public testing::Test, IClock {
protected:
    void Start(ESndDevice device) {
        SndSetDeviceChoice(device);
        SndDeviceSetOpenAlName("silent");
        SndInit(1);
        ASSERT_EQ(SndGetState().IsOn(), device != SND_DEVICE_NONE);
    }
    ~Snd() override {
        SndShutdown();
        SndSetDeviceChoice(SND_DEVICE_DEFAULT);
        for (const auto& entry : std::filesystem::directory_iterator(testing::TempDir()))
            if (entry.path().string().starts_with(TestPath(""))) std::filesystem::remove(entry.path());
    }

    // Turns the clock, and gives the decode thread real time for its work.
    void Pass(uint32_t ms) {
        for (uint32_t passed = 0; passed < ms; passed += 20) {
            m_ms += 20;
            SndUpdate();
            std::this_thread::sleep_for(std::chrono::microseconds(500));
        }
    }
    template <class Condition>
    bool PassUntil(Condition&& condition, uint32_t ms = 20000) {
        for (uint32_t passed = 0; passed < ms && !condition(); passed += 20) Pass(20);
        return condition();
    }
    // What comes out of the speakers in the next frame, as root mean squares.
    static std::pair<double, double> Listen(double seconds = 0.1) {
        std::vector<int16_t> samples(static_cast<size_t>(seconds * AUDIO_RATE) * 2);
        OpenAlGetOpenMixer().Render(samples);
        double left = 0, right = 0;
        for (size_t i = 0; i < samples.size(); i += 2)
            left += std::pow(samples[i], 2), right += std::pow(samples[i + 1], 2);
        const double count = static_cast<double>(samples.size()) / 2;
        return {std::sqrt(left / count), std::sqrt(right / count)};
    }

    uint32_t GetMs() override { return m_ms; }
    uint64_t GetFileTime() override { return 0; }

    uint32_t m_ms = 1000;
    PropContext m_context{true, this};
    CPropScope m_scope{&m_context};
};

}  // namespace

TEST_F(Snd, PlaysToTheEndOrUntilItsHandleGoes) {
    Start(SND_DEVICE_MUTE);
    const FilePath tone = MakeTone(1);
    HSound once = SndPlay(tone, SND_TYPE_EFFECT);
    HSound loop = SndPlay(tone, SND_TYPE_EFFECT | SND_FLAG_LOOPING);
    SndPlay(tone, SND_TYPE_EFFECT);  // its handle is gone at once, which doesn't matter
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 3; }));
    EXPECT_EQ(SndPlay(tone, SND_TYPE_EFFECT | SND_FLAG_UNIQUE).GetId() == nullptr, false);
    Pass(500);
    EXPECT_TRUE(SndIsActive(once));
    Pass(1000);
    EXPECT_FALSE(SndIsActive(once));
    EXPECT_EQ(SndGetPerfValue(SND_PERF_VOICES), 1u);
    loop.Close();
    Pass(20);
    EXPECT_EQ(SndGetPerfValue(SND_PERF_VOICES), 0u);
}

TEST_F(Snd, OnlyTheNearestLoopsOfACategoryHaveVoices) {
    const std::string categories = "[fire]\nMinSounds=2\nMaxSounds=2\n[default]\nMinSounds=2\nMaxSounds=2\n";
    SndLoadCategories(WriteTestFile("categories.ini", std::as_bytes(std::span(categories))));
    Start(SND_DEVICE_MUTE);
    const FilePath tone = MakeTone(1);
    std::vector<HSound> fires;
    for (const float x : {0.0f, 1000.0f, 2000.0f})
        fires.push_back(SndPlay3d(tone, SND_TYPE_EFFECT | SND_FLAG_LOOPING, {x, 0, 0}));
    const auto heard = [&] {
        std::string list;
        for (const HSound& fire : fires) list += HandleGetObject(fire)->sound->HasVoice() ? 'x' : '.';
        return list;
    };
    EXPECT_TRUE(PassUntil([&] { return heard() == "xx."; })) << heard();
    SndSetListener({2500, 0, 0}, {0, 1, 0});
    Pass(300);
    EXPECT_EQ(heard(), ".xx");
    SndSetListener({50000, 0, 0}, {0, 1, 0});
    Pass(300);
    EXPECT_EQ(heard(), "...");
}

TEST_F(Snd, IsHeardFromWhereItIs) {
    Start(SND_DEVICE_OPENAL);
    SndSetListener({0, 0, 0}, {0, 1, 0});
    const FilePath tone = MakeTone(1);
    HSound sound = SndPlay3d(tone, SND_TYPE_EFFECT | SND_FLAG_LOOPING, {-400, 0, 0});
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }));
    const auto [left, right] = Listen(0.5);
    EXPECT_GT(left, 500);
    EXPECT_LT(right, left / 10);
    SndSetListener({0, 0, 0}, {0, -1, 0});  // turned right round
    Pass(100);
    Listen();
    const auto [turnedLeft, turnedRight] = Listen(0.5);
    EXPECT_LT(turnedLeft, turnedRight / 10);
    SndSetTypeVolume(SND_TYPE_EFFECT, 0.1f);
    Listen();
    EXPECT_NEAR(Listen(0.5).second, turnedRight / 10, turnedRight / 50);
    SndFadeOut(sound, 100);
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    Listen();
    EXPECT_LT(Listen().second, 1);
}

// A sound that couldn't be heard or decoded when it was first asked for must play the next time.
TEST_F(Snd, WhatWasMutedPlaysLater) {
    Start(SND_DEVICE_MUTE);
    const FilePath tone = MakeTone(1);
    SndSetTypeVolume(SND_TYPE_EFFECT, 0);
    HSound sound = SndPlay(tone, SND_TYPE_EFFECT);
    EXPECT_TRUE(PassUntil([&] { return !SndIsActive(sound); }, 1000));
    SndSetTypeVolume(SND_TYPE_EFFECT, 1);
    sound = SndPlay(tone, SND_TYPE_EFFECT);
    EXPECT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }));
}

TEST_F(Snd, LongFilesStream) {
    Start(SND_DEVICE_OPENAL);
    const FilePath tone = WriteTestFile("long.mp3", Mp3Encode({44100, 2, 320, STEREO}, 8));
    HSound sound = SndPlay(tone, SND_TYPE_EFFECT);
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_STREAMS) == 1; }));
    double heard = 0;
    for (; SndIsActive(sound) && heard < 20; heard += 1) {
        EXPECT_GT(Listen(1).first, heard < 7 ? 100 : -1) << heard;
        std::this_thread::sleep_for(std::chrono::milliseconds(170));
        Pass(20);
    }
    EXPECT_NEAR(heard, 9, 1);
    EXPECT_EQ(SndGetPerfValue(SND_PERF_CACHE_BYTES), 0u);
}

namespace {
enum : uint8_t {
    PUSHI = 2,
    ADD = 4,
    SUB,
    LT,
    JZ,
    JNZ,
    JMP,
    END,
    WAIT,
    RAND,
    PLAY,
    DURATION = 19,
    CATEGORY = 24,
    WAITCHILD = 27,
    CALL = 37,
    RANDX = 39,
    SETGLOBAL = 46,
    GETGLOBAL = 47
};
constexpr uint32_t RESULT = 7;

std::vector<uint8_t> Push(int32_t value) {
    const auto v = static_cast<uint32_t>(value);
    return {PUSHI, uint8_t(v), uint8_t(v >> 8), uint8_t(v >> 16), uint8_t(v >> 24)};
}
std::vector<uint8_t> operator+(std::vector<uint8_t> a, const std::vector<uint8_t>& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}
// Leaves what is on the stack in a variable.
std::vector<uint8_t> Store() { return Push(RESULT) + std::vector<uint8_t>{SETGLOBAL}; }
}  // namespace

TEST_F(Snd, ScriptsCompute) {
    Start(SND_DEVICE_MUTE);
    struct Case {
        std::vector<uint8_t> code;
        int32_t result;
    };
    const Case cases[] = {
        {Push(7) + Push(5) + std::vector<uint8_t>{SUB} + Store(), 2},
        {Push(INT32_MIN) + Push(1) + std::vector<uint8_t>{SUB} + Store(), INT32_MAX},
        {Push(5) + Push(5) + Push(5) + std::vector<uint8_t>{RANDX} + Store(), 5},
        {Push(4) + Push(4) + Push(5) + std::vector<uint8_t>{RANDX} + Store(), -1},  // 4 or 5
        {Push(0) + std::vector<uint8_t>{JZ, 14, 0} + Push(1) + std::vector<uint8_t>{END} + Push(3) + Store(),
         3},
        {Push(300001) + std::vector<uint8_t>{WAIT} + Push(9) + Store(), 0},  // no such time: the script ends
        {std::vector<uint8_t>{200} + Push(9) + Store(), 0},
        {std::vector<uint8_t>{JMP, 0, 0}, 0},
        {std::vector<uint8_t>{PUSHI, 1}, 0},
        {std::vector<uint8_t>{SETGLOBAL, CATEGORY, 41, 42, 26, 13, 14}, 0},
    };
    int number = 0;
    for (const Case& c : cases) {
        SndSetVariable(RESULT, 0);
        const HSound script = SndPlay(MakeScript("script" + std::to_string(number), c.code), SND_TYPE_EFFECT);
        EXPECT_TRUE(PassUntil([&] { return !SndIsActive(script); }, 2000)) << number;
        if (c.result >= 0) {
            EXPECT_EQ(SndGetVariable(RESULT), c.result) << number;
        }
        ++number;
    }
}

TEST_F(Snd, ScriptsPlayAndWait) {
    Start(SND_DEVICE_MUTE);
    MakeTone(0.5, "child.mp3");
    int calls = 0;
    SndRegisterScriptFunction(77, [&] {
        ++calls;
        SndUnregisterScriptFunction(77);
    });
    const auto code = Push(0) + std::vector<uint8_t>{PLAY, WAITCHILD} + Push(77) + std::vector<uint8_t>{CALL};
    const std::u16string child = StrFromUtf8(PathGetFileName(TestPath("child.mp3")));
    HSound script = SndPlay(MakeScript("player", code, child), SND_TYPE_EFFECT);
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }));
    EXPECT_EQ(calls, 0);
    EXPECT_TRUE(PassUntil([&] { return !SndIsActive(script); }, 3000));
    EXPECT_EQ(calls, 1);

    // One that plays itself has a turn in each frame, and takes no more than its place.
    const std::u16string self = StrFromUtf8(PathGetFileName(TestPath("self")));
    script = SndPlay(MakeScript("self", Push(0) + std::vector<uint8_t>{PLAY}, self), SND_TYPE_EFFECT);
    Pass(400);
    EXPECT_LT(SndGetPerfValue(SND_PERF_SCRIPTS), 30u);
    script.Close();
    Pass(400);
    EXPECT_EQ(SndGetPerfValue(SND_PERF_SCRIPTS), 0u);
}

TEST_F(Snd, OfSeveralPiecesOfMusicTheLastOnePlaysNext) {
    Start(SND_DEVICE_MUTE);
    const FilePath first = MakeTone(60, "1.mp3"), second = MakeTone(1, "2.mp3"),
                   third = MakeTone(60, "3.mp3");
    const SndMusic a = SndMusicPlay(first, {.pan = 0}, {});
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_STREAMS) == 1; }));
    const SndMusic b = SndMusicPlay(second, {.pan = 0}, {}), c = SndMusicPlay(third, {.pan = 0}, {});
    Pass(500);
    EXPECT_TRUE(SndMusicIsActive(a));  // fading out
    Pass(1000);
    EXPECT_FALSE(SndMusicIsActive(a));
    EXPECT_FALSE(SndMusicIsActive(b));
    EXPECT_TRUE(SndMusicIsActive(c));
}

TEST_F(Snd, ThePluginMakesMusic) {
    const std::string config = TestPath("config");
    setenv("XDG_CONFIG_HOME", config.c_str(), 1);
    const std::string folder(PathRemoveFileName(ExeGetPath()));
    ASSERT_TRUE(OsRegWriteProgramString(u"SongStream", u"MusicPath", StrFromUtf8(folder)));
    Start(SND_DEVICE_OPENAL);
    std::filesystem::remove_all(config);
    EXPECT_EQ(SndGetMusicPluginState(), 2);
    SndSetMusicContext(8000, 0);
    const SndMusic music = SndMusicPlay(FilePath::FromDisk("/missing"), {.pan = 0}, {});
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_STREAMS) == 1; }));
    EXPECT_EQ(SndGetMusicPluginState(), 3);
    EXPECT_NEAR(Listen(0.3).first, 8000 * std::sqrt(0.5), 300);
    Listen(0.5);
    EXPECT_TRUE(PassUntil([&] { return !SndMusicIsActive(music); }, 2000));
}

TEST_F(Snd, OffMeansSilenceNotFailure) {
    Start(SND_DEVICE_NONE);
    const HSound sound = SndPlay(MakeTone(1), SND_TYPE_EFFECT);
    EXPECT_FALSE(SndIsActive(sound));
    EXPECT_FALSE(SndSetPosition(sound, {1, 2, 3}));
    SndStopAll(100);
    Pass(100);
}
