// What the party's window shows an observer: a button for each team of the match, and the roster of the one
// that he has chosen. It takes PARTY_MSG_SET_TEAM, and tells PARTY_NOTIFY_SPAWN for another window. On the
// interactive thread.
//
//     Create(TEAMS, PtObserveProc(), FRAME_STYLE_MEASURED);
//     notify.On(TEAMS, PT_OBSERVE_NOTIFY_SHOWN, [&](uint32_t party) { ShowTitle(party); });
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtObserveProc;
inline constexpr TFrameNotify<uint32_t> PT_OBSERVE_NOTIFY_SHOWN{7};  // that party's roster
