// The row of another party in lists of invitations: its leader, and how many go with him. A tip lists them.
// By PtGetRow. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<uint32_t> PtPartyEntryProc;
