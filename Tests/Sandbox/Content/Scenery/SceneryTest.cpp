#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Scenery/Moods.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Sandbox/Content/Scenery/SceneryWriters.h"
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
    constexpr FileId categories = 0x2AC58;
    constexpr uint32_t stepMs = 400;
    const CContentArchive content;
    SndLoadCategories(categories);
    Start(SND_DEVICE_OPENAL);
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

        // The map turns it down as the listener walks away.
        SndSetVolume(sound, 0);
        for (int step = 0; step < 5; ++step) isHeard();
        EXPECT_FALSE(isHeard()) << ambience;
    }
}
