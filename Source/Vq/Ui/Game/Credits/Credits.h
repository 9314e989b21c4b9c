// The credits of one chapter, which CREDITS_MSG_SET_CHAPTER (GmNoticeMsg.h) names. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// The player chooses the chapter, and scrolls.
extern const TFrameProc<> CreditsWindowProc;
// They rise over whatever its parent shows, and let all input through. When they have passed, it goes.
extern const TFrameProc<> CreditsRollProc;
