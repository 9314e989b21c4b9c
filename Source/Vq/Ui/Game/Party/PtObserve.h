// What the party's window shows an observer: a button for each team of the match, and the chosen team's
// roster. It takes PARTY_MSG_SET_TEAM, and notifies of PARTY_NOTIFY_SPAWN when the observer wants another
// window. On the interactive thread.
//
//     Create(TEAMS, PtObserveProc(), FRAME_STYLE_MEASURED);
//     notify.On(TEAMS, PT_OBSERVE_NOTIFY_SHOWN, [&](uint32_t party) { ShowTitle(party); });
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtObserveProc;
inline constexpr TFrameNotify<uint32_t> PT_OBSERVE_NOTIFY_SHOWN;  // the party whose roster is shown now
