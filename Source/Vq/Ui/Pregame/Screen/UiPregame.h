// The pre-game screen: the scene, and before it the log-in, the character selection or the choice of a play
// mode. UiScreens.h and PregameMsg.h have its messages and notifications.
#pragma once

#include "Vq/Ui/Pregame/Msg/PregameMsg.h"

extern const TFrameProc<UiPregameParams> UiPregameProc;
