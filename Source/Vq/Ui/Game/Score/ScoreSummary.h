// How a match stands, in one line or as a text for each of two teams, along the top of the game view. On the
// interactive thread.
//
//     panels.scoreSummary = &ScoreSummaryProc;
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

// It takes SCORE_SUMMARY_MSG_SET.
extern const TFrameProc<UiScoreSummary> ScoreSummaryProc;
