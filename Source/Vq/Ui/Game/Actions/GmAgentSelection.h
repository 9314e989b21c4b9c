// The target's panel: its status bar on a ground in the target's colour, and a button that clears the target.
// Shown only while the player has chosen a target himself. The bar is GmPanels::targetStatus.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmAgentSelectionProc;
constexpr uint32_t AGENT_SELECTION_STYLE_COMPACT = 0x1000;
