#include "Tests/Engine/Sound/SndTest.h"

#include <fstream>

#include "Base/Os/Exe.h"
#include "Base/Rtl/Log.h"
#include "Engine/Sound/SndCache.h"

TEST_F(Snd, PlaysToTheEndOrUntilItsHandleGoes) {
    Start(SND_DEVICE_MUTE);
    const FilePath tone = MakeTone(1);
    HSound once = SndPlay(tone, SND_TYPE_EFFECT);
    HSound loop = SndPlay(tone, SND_TYPE_EFFECT | SND_FLAG_LOOPING);
    SndPlay(tone, SND_TYPE_EFFECT);  // its handle is gone at once, which doesn't matter
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 3; }));
    EXPECT_FALSE(SndIsActive(SndPlay(tone, SND_TYPE_EFFECT | SND_FLAG_UNIQUE)));
    Pass(500);
    EXPECT_TRUE(SndIsActive(once));
    Pass(1000);
    EXPECT_FALSE(SndIsActive(once));
    EXPECT_EQ(SndGetPerfValue(SND_PERF_VOICES), 1u);
    loop.Close();
    Pass(20);
    EXPECT_EQ(SndGetPerfValue(SND_PERF_VOICES), 0u);
}

TEST_F(Snd, ACategoryHasRoomForAsManySoundsAsItSays) {
    const std::string categories = "[default]\nMinSounds=1\nMaxSounds=1\n";
    SndLoadCategories(WriteTestFile("categories.ini", std::as_bytes(std::span(categories))));
    Start(SND_DEVICE_MUTE);
    const FilePath tone = MakeTone(1);
    const HSound first = SndPlay(tone, SND_TYPE_EFFECT), second = SndPlay(tone, SND_TYPE_EFFECT);
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }));
    EXPECT_TRUE(SndIsActive(first));
    EXPECT_FALSE(SndIsActive(second));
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
    Start(SND_DEVICE_DEFAULT);
    SndSetReverbEnabled(false);
    SndSetListener({0, 0, 0}, {0, 1, 0});
    const FilePath tone = MakeTone(1);
    HSound sound = SndPlay3d(tone, SND_TYPE_EFFECT | SND_FLAG_LOOPING, {-400, 0, 0});
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }));
    const auto [left, right] = Listen(0.5);
    EXPECT_GT(left, 500);
    EXPECT_LT(right, left / 10);
    // In the background it's silent, unless it may go on there.
    SndSetFocus(false);
    Listen();
    EXPECT_LT(Listen().first, 1);
    SndSetBackgroundPlay(true);
    Listen();
    EXPECT_GT(Listen(0.5).first, 500);
    SndSetBackgroundPlay(false);
    SndSetFocus(true);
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
    FinishWork();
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

TEST_F(Snd, WhoeverPlaysAMutedTypesFileIsHeard) {
    Start(SND_DEVICE_MUTE);
    const FilePath tone = MakeTone(1);
    SndSetTypeVolume(SND_TYPE_EFFECT, 0);
    const HSound muted = SndPlay(tone, SND_TYPE_EFFECT);
    EXPECT_TRUE(PassUntil([&] { return !SndIsActive(muted); }, 1000));
    const HSound heard = SndPlay(tone, SND_TYPE_INTERFACE);
    EXPECT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }));
}

// A file may name samples at its ends that are only the encoder's; those of both channels count.
TEST_F(Snd, FilesAreTrimmed) {
    Start(SND_DEVICE_MUTE);
    const auto getBytes = [](const FilePath& file) {
        const uint32_t before = SndGetPerfValue(SND_PERF_CACHE_BYTES);
        const HSound sound = SndPlay(file, SND_TYPE_EFFECT);
        for (int i = 0; i < 1000 && SndIsActive(sound) && !HandleGetObject(sound)->sound->HasVoice(); ++i) {
            FinishWork();
            SndUpdate();
        }
        return SndGetPerfValue(SND_PERF_CACHE_BYTES) - before;
    };
    for (const int channels : {1, 2}) {
        const auto frames = Mp3Encode({44100, channels, 64}, 0.5);
        const uint32_t whole = getBytes(WriteTestFile(StrPrintf("whole%d", channels), frames));
        EXPECT_GT(whole, 40000u);
        for (const auto& [start, end, lost] :
             {std::tuple(1152u, 0u, 2304u), {100u, 60u, 320u}, {5u, UINT32_MAX, whole}}) {
            ByteWriter writer;
            writer.WriteBytes(std::as_bytes(std::span("HMP", 3)));
            writer.Write(start);
            writer.Write(end);
            writer.WriteBytes(frames);
            const std::string name = StrPrintf("trimmed%d %d", channels, start);
            EXPECT_EQ(getBytes(WriteTestFile(name, writer.Bytes())), whole - lost) << name;
        }
    }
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

// Out of earshot it keeps its voice, which must not come back from where it was left.
TEST_F(Snd, ALongLoopMovesWhileNobodyHearsIt) {
    Start(SND_DEVICE_DEFAULT);
    SndSetReverbEnabled(false);
    SndSetListener({0, 0, 0}, {0, 1, 0});
    const FilePath tone = WriteTestFile("long.mp3", Mp3Encode({44100, 1, 160, MONO}, 15));
    const HSound sound =
        SndPlay3d(tone, SND_TYPE_EFFECT | SND_FLAG_LOOPING | SND_FLAG_3D_FOLLOW, {-400, 0, 0});
    const auto isHeard = [] { return SndGetPerfValue(SND_PERF_STREAMS) == 1; };
    ASSERT_TRUE(PassUntil(isHeard));
    const auto [left, right] = Listen(0.5);
    EXPECT_GT(left, 5 * right);
    SndSetListener({50000, 0, 0}, {0, 1, 0});
    ASSERT_TRUE(PassUntil([&] { return !isHeard(); }));
    SndSetPosition(sound, {400, 0, 0});
    SndSetListener({0, 0, 0}, {0, 1, 0});
    ASSERT_TRUE(PassUntil(isHeard));
    Listen();
    const auto [movedLeft, movedRight] = Listen(0.5);
    EXPECT_GT(movedRight, 5 * movedLeft);
}

TEST_F(Snd, LipsKeepUpWithTheSoundThroughLongFrames) {
    Start(SND_DEVICE_MUTE);
    std::vector<float> word(4 * 44100);
    for (size_t i = 0; i < 44100; ++i) word[i] = 0.8f * std::sin(static_cast<float>(i) / 20);
    const FilePath file = WriteTestFile("word.mp3", Mp3EncodeSamples({44100, 1, 64, MONO}, word, word));
    const HSound sound = SndPlay(file, SND_TYPE_DIALOG | SND_FLAG_LEVEL);
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }));
    const auto getLevelAfter = [&](int longFrames) {
        for (; longFrames; --longFrames) m_ms += 450, SndUpdate();
        return SndGetLevel(sound);
    };
    EXPECT_GT(getLevelAfter(1), 0.1f);
    EXPECT_EQ(getLevelAfter(3), 0);
}

// The file's only frame needs data that isn't there, so playing it again and again would never end.
TEST_F(Snd, ALoopWithoutAnySoundEnds) {
    Start(SND_DEVICE_MUTE);
    auto frames = Mp3Encode({44100, 1, 64}, 0.1);
    frames.resize(100);
    frames[4] = std::byte(0xFF);
    frames.resize(300000);
    const HSound loop = SndPlay(WriteTestFile("silent.mp3", frames), SND_TYPE_EFFECT | SND_FLAG_LOOPING);
    EXPECT_TRUE(PassUntil([&] { return !SndIsActive(loop); }));
}

TEST_F(Snd, ScriptsCompute) {
    Start(SND_DEVICE_MUTE);
    constexpr int32_t result = 7;
    const ScriptBytes store = Code(result, SETGLOBAL);  // what is on the stack
    struct Case {
        ScriptBytes code;
        int32_t result;
    };
    const Case cases[] = {
        {Code(7, 5, SUB, store), 2},
        {Code(INT32_MIN, 1, SUB, store), INT32_MAX},
        {Code(5, 5, 5, RANDX, store), 5},
        {Code(0, JZ, ScriptBytes{14, 0}, 1, END, 3, store), 3},
        {Code(300001, WAIT, 9, store), 0},  // no such time: the script ends
        {Code(ScriptBytes{200}, 9, store), 0},
        {Code(JMP, ScriptBytes{0, 0}), 0},
        {Code(PUSHI, ScriptBytes{1}), 0},
        {Code(SETGLOBAL, CATEGORY, ScriptBytes{41, 42, 26, 13, 14}), 0},
    };
    int number = 0;
    for (const Case& c : cases) {
        SndSetVariable(result, 0);
        const HSound script = SndPlay(MakeScript("script" + std::to_string(number), c.code), SND_TYPE_EFFECT);
        EXPECT_TRUE(PassUntil([&] { return !SndIsActive(script); }, 2000)) << number;
        EXPECT_EQ(SndGetVariable(result), c.result) << number;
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
    const HSound script =
        SndPlay(MakeScript("player", Code(0, PLAY, WAITCHILD, 77, CALL), "child.mp3"), SND_TYPE_EFFECT);
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }));
    EXPECT_EQ(calls, 0);
    EXPECT_TRUE(PassUntil([&] { return !SndIsActive(script); }, 3000));
    EXPECT_EQ(calls, 1);
}

TEST_F(Snd, ScriptsLetSoundsSwell) {
    Start(SND_DEVICE_DEFAULT);
    MakePureTone("child.mp3", 441, 4, 0.5f);
    const HSound script =
        SndPlay(MakeScript("swell", Code(0, -4000, VOLKEY, 1000, 0, VOLKEY, 0, PLAY, WAITCHILD), "child.mp3"),
                SND_TYPE_EFFECT);
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }));
    std::vector<double> levels;
    for (int i = 0; i < 3; ++i, Pass(500)) levels.push_back((Listen(0.2), Listen().first));
    EXPECT_LT(levels[0], levels[2] / 50);
    EXPECT_NEAR(levels[1], levels[2] / 10, levels[2] / 30);
}

// Both of the script's sounds are too far away, not only the first.
TEST_F(Snd, ScriptsPlayWhereTheyAre) {
    const std::string categories = "[default]\n3DMode=1\n";
    SndLoadCategories(WriteTestFile("categories.ini", std::as_bytes(std::span(categories))));
    Start(SND_DEVICE_MUTE);
    MakeTone(1, "child.mp3");
    const FilePath file = MakeScript("distant", Code(0, PLAY, 0, PLAY), "child.mp3");
    const HSound script = SndPlay3d(file, SND_TYPE_EFFECT, {50000, 0, 0});
    EXPECT_TRUE(PassUntil([&] { return !SndIsActive(script) || SndGetPerfValue(SND_PERF_VOICES); }));
    EXPECT_EQ(SndGetPerfValue(SND_PERF_VOICES), 0u);
}

// A setting that only a fresh device can follow starts them anew, however long they wanted to wait.
TEST_F(Snd, ScriptsGoOnWithAnotherDevice) {
    Start(SND_DEVICE_MUTE);
    MakeTone(1, "child.mp3");
    const HSound script = SndPlay(
        MakeScript("ambience", Code(0, DURATION, 0, PLAY, 300000, WAIT), "child.mp3"), SND_TYPE_EFFECT);
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }));
    SndSetForceStereo(!SndGetForceStereo());
    EXPECT_EQ(SndGetState().device, &SndDeviceGetMute());
    EXPECT_EQ(SndGetPerfValue(SND_PERF_VOICES), 0u);
    EXPECT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; }, 2000));
    SndSetForceStereo(!SndGetForceStereo());
}

TEST_F(Snd, AScriptOfTheArchiveNamesNoFileOfTheDisk) {
    const ByteArray script = *FileRead(MakeScript("served", {}, "child.mp3"));
    EXPECT_TRUE(CSndScriptCode::Load(0x1234, script)->GetFile(0).IsEmpty());
    EXPECT_EQ(CSndScriptCode::Load(FilePath::FromDisk(TestPath("")), script)->GetFile(0),
              FilePath::FromDisk(TestPath("child.mp3")));
}

// A script has one turn in each frame, and there is an end to its children.
TEST_F(Snd, AScriptThatPlaysItselfDoesNoHarm) {
    Start(SND_DEVICE_MUTE);
    HSound script = SndPlay(MakeScript("self", Code(0, PLAY, WAITCHILD), "self"), SND_TYPE_EFFECT);
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_SCRIPTS) > 1; }));
    EXPECT_LT(SndGetPerfValue(SND_PERF_SCRIPTS), 10u);
    for (int frame = 0; frame < 3000; ++frame) SndUpdate();
    EXPECT_LT(SndGetPerfValue(SND_PERF_SCRIPTS), 2500u);
    script.Close();
    SndUpdate();
    EXPECT_EQ(SndGetPerfValue(SND_PERF_SCRIPTS), 0u);
}

TEST_F(Snd, OfSeveralPiecesOfMusicTheLastOnePlaysNext) {
    Start(SND_DEVICE_MUTE);
    const FilePath first = MakeTone(5, "1.mp3"), second = MakeTone(1, "2.mp3"), third = MakeTone(5, "3.mp3");
    const SndMusic a = SndMusicPlay(first, {.pan = 0}, {});
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_STREAMS) == 1; }));
    const SndMusic b = SndMusicPlay(second, {.pan = 0}, {}), c = SndMusicPlay(third, {.pan = 0}, {});
    Pass(500);
    EXPECT_FALSE(SndMusicIsActive(a));  // though it still fades
    EXPECT_FALSE(SndMusicIsActive(b));
    EXPECT_TRUE(SndMusicIsActive(c));
}

TEST_F(Snd, MusicThatRepeatsHasNoHole) {
    Start(SND_DEVICE_OPENAL);
    const FilePath tone = MakePureTone("loop.mp3", 420, 0.5, 0.2f, true);
    const SndMusic music = SndMusicPlay(tone, {.flags = SND_FLAG_LOOPING}, {});
    ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_STREAMS) == 1; }));
    Listen();
    const double loudness = Listen(0.5).first;
    EXPECT_GT(loudness, 1000);
    for (int part = 0; part < 200; ++part) EXPECT_NEAR(Listen(0.01).first, loudness, loudness / 10) << part;
}

TEST_F(Snd, ThePluginMakesMusic) {
    const std::string config = TestPath("config");
    setenv("XDG_CONFIG_HOME", config.c_str(), 1);
    std::filesystem::create_directories(config + "/tessarine");
    std::ofstream(config + "/tessarine/settings.ini")
        << "[SongStream]\nMusicPath=" << PathRemoveFileName(ExeGetPath()) << '\n';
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

// Music lets the decode thread rest between the pieces that it asks for.
TEST(SndTask, StartsAtOnceWhileOthersRest) {
    struct Task final : ISndTask {
        std::optional<uint32_t> Run() override {
            hasRun = true;
            hasRun.notify_all();
            return 3'600'000;
        }
        std::atomic<bool> hasRun = false;
    };
    SndTaskThreadStart();
    std::vector<std::shared_ptr<Task>> tasks;
    uint64_t shortestNs = ~0ull;
    for (int i = 0; i < 6; ++i) {
        const uint64_t start = TimeGetRealNs();
        tasks.push_back(std::make_shared<Task>());
        SndTaskStart(tasks.back());
        tasks.back()->hasRun.wait(false);
        if (i) shortestNs = std::min(shortestNs, TimeGetRealNs() - start);
    }
    SndTaskThreadStop();
    EXPECT_LT(shortestNs, 50'000'000u);
}

TEST(SndFader, FadesFromWhereItStands) {
    CSndFader fader;
    fader.SetScale(0.5f);
    fader.FadeTo(0, 0.5f, 0);
    fader.Advance(10);
    EXPECT_NEAR(SndDbToGain(fader.GetDb()), 0.25, 0.001);
    fader.FadeTo(1000, 1, 1000);
    for (const auto& [ms, gain] : {std::pair(1000u, 0.25), {1500u, 0.375}, {2000u, 0.5}}) {
        EXPECT_TRUE(fader.Advance(ms));
        EXPECT_NEAR(SndDbToGain(fader.GetDb()), gain, 0.001) << ms;
    }
    EXPECT_FALSE(fader.Advance(2001));
}

TEST_F(Snd, OffMeansSilenceNotFailure) {
    Start(SND_DEVICE_NONE);
    const HSound sound = SndPlay(MakeTone(1), SND_TYPE_EFFECT);
    EXPECT_FALSE(SndIsActive(sound));
    EXPECT_FALSE(SndSetPosition(sound, {1, 2, 3}));
    SndStopAll(100);
    Pass(100);
}

// One line of the log says why there is no sound, and everything can still be called.
TEST_F(Snd, WithoutASoundCardTheLogSaysSoOnce) {
    std::string log;
    const int sink =
        LogAddSink([&](ELogSeverity, std::string_view line) { log += std::string(line) + '\n'; });
    setenv("SDL_AUDIODRIVER", "none", 1);
    SndDeviceSetOpenAlName("");
    SndInit();
    const HSound sound = SndPlay(MakeTone(1), SND_TYPE_EFFECT | SND_FLAG_LOOPING);
    Pass(100);
    unsetenv("SDL_AUDIODRIVER");
    LogRemoveSink(sink);
    EXPECT_FALSE(SndIsActive(sound));
    EXPECT_TRUE(log.starts_with("Sound failed to init: OpenAL: failed to open default device: no sound: "))
        << log;
    EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 1) << log;
}
