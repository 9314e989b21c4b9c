// The party search: a floating dialog in which the player finds other parties, advertises his own, and takes
// heroes and henchmen along. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtSearchProc;

// Broadcasts. An open window answers UI_MSG_PARTY_SEARCH_IS_OPEN.
inline constexpr TFrameMsg<> UI_MSG_PARTY_SEARCH_CLOSED;
inline constexpr TFrameMsg<> UI_MSG_PARTY_SEARCH_OPENED;
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_PARTY_SEARCH_IS_OPEN;
