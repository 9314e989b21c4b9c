// The scripts, as the client's mixer plays them.
#include "Sandbox/Content/Foley/Foley.h"

#include "Sandbox/Content/Content.h"
#include "Tests/Engine/Sound/SndTest.h"
#include "Vq/AgentView/Keys/AvSoundIds.h"

namespace {

class FoleyTest : public Snd {
protected:
    void SetUp() override {
        constexpr FileId CATEGORIES = 0x2AC58;
        // The clock of these tests would run on while a clip is being made.
        for (const CatalogFile* file : ContentGetCatalog().GetFiles())
            if (file->name.starts_with("Foley/")) ASSERT(ContentGetCatalog().Read(file->fileId));
        SndLoadCategories(CATEGORIES);
        Start(SND_DEVICE_OPENAL);
    }

    bool IsHeard() {
        Pass(100);
        return Listen().first > 30;
    }
    bool IsHeardWithin(uint32_t seconds) {
        for (uint32_t step = 0; step < 10 * seconds; ++step)
            if (IsHeard()) return true;
        return false;
    }
    bool FallsSilentWithin(uint32_t seconds) {
        for (uint32_t step = 0, quiet = 0; step < 10 * seconds; ++step)
            if ((quiet = IsHeard() ? 0 : quiet + 1) == 5) return true;
        return false;
    }

    const CContentArchive content;
};

TEST_F(FoleyTest, EachKindOfCueIsHeardAndEnds) {
    for (const FileId file :
         {AV_SOUND_IMPACTS[0][AV_MATERIAL_FLESH], AV_SOUND_WHOOSH, FoleyGetFile(FOLEY_STEP_EARTH),
          FoleyGetCry(FOLEY_VOICE_WOLF, FOLEY_CRY_DEATH)}) {
        const HSound sound = SndPlay(file, SND_TYPE_EFFECT);
        SndSetSoundVariable(sound, AV_SOUND_VAR_WHOOSH_DELAY_MS, 200);
        EXPECT_TRUE(IsHeardWithin(600)) << std::hex << file;
        EXPECT_TRUE(FallsSilentWithin(10)) << std::hex << file;
    }
}

TEST_F(FoleyTest, CuesAreHeardFromWhereTheyAre) {
    SndSetReverbEnabled(false);
    SndSetListener({0, 0, 0}, {0, 1, 0});
    for (const FileId file :
         {FoleyGetFile(FOLEY_STEP_STONE), FoleyGetCry(FOLEY_VOICE_BOAR, FOLEY_CRY_PAIN)}) {
        const HSound near = SndPlay3d(file, SND_TYPE_EFFECT, {-300, 0, 0});
        ASSERT_TRUE(PassUntil([] { return SndGetPerfValue(SND_PERF_VOICES) > 0; }, 600'000));
        const auto [left, right] = Listen();
        EXPECT_GT(left, 30) << std::hex << file;
        EXPECT_GT(left, 5 * right) << std::hex << file;
        ASSERT_TRUE(FallsSilentWithin(10));

        const HSound far = SndPlay3d(file, SND_TYPE_EFFECT, {30000, 0, 0});
        EXPECT_FALSE(IsHeardWithin(1)) << std::hex << file;
    }
}

TEST_F(FoleyTest, CombatMusicComesAndGoesWithEveryFight) {
    // A piece that fades out does so in real time, but no longer counts as a stream.
    const auto isPlaying = [] { return SndGetPerfValue(SND_PERF_STREAMS) > 0; };
    const HSound music = SndPlay(FOLEY_FILE_COMBAT_MUSIC, SND_TYPE_MUSIC);
    EXPECT_FALSE(IsHeardWithin(2));
    // The first outlasts the piece.
    for (const uint32_t steps : {250, 10}) {
        SndSetMusicContext(AV_MUSIC_STATE_COMBAT, 0);
        for (uint32_t step = 0; step < steps; ++step) IsHeard();
        EXPECT_TRUE(PassUntil(isPlaying, 600'000));
        EXPECT_TRUE(IsHeardWithin(600));
        SndSetMusicContext(AV_MUSIC_STATE_NORMAL, 0);
        Pass(1000);
        EXPECT_FALSE(isPlaying());
    }
}

}  // namespace
