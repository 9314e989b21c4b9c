// What the party's window shows outside of game maps: who is in the party and whom it could invite, and the
// buttons with which it sets out. The window hands PARTY_MSG_ENTER_MISSION and PARTY_MSG_SET_SELECTING_MISSION
// on to it, and hears PARTY_NOTIFY_SELECT_MISSION from it. On the interactive thread.
//
//     Create(FORMATION, PtFormationProc(isTouch), FRAME_STYLE_FILL_PARENT | FRAME_STYLE_MEASURED);
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

// Whether it is the compact one of the touch layout.
extern const TFrameProc<bool> PtFormationProc;

// How much of the height that it wants is its list of members, which scrolls in less.
inline constexpr TFrameMsg<FrameNothing, float> PT_FORMATION_MSG_GET_LIST_HEIGHT{110};
// It wants another size.
inline constexpr TFrameNotify<> PT_FORMATION_NOTIFY_RESIZED{110};
