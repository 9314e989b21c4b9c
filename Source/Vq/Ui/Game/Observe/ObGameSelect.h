// The window in which the player picks a match to watch. On the interactive thread.
//
//     panels.dialogs[DLG_OBSERVE_SELECT] = &ObGameSelectProc;
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> ObGameSelectProc;

// The check box in that window that lets the client pick a match by itself. OB_AUTO_MSG_RESTART starts its
// countdown again, if it is ticked.
extern const TFrameProc<> ObGameSelectAutoProc;
inline constexpr TFrameMsg<> OB_AUTO_MSG_RESTART{84};
inline constexpr TFrameNotify<> OB_AUTO_NOTIFY_DUE{7};
