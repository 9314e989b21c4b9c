// The page before character creation: is the character for the whole game, or for PvP only? On the
// interactive thread.
//
//     Create(PLAY_MODE, UiPlayModeProc(), FRAME_STYLE_FILL_PARENT);
//     notify.On(PLAY_MODE, UI_PLAY_MODE_NOTIFY_CHOSEN, [&](bool isPvp) { CreateCharacter(isPvp); });
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Pregame/Msg/PregameMsg.h"

extern const TFrameProc<> UiPlayModeProc;
