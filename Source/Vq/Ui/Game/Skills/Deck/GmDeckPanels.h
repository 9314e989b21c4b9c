// The deck builder's panels, for the deck builder alone. Each takes GM_MSG_SET_AGENT.
#pragma once

#include "Engine/Frame/FrameClass.h"

// The attribute points that are left, above the list of attributes.
extern const TFrameProc<> GmDeckBuilderAttribPanelProc;
// The bar and the list of skills or, in the other mode, GmDeckBuilderSkillRowsProc.
extern const TFrameProc<> GmDeckBuilderSkillsPanelProc;
// The skills of the bar in rows, with their descriptions.
extern const TFrameProc<> GmDeckBuilderSkillRowsProc;
