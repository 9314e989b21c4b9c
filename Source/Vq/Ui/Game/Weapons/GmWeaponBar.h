// The player's weapon sets, and the bundle that he may carry in their place. The bar takes
// WEAPON_BAR_MSG_SELECT and WEAPON_BAR_MSG_STEP (GmInventoryMsg.h). On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// Up to four slots. A press changes to the slot's set, and a weapon can be dropped into it.
extern const TFrameProc<> GmWeaponBarProc;
extern const TFrameProc<> GmWeaponSetViewProc;  // only shows the active set
extern const TFrameProc<> GmBundleProc;         // drops the bundle; hidden without one
