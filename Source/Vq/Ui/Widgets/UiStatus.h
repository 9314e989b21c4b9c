// Two small displays: the icon of the connection's quality, with a sign for downloads and a tip that has the
// numbers, and the clock. On the interactive thread.
//
//     Create(STATUS, DnStatProc(), 0, u"DnStat");
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> DnStatProc;
// Whether the icons follow the downloads. Only one can at a time, so the loading screen needs them off.
void DnStatEnable(bool enable);

// Shows what PREF_VALUE_CLOCK_MODE says.
extern const TFrameProc<> StClockProc;
