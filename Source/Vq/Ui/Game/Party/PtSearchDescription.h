// The player's own advert: a check box, a category and a text. Only a party's leader can advertise, so the
// owner creates this frame only for him. On the interactive thread.
//
//     FrameSendMsg(Child(DESCRIPTION), PT_SEARCH_DESCRIPTION_MSG_PUBLISH, advert);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> PtSearchDescriptionProc;

// Publishes the advert as the frame shows it, with a request to join another advert, or 0.
inline constexpr TFrameMsg<uint32_t> PT_SEARCH_DESCRIPTION_MSG_PUBLISH;
