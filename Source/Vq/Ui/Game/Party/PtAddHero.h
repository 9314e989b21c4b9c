// The drop list below the player's own heroes, in an outpost: it takes another one along. On the interactive
// thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtAddHeroProc;
// Whether one more can come: there is a hero who stays at home, and room in the party.
bool PtAddHeroIsOffered();
