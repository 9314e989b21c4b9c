// The dialog in which a party's leader chooses one of several missions and the opponents. It notifies its
// parent of SELECT_MISSION_NOTIFY_CHOSEN. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Protocol/PartyMsg.h"

extern const TFrameProc<const PartyMissionChoice*> GmSelectMissionProc;
