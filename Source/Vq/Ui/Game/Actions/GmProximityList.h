// The list of things within the player's reach, for a gamepad: one button steps through it, another acts on
// the selected entry (PROXIMITY_NOTIFY_ACT). It follows UI_MSG_PROXIMITY_JOIN and UI_MSG_PROXIMITY_LEAVE.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmProximityListProc;
