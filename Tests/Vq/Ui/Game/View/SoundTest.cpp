#include "Engine/Sound/SndCache.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Sound/Assets.h"

// They are no dialogs, which have their sounds by themselves.
TEST(ViewSounds, AnswerTheMenuAndTheWorldMap) {
    CPlayStage stage;
    SndSetDeviceChoice(SND_DEVICE_MUTE);
    SndInit(1);
    for (const auto& [command, sound] :
         {std::pair<uint32_t, FileId>{CONST_KEY_PANEL_WORLD_MAP, SOUND_CONTROL_OPENED},
          {CONST_KEY_PANEL_WORLD_MAP, SOUND_CONTROL_CLOSED},
          {UI_KEY_START_MENU, SOUND_CONTROL_CLICK}}) {
        const auto isPlaying = [&] { return !SndCacheFind(sound, SND_TYPE_INTERFACE | SND_FLAG_UNIQUE); };
        EXPECT_FALSE(isPlaying()) << sound;
        stage.Command(command);
        EXPECT_TRUE(isPlaying()) << sound;
        SndStopAll(0);
        stage.Wait(1);
    }
    SndSetDeviceChoice(SND_DEVICE_DEFAULT);
}
