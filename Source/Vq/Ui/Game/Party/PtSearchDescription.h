// Advertises the player's party: whether, in which category, and in which words. It is for whoever leads the
// party, and its owner makes it only then. On the interactive thread.
//
//     FrameSendMsg(Child(DESCRIPTION), PT_SEARCH_DESCRIPTION_MSG_PUBLISH, advert);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtSearchDescriptionProc;

// As it stands there, with a request to join that other advert, or 0.
inline constexpr TFrameMsg<uint32_t> PT_SEARCH_DESCRIPTION_MSG_PUBLISH{84};
