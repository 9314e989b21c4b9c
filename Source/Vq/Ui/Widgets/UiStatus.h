// The icon of the connection's quality, with a sign for downloads and a tip with numbers; and the clock. On
// the interactive thread.
//
//     Create(STATUS, DnStatProc(), 0, u"DnStat");
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> DnStatProc;
// Whether the icon tracks downloads. Only one tracker can run at a time, so the loading screen turns this
// off.
void DnStatEnable(bool enable);

// Shows the time by PREF_VALUE_CLOCK_MODE.
extern const TFrameProc<> StClockProc;
