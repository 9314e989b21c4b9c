// The credits of one chapter, set by CREDITS_MSG_SET_CHAPTER. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Frame/Msg/FrameMsg.h"

// A window in which the player chooses the chapter and scrolls.
extern const TFrameProc<> CreditsWindowProc;
// Credits that rise over the parent's content and let all input through. The frame destroys itself at their
// end.
extern const TFrameProc<> CreditsRollProc;
inline constexpr TFrameMsg<uint32_t> CREDITS_MSG_SET_CHAPTER;

// The game view opens both.
class IGmView;
void CreditsJoin(IGmView& view);
