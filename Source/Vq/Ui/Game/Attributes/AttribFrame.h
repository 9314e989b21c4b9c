// The character window: an agent's portrait, professions and attributes, and pages about the player's
// character. In the touch layout it has parts of the deck builder too, and shows the same agent as that. On
// the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> AttribFrameProc;
