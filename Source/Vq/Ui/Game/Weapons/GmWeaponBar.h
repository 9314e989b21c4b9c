// The player's weapon sets, and what he carries in place of his weapons. The bar takes WEAPON_BAR_MSG_SELECT
// and WEAPON_BAR_MSG_STEP (GmInventoryMsg.h). On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// Up to four slots; a press changes to a set, and a weapon can be dropped into it.
extern const TFrameProc<> GmWeaponBarProc;
extern const TFrameProc<> GmWeaponSetViewProc;  // only shows the set that is in use
extern const TFrameProc<> GmBundleProc;         // drops the bundle, while there is one
