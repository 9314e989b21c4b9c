// The party search: a floating dialog in which the player finds other parties, advertises his own, and takes
// heroes and henchmen along. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtSearchProc;

// Broadcasts. An open window answers UI_MSG_PARTY_SEARCH_IS_OPEN.
inline constexpr TFrameMsg<> UI_MSG_PARTY_SEARCH_CLOSED{UI_MSG_FIRST + 0x1AA};
inline constexpr TFrameMsg<> UI_MSG_PARTY_SEARCH_OPENED{UI_MSG_FIRST + 0x1AC};
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_PARTY_SEARCH_IS_OPEN{UI_MSG_FIRST + 0x1AB};
