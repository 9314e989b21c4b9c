// Shows one skill's full and concise description, and stores which of the two the player prefers. Each
// account is asked once. The dialog destroys itself.
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> ActDlgConciseSkillTextOfferProc;
inline constexpr TFrameNotify<> ACT_CONCISE_NOTIFY_CONCISE;
inline constexpr TFrameNotify<> ACT_CONCISE_NOTIFY_FULL;
