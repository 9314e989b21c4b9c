// The pages of the party search: the parties that look for company, and whom the player could take along, his
// heroes and the henchmen who can be hired here. Those who are in the party already are marked, and can be
// selected too. On the interactive thread.
//
//     notify.On(HEROES, PT_SEARCH_LIST_NOTIFY_SELECTED, [&](uint32_t hero) { FrameEnable(Child(ADD), hero); });
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtSearchPartyListProc;     // knows them by their adverts
extern const TFrameProc<> PtSearchHeroListProc;      // by their heroes' ids
extern const TFrameProc<> PtSearchHenchmanListProc;  // by their agents

// In all three, 0 is nobody.
inline constexpr TFrameMsg<FrameNothing, uint32_t> PT_SEARCH_LIST_MSG_GET_SELECTION{84};
inline constexpr TFrameNotify<> PT_SEARCH_LIST_NOTIFY_ACTIVATED{7};  // the selected one, by a double press
inline constexpr TFrameNotify<uint32_t> PT_SEARCH_LIST_NOTIFY_SELECTED{8};
