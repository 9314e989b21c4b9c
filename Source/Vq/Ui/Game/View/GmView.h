// The game view: the frame that fills the screen while the player is in a map. It draws the world through the
// camera, takes the input that no panel wants, and turns what the game's clients announce into panels, texts
// and commands. It knows the panels of folders above it only by the table in Panels/GmPanels.h. One at a
// time, with a map and running agent views, on the interactive thread.
//
//     FrameCreate(game, FRAME_STYLE_FILL_PARENT, GAME_VIEW, GmViewProc(connectFlags));
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// The parameter is the map's connection flags.
extern const TFrameProc<uint32_t> GmViewProc;
