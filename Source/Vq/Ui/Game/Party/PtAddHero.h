// The drop list below the player's heroes in an outpost, with which he takes another one along. On the
// interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtAddHeroProc;
// Whether another hero can join: one stays at home, and the party has room.
bool PtAddHeroIsOffered();
