// The deck builder's panels. Each follows GM_MSG_SET_AGENT. For the deck builder alone.
#pragma once

#include "Engine/Frame/FrameClass.h"

// The points, above the list of attributes.
extern const TFrameProc<> GmDeckBuilderAttribPanelProc;
// The bar and the list of skills or, in the other mode, the rows.
extern const TFrameProc<> GmDeckBuilderSkillsPanelProc;
// The bar's skills with their descriptions.
extern const TFrameProc<> GmDeckBuilderSkillRowsProc;
