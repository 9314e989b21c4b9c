// The sounds of the game's controls. One sound answers each action of the player: the window's, if it plays
// one, or else that of the control. On the interactive thread.
//
//     void OnFrameNotifySelf(FrameNotifyMsg& notify) override {
//         if (notify.Is(CTL_BTN_NOTIFY_CLICKED)) UiControlSoundAsk(SOUND_CONTROL_CLICK);
//     }
#pragma once

#include "Vq/Ui/Sound/Assets.h"

// Only the first sound requested in a step of the event loop is played.
void UiControlSoundAsk(FileId sound);
// Another sound replaces those requested in this step.
void UiControlSoundReplace();
// Call it at the end of each step.
void UiControlSoundPlay();
