// Invitations: the box that invites by name, and the list of those that were received, with its answers. On
// the interactive thread.
//
//     Create(INVITE, PtInviteProc(true), FRAME_STYLE_MEASURED);
//     FrameShow(Child(INVITE), PtMayInvite());
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

// Whether an empty box offers the current target. It is disabled while the player can't invite anybody.
extern const TFrameProc<bool> PtInviteProc;

// It shows itself only while there is an invitation.
extern const TFrameProc<> PtJoinProc;
inline constexpr TFrameNotify<bool> PT_JOIN_NOTIFY_HAS_INVITES{7};
