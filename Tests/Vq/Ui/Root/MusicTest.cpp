#include "Engine/Sound/SndMusic.h"
#include "Sandbox/Content/Content.h"
#include "Tests/Engine/Sound/SndTest.h"
#include "Vq/Ui/Pregame/Stage/Assets.h"
#include "Vq/Ui/Store/Art/StoreMusic.h"

using PregameMusic = Snd;

TEST_F(PregameMusic, FollowsTheStoresKeysAndNoOthers) {
    const CContentArchive content;
    Start(SND_DEVICE_OPENAL);
    SndPlay(SOUND_PREGAME_MUSIC, SND_TYPE_MUSIC | SND_FLAG_NO_HANDLE);
    constexpr uint32_t PATIENCE_MS = 1'000'000;  // a piece may have to be composed first
    const auto isHeard = [] { return SndMusicGetStreams() && Listen().first > 100; };
    const auto isSilent = [] { return !SndMusicGetStreams(); };
    ASSERT_TRUE(PassUntil(isHeard, PATIENCE_MS));
    // The screen before the game has come anew, without a map in between.
    SndPlay(SOUND_PREGAME_MUSIC, SND_TYPE_MUSIC | SND_FLAG_NO_HANDLE);
    EXPECT_TRUE(PassUntil(isSilent, 1000));
    ASSERT_TRUE(PassUntil(isHeard, PATIENCE_MS));
    SndSetMusicContext(STORE_MUSIC_STATE, 12345);
    EXPECT_FALSE(PassUntil(isSilent, 1000));

    for (const int32_t key :
         {STORE_MUSIC_CHAPTER_1, STORE_MUSIC_CHAPTER_2, STORE_MUSIC_CHAPTER_3, STORE_MUSIC_USUAL}) {
        SndSetMusicContext(STORE_MUSIC_STATE, key);
        EXPECT_TRUE(PassUntil(isSilent, 1000)) << key;
        EXPECT_TRUE(PassUntil(isHeard, PATIENCE_MS)) << key;
    }
    SndStopAll(0);
    EXPECT_TRUE(PassUntil(isSilent));
}
