// The character window: whom it shows, his portrait and professions, and what the player's character has
// become, a page for each matter. By touch it has parts of the deck builder too, and follows that in whom it
// shows. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> AttribFrameProc;
