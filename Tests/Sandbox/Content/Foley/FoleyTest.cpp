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
        EXPECT_TRUE(IsHeardWithin(120)) << std::hex << file;
        EXPECT_TRUE(FallsSilentWithin(10)) << std::hex << file;
    }
}

TEST_F(FoleyTest, CombatMusicComesAndGoesWithEveryFight) {
    const HSound music = SndPlay(FOLEY_FILE_COMBAT_MUSIC, SND_TYPE_MUSIC);
    EXPECT_FALSE(IsHeardWithin(2));
    for (int fight = 0; fight < 2; ++fight) {
        SndSetMusicContext(AV_MUSIC_STATE_COMBAT, 0);
        EXPECT_TRUE(IsHeardWithin(120));
        // The first outlasts the piece.
        for (int step = 0; step < (fight ? 10 : 200); ++step) IsHeard();
        EXPECT_TRUE(IsHeardWithin(120));
        SndSetMusicContext(AV_MUSIC_STATE_NORMAL, 0);
        EXPECT_TRUE(FallsSilentWithin(6));
    }
}

}  // namespace
