// The drop list below the player's heroes in an outpost, with which he takes another one along. On the
// interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtAddHeroProc;
// The player's heroes and this list stand right of the menu in which he says whether he is ready.
constexpr float PT_READY_MENU_WIDTH = 24;
// Whether another hero can join: one stays at home, and the party has room.
bool PtAddHeroIsOffered();
