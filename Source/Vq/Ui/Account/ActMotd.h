// The message of the day: announcements (ActAnnouncements.h) that open and close. It follows the server's
// file and the language by itself, and can't be seen while it has nothing to say.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> ActMotdProc;
