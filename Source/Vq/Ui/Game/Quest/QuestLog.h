// The log of the player's quests and the mission's objectives (DLG_QUEST). Pressing a line makes it the
// active one. A line that the window selects by itself is only shown. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

extern const TFrameProc<> QuestLogProc;
inline constexpr GmDialog<> DLG_QUEST({
    .name = u"Quest",
    .title = TEXT_DLG_QUEST,
    .place = {284, 50, 400, 424, FRAME_FORM_LEFT | FRAME_FORM_TOP},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE,
    .key = CONST_KEY_PANEL_QUESTS,
    .menu = {.place = 41,
             .name = TEXT_START_QUESTS,
             .icon = 5,
             .pref = PREF_WINDOW_ICON_QUEST,
             .rules = GM_MENU_NEEDS_CHARACTER},
    .pref = PREF_WINDOW_QUEST,
});
