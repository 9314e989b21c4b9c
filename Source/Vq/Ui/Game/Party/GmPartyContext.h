// What the player is asked before he invites or removes somebody, and before he reports one. Both are
// floating dialogs. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

struct GmPartyContext;
struct UiOpenReport;

extern const TFrameProc<GmPartyContext> GmPartyContextProc;
extern const TFrameProc<UiOpenReport> GmVoteProc;
