// The pages of the party search: parties that look for company, the player's heroes, and henchmen who can be
// hired here. Members of the player's party are marked, and can be selected too. On the interactive thread.
//
//     notify.On(HEROES, PT_SEARCH_LIST_NOTIFY_SELECTED, [&](uint32_t hero) { FrameEnable(Child(ADD), hero); });
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtSearchPartyListProc;     // ids are adverts
extern const TFrameProc<> PtSearchHeroListProc;      // ids are heroes
extern const TFrameProc<> PtSearchHenchmanListProc;  // ids are agents

// For all three lists. The id 0 means that nothing is selected.
inline constexpr TFrameMsg<FrameNothing, uint32_t> PT_SEARCH_LIST_MSG_GET_SELECTION;
inline constexpr TFrameNotify<> PT_SEARCH_LIST_NOTIFY_ACTIVATED;  // a double press on the selected row
inline constexpr TFrameNotify<uint32_t> PT_SEARCH_LIST_NOTIFY_SELECTED;
