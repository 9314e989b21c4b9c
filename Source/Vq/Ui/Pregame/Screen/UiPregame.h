// The pre-game screen: the scene, and in front of it the log-in, the selection or the choice of how to play.
// UiScreens.h and PregameMsg.h tell what it is sent, and what it notifies.
#pragma once

#include "Vq/Ui/Pregame/Msg/PregameMsg.h"

extern const TFrameProc<UiPregameParams> UiPregameProc;
