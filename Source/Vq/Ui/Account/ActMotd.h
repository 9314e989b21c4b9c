// The message of the day: announcements (ActAnnouncements.h) that open and close. The frame follows the
// server's file and the language by itself, and fades out while there is nothing to announce.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> ActMotdProc;
