// The scores of a match in up to six boxes: a label, a value or a clock, and an icon in a team's colour. On
// the interactive thread.
//
//     panels.scoreBox = &ScoreBoxListProc;
#pragma once

#include "Engine/Frame/FrameClass.h"

// Follows the mission client by itself. The rows begin at the nearer edge of the screen.
extern const TFrameProc<> ScoreBoxListProc;
