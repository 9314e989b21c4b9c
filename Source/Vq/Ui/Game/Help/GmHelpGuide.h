// The help guide: links to web pages about what the player is doing, and a search in the wiki. On the
// interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmHelpGuideProc;
