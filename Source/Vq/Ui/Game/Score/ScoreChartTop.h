// The window with the course of a match. On the interactive thread.
//
//     panels.dialogs[DLG_SCORE_CHART] = &ScoreChartTopProc;
#pragma once

#include "Vq/Ui/Game/Score/ScoreHistory.h"

// It hands on SCORE_HISTORY_MSG_SHOW_TEAM.
extern const TFrameProc<> ScoreChartTopProc;
