// What the skin's controls sound like when the player uses them. Each thing he does is answered by one sound:
// by that of the window, if it has one for it, and else by that of the control that he touched. On the
// interactive thread.
//
//     void OnFrameNotifySelf(FrameNotifyMsg& notify) override {
//         if (notify.GetId() == CTL_BTN_NOTIFY_CLICKED.id) UiControlSoundAsk(SOUND_CONTROL_CLICK);
//     }
#pragma once

#include "Vq/Ui/Sound/Assets.h"

// The first that is asked for in a step of the event loop is the one.
void UiControlSoundAsk(FileId sound);
// A sound of somebody else takes the place of all that are asked for in this step.
void UiControlSoundReplace();
// At the end of each step.
void UiControlSoundPlay();
