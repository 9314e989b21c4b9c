// The teams of a match, each on a card of its own, for the first seconds in its map. On the interactive
// thread.
#pragma once

#include "Engine/Frame/Frame.h"

// Nothing where no teams meet.
void GmMatchCreate(FrameId parent);
