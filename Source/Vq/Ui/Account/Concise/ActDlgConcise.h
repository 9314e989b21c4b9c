// Shows one skill described in full and concisely, and stores which the player prefers. An account is asked
// once. The dialog destroys itself.
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> ActDlgConciseSkillTextOfferProc;
inline constexpr TFrameNotify<> ACT_CONCISE_NOTIFY_CONCISE{7};
inline constexpr TFrameNotify<> ACT_CONCISE_NOTIFY_FULL{8};
