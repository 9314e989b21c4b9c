#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Scenery/Moods.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Sandbox/Content/Scenery/SceneryWriters.h"
#include "Sandbox/Content/Scenery/Tunes.h"
#include "Tests/Engine/Sound/SndTest.h"

// A round island, and a coast across the east of the map.
TEST(SceneryShores, FollowTheWaterlineWithTheWaterOnTheirLeft) {
    TrnGround ground({-CHUNK_DIMS, -CHUNK_DIMS, CHUNK_DIMS, CHUNK_DIMS}, 0);
    const auto getDepth = [](Coord2f at) { return std::min(MathLength(at) - 1000, 2000 - at.x); };
    MapForEachCell({0, 0, ground.dims.x + 1, ground.dims.y + 1}, [&](Coord2i sample) {
        const Coord3f at = ground.GetPosition(sample);
        ground.heights[sample] = getDepth({at.x, at.y});
    });
    const TArray<ShoreChain> chains = SceneryTraceShores(ground);
    ASSERT_EQ(chains.Count(), 2);
    EXPECT_NE(chains[0].IsLoop(), chains[1].IsLoop());
    for (const ShoreChain& chain : chains) {
        for (size_t i = 1; i < chain.points.Count(); ++i) {
            const Coord2f at = chain.points[i], way = MathNormalize(at - chain.points[i - 1]);
            ASSERT_NEAR(getDepth(at), 0, 8);
            ASSERT_GT(getDepth(at + Coord2f{-way.y, way.x} * 50), 30);
        }
    }
}

// Maps count light twice, and what is pale turns into a white patch when it gets much more than 1.
TEST(SceneryMoods, LeaveFormToPaleClothInTheSun) {
    for (uint32_t mood = 0; mood < MOODS; ++mood) {
        const EnvLight light = MoodGetRecord(EMood(mood)).light;
        const PaintColor shade = PaintRgb(light.ambientColor) * (2 * light.ambientIntensity);
        const PaintColor sunny = shade + PaintRgb(light.sunColor) * (2 * light.sunIntensity);
        EXPECT_LT(std::max({sunny.x, sunny.y, sunny.z}), 1.46f) << mood;
        EXPECT_GT(sunny.x, 1.6f * shade.x) << mood;
    }
}

TEST_F(Snd, AmbiencesOutlastTheirClips) {
    constexpr FileId categories = 0x2AC58, rooms = 0x2AC57;
    constexpr uint32_t stepMs = 400;
    const CContentArchive content;
    SndLoadCategories(categories);
    ASSERT_TRUE(SndLoadEaxPresets(rooms));
    Start(SND_DEVICE_OPENAL);
    SndReverbProps lastRoom;
    const auto isHeard = [&] {
        Pass(stepMs);
        return Listen(stepMs / 1000.0).first > 30;
    };
    const auto isHeardSoon = [&] {
        for (uint32_t ms = 0; ms < 120'000; ms += stepMs)
            if (isHeard()) return true;
        return false;
    };
    for (uint32_t ambience = 0; ambience < AMBIENCES; ++ambience) {
        const bool isTune = ambience == AMBIENCE_TUNE;
        const HSound sound =
            SndPlay(SCENERY_FILE_AMBIENCES + ambience, isTune ? SND_TYPE_MUSIC : SND_TYPE_CATEGORY);
        EXPECT_TRUE(isHeardSoon()) << ambience;
        for (uint32_t ms = 0; ms < (isTune ? 28'000 : 14'000); ms += stepMs) isHeard();
        EXPECT_TRUE(isHeardSoon()) << ambience;
        // Each tells how its surroundings echo.
        EXPECT_EQ(std::exchange(lastRoom, SndGetState().environment) == lastRoom, isTune) << ambience;

        // The map turns it down as the listener walks away.
        SndSetVolume(sound, 0);
        for (int step = 0; step < 5; ++step) isHeard();
        EXPECT_FALSE(isHeard()) << ambience;
    }
}

// The notes that one hears as harmony, on a bar's first beat, with a new chord, or long, are the chord's.
TEST(Tunes, AreInHarmony) {
    for (uint32_t tune = 0; const MusicTune& music : SceneryGetTunes()) {
        const auto bar = static_cast<float>(music.harp.size());
        for (const MusicVerse& verse : music.verses) {
            const MusicScore melody = MusicArrange(music, verse).melody;
            EXPECT_EQ(std::fmod(melody.length, bar), 0) << tune << " " << verse.abc;
            for (const auto& [pitch, start, length] : melody.notes) {
                const MusicChord& chord = melody.GetChord(start);
                const bool isExposed = std::fmod(start, bar) == 0 || start == chord.start || length >= 3;
                EXPECT_TRUE(!isExposed || chord.Has(pitch)) << tune << " " << verse.abc << " " << start;
            }
        }
        ++tune;
    }
}
