// The window with the chart of a match's scores. On the interactive thread.
//
//     panels.dialogs[DLG_SCORE_CHART] = &ScoreChartTopProc;
#pragma once

#include "Vq/Ui/Game/Score/ScoreHistory.h"

// Forwards SCORE_HISTORY_MSG_SHOW_TEAM to the chart.
extern const TFrameProc<> ScoreChartTopProc;
