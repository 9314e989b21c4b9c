// The state of a match along the top of the game view: one line, or a text for each of two teams. On the
// interactive thread.
//
//     panels.scoreSummary = &ScoreSummaryProc;
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

// Also takes SCORE_SUMMARY_MSG_SET.
extern const TFrameProc<UiScoreSummary> ScoreSummaryProc;
