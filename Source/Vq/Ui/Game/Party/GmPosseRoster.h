// The player's character and those of his heroes who are in the party: a row of dolls, by touch a column. He
// picks whose equipment or skills the window around it shows, and all rosters have one selection. Others
// embed it as GmPanels::heroRoster; GmRosterMsg.h has what it hears and says. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmPosseRosterProc;
