// The window with the chart of a match's scores. On the interactive thread.
#pragma once

#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Game/Score/ScoreHistory.h"

// Forwards SCORE_HISTORY_MSG_SHOW_TEAM to the chart.
extern const TFrameProc<> ScoreChartTopProc;
inline constexpr GmDialog<> DLG_SCORE_CHART({
    .name = u"ScoreChart",
    .title = TEXT_DLG_SCORE_CHART,
    .place = {.width = 384, .height = 280},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE,
    .key = CONST_KEY_PANEL_SCORES,
    .menu = {.place = 21,
             .name = TEXT_DLG_SCORE_CHART,
             .icon = 10,
             .pref = PREF_WINDOW_ICON_SCORE_CHART,
             .rules = GM_MENU_NEEDS_SCORES},
    .pref = PREF_WINDOW_SCORE_CHART,
});
