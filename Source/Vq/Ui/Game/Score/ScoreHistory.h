// The chart of a match: a band in each team's colour along the time. It follows the scores by itself, and its
// owner scrolls it. On the interactive thread.
//
//     Create(HISTORY, ScoreHistoryProc(1));
//     notify.On(HISTORY, SCORE_HISTORY_NOTIFY_OVERFLOW, [&](uint32_t overflow) {
//         CtlScrollSetRange(Child(BAR), {0, static_cast<int32_t>(overflow)});
//     });
#pragma once

#include "Engine/Frame/FrameClass.h"

// The parameter is the kind of score, below CHAR_SCORES_TEAM.
extern const TFrameProc<uint32_t> ScoreHistoryProc;

struct ScoreHistoryTeam {
    uint32_t series;  // index of the team's band; unknown ones are ignored
    bool isShown;
};
inline constexpr TFrameMsg<ScoreHistoryTeam> SCORE_HISTORY_MSG_SHOW_TEAM;
inline constexpr TFrameMsg<uint32_t> SCORE_HISTORY_MSG_SET_TYPE;
inline constexpr TFrameMsg<uint32_t> SCORE_HISTORY_MSG_SET_SCROLL;

// How far the chart can be scrolled, in units.
inline constexpr TFrameNotify<uint32_t> SCORE_HISTORY_NOTIFY_OVERFLOW;
