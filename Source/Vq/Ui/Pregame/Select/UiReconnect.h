// Asks whether to return to a game. It notifies UI_QUESTION_NOTIFY_ACCEPTED or _DECLINED, and stays until its
// parent destroys it. On the interactive thread.
#pragma once

#include "Vq/Ui/Screen/UiScreens.h"

extern const TFrameProc<UiReconnectParams> DlgReconnectProc;
