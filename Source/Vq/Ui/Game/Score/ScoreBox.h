// What a match counts, in up to six boxes: a label, a value or a clock, and an icon in a team's colour. On
// the interactive thread.
//
//     panels.scoreBox = &ScoreBoxListProc;
#pragma once

#include "Engine/Frame/FrameClass.h"

// It follows the mission client by itself. Its rows begin at the edge of the screen that is nearer.
extern const TFrameProc<> ScoreBoxListProc;
