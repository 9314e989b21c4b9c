// Invitations: the box that invites by name, and the list of those that were received, with its answers. On
// the interactive thread.
//
//     Create(INVITE, PtInviteProc(true), FRAME_STYLE_MEASURED);
//     FrameShow(Child(INVITE), PtMayInvite());
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

// The parameter says whether an empty box offers the current target. The box is disabled while the player
// can't invite anybody.
extern const TFrameProc<bool> PtInviteProc;

// The invitations that were received. Hidden while there are none.
extern const TFrameProc<> PtJoinProc;
inline constexpr TFrameNotify<bool> PT_JOIN_NOTIFY_HAS_INVITES;
