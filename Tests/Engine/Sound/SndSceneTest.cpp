#include <complex>

#include "Base/Os/Exe.h"
#include "Tests/Engine/Sound/SndTest.h"

namespace {

constexpr double STEP_SECONDS = 0.02;

class SndScene : public Snd {
protected:
    // Goes on with the scene and keeps what the player hears. Fades run by the machine's clock, so they need
    // the scene at its real pace.
    void Hear(double seconds, bool isRealPace = false) {
        for (double passed = 0; passed < seconds - STEP_SECONDS / 2; passed += STEP_SECONDS) {
            m_ms += static_cast<uint32_t>(STEP_SECONDS * 1000);
            SndUpdate();
            FinishWork();
            const size_t start = m_heard.size();
            m_heard.resize(start + static_cast<size_t>(STEP_SECONDS * AUDIO_RATE) * 2);
            OpenAlGetOpenMixer().Render(std::span(m_heard).subspan(start));
            if (isRealPace) std::this_thread::sleep_for(std::chrono::duration<double>(STEP_SECONDS));
        }
    }
    template <class Condition>
    void HearUntil(Condition&& condition) {
        for (int step = 0; step < 1000 && !condition(); ++step) {
            Hear(STEP_SECONDS);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(condition());
    }

    // How loud one tone was on one side, at the end of what was heard.
    double Level(int side, double hz, double seconds = 0.1) const {
        const auto count = static_cast<size_t>(seconds * AUDIO_RATE);
        std::complex<double> sum;
        for (size_t i = 0; i < count; ++i)
            sum += std::polar(2.0 / static_cast<double>(count),
                              2 * M_PI * hz * static_cast<double>(i) / AUDIO_RATE) *
                   static_cast<double>(m_heard[m_heard.size() - 2 * (count - i) + static_cast<size_t>(side)]);
        return std::abs(sum);
    }
    double LevelOfBoth(double hz, double seconds = 0.1) const {
        return std::hypot(Level(0, hz, seconds), Level(1, hz, seconds));
    }
    // Fourth differences: low tones hardly have any, and a jump has three times its size.
    std::pair<double, double> SharpestClick() const {
        double worst = 0, at = 0;
        const std::vector<int16_t>& s = m_heard;
        for (size_t i = 8; i < s.size(); ++i) {
            const double click = std::abs(s[i] - 4 * s[i - 2] + 6 * s[i - 4] - 4 * s[i - 6] + s[i - 8]);
            if (click > worst) worst = click, at = static_cast<double>(i) / 2 / AUDIO_RATE;
        }
        return {worst, at};
    }

    // A WAV file for whoever wants to listen.
    Result<void> Write(const std::string& path) const {
        const auto bytes = std::as_bytes(std::span(m_heard));
        const auto size = static_cast<uint32_t>(bytes.size());
        ByteWriter writer;
        const auto write = [&](const char* tag, std::initializer_list<uint32_t> values) {
            writer.WriteBytes(std::as_bytes(std::span(tag, 4)));
            for (const uint32_t value : values) writer.Write(value);
        };
        write("RIFF", {size + 36});
        write("WAVE", {});
        write("fmt ", {16, 2 << 16 | 1, AUDIO_RATE, AUDIO_RATE * 4, 16 << 16 | 4});
        write("data", {size});
        writer.WriteBytes(bytes);
        return FileWrite(FilePath::FromDisk(path), writer.Bytes());
    }

    std::vector<int16_t> m_heard;
};

}  // namespace

// All of it together: a fire, a bird, music, a bell in a hall, a wall, a crowd, and a fade at the end.
TEST_F(SndScene, SoundsAsItShould) {
    const std::string categories =
        "[default]\nMinSounds=400\nMaxSounds=400\nEffects=-10000\n"
        "[hall]\nEffects=0\nSoundType=1\n3DMode=1\n";
    const std::string rooms = "[hall]\nRoomEffect=0\nRoomEffectHF=0\nDecayTime=2\nDecayHFRatio=1\nReverb=0\n";
    SndLoadCategories(WriteTestFile("categories.ini", std::as_bytes(std::span(categories))));
    SndLoadEaxPresets(WriteTestFile("rooms.ini", std::as_bytes(std::span(rooms))));
    bool isWalled = false;
    SndSetSightTest([&](const Coord3f&, const Coord3f&) { return isWalled ? 0.5f : 1.0f; });
    SndSetQuality(4);
    Start(SND_DEVICE_OPENAL);

    // A fire that goes away from the player, then to the left. Nearer than 144 it has its full volume.
    const FilePath fireTone = MakePureTone("fire.mp3", 420, 0.3, 0.2f, true);
    const HSound fire =
        SndPlay3d(fireTone, SND_TYPE_EFFECT | SND_FLAG_LOOPING | SND_FLAG_3D_FOLLOW, {0, 100, 0});
    HearUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; });
    Hear(0.5);
    const double near = LevelOfBoth(420);
    EXPECT_NEAR(near, 0.2 * 32767, 200);
    EXPECT_NEAR(Level(0, 420), Level(1, 420), 5);
    SndSetPosition(fire, {0, 480, 0});
    Hear(0.5);
    const double far = near * 144 / (144 + 1.5 * (480 - 144));
    EXPECT_NEAR(LevelOfBoth(420), far, far * 0.02);
    SndSetPosition(fire, {-480, 0, 0});
    Hear(0.5);
    EXPECT_NEAR(Level(0, 420), far, far * 0.02);
    EXPECT_LT(Level(1, 420), far * 0.01);

    // A script plays a tone at twice its pitch, on the right only.
    MakePureTone("bird.mp3", 490, 1, 0.2f);
    SndPlay(MakeScript("bird", Code(100, PAN, 200, PITCH, 0, PLAY), "bird.mp3"),
            SND_TYPE_EFFECT | SND_FLAG_NO_HANDLE);
    HearUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 2; });
    Hear(0.3);
    EXPECT_NEAR(Level(1, 980), 0.2 * 32767, 200);
    EXPECT_LT(Level(0, 980) + Level(1, 490), 20);
    Hear(0.4);
    EXPECT_EQ(SndGetPerfValue(SND_PERF_VOICES), 1u);

    // The player stands still while a script gives the place a room, in which a bell rings on.
    const HSound hall = SndPlay(MakeScript("hall", Code(0, REVERB, 30000, WAIT)), SND_TYPE_EFFECT);
    MakePureTone("bell.mp3", 700, 0.2, 0.3f);
    const int32_t inHall = static_cast<int32_t>(SndKeyFromName("hall"));
    const HSound bell = SndPlay3d(MakeScript("bell", Code(inHall, CATEGORY, 0, PLAY), "bell.mp3"),
                                  SND_TYPE_EFFECT, {0, 140, 0});
    HearUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 2; });
    HearUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; });
    Hear(0.3);
    const double early = LevelOfBoth(700);
    EXPECT_GT(early, 300);
    Hear(0.7);
    EXPECT_NEAR(20 * std::log10(early / LevelOfBoth(700)), 60 / 2 * 0.7, 8);

    // The same voice without and with a wall between.
    const FilePath voiceTone = MakePureTone("voice.mp3", 2450, 0.4, 0.2f);
    double voices[2];
    for (double& level : voices) {
        const HSound voice = SndPlay3d(voiceTone, SND_TYPE_EFFECT, {300, 300, 0});
        HearUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 2; });
        Hear(0.2);
        level = LevelOfBoth(2450);
        HearUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 1; });
        isWalled = true;
    }
    EXPECT_NEAR(voices[1], voices[0] * 0.47, voices[0] * 0.05);

    // Short enough to be decoded ahead, since the scene runs faster than its sound.
    MakePureTone("music.mp3", 210, 3, 0.1f);
    const HSound music =
        SndPlay(MakeScript("music", Code(0, 0, 0, 0, MUSIC, 30000, WAIT), "music.mp3"), SND_TYPE_MUSIC);
    HearUntil([] { return SndGetPerfValue(SND_PERF_STREAMS) == 1; });
    Hear(0.3);
    EXPECT_NEAR(LevelOfBoth(210), 0.1 * 32767, 100);

    // So many sounds that the next important one takes the place of the first of them, which is heard.
    const FilePath crowdTone = MakePureTone("crowd.mp3", 350, 3, 0.1f);
    const HSound victim = SndPlay(crowdTone, SND_TYPE_CATEGORY);
    HearUntil([] { return SndGetPerfValue(SND_PERF_VOICES) == 2; });
    std::vector<HSound> crowd;
    for (int i = 0; i < 254; ++i) {
        crowd.push_back(SndPlay(crowdTone, SND_TYPE_CATEGORY));
        SndSetVolume(crowd.back(), 0);
    }
    EXPECT_EQ(SndGetPerfValue(SND_PERF_VOICES), 256u);
    EXPECT_FALSE(SndIsActive(SndPlay(crowdTone, SND_TYPE_CATEGORY)));
    Hear(0.2);
    EXPECT_GT(LevelOfBoth(350), 3000);
    const HSound thief = SndPlay(crowdTone, SND_TYPE_EFFECT);
    SndSetVolume(thief, 0);
    EXPECT_TRUE(SndIsActive(thief));
    EXPECT_FALSE(SndIsActive(victim));
    Hear(0.2);
    EXPECT_LT(LevelOfBoth(350), 5);

    SndStopAll(1000);
    Hear(0.04);
    EXPECT_GT(Level(0, 420, 0.02), 500);
    Hear(0.3, true);
    HearUntil([&] { return LevelOfBoth(420) + LevelOfBoth(210) < 1; });

    const auto [click, second] = SharpestClick();
    EXPECT_LT(click, 60) << "at second " << second;
    EXPECT_TRUE(Write(PathCombine(PathRemoveFileName(ExeGetPath()), "SoundScene.wav")));
}
