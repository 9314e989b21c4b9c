// The row of another party in lists of invitations: its leader and size, with a tip that lists its members.
// The parameter is a row of PtGetRow. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<uint32_t> PtPartyEntryProc;
