// The credits of one chapter, set by CREDITS_MSG_SET_CHAPTER (GmNoticeMsg.h). On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// A window in which the player chooses the chapter and scrolls.
extern const TFrameProc<> CreditsWindowProc;
// Credits that rise over the parent's content and let all input through. The frame destroys itself at their
// end.
extern const TFrameProc<> CreditsRollProc;
