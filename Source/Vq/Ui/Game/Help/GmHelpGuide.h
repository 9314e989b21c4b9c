// The help guide: links to web pages about what the player is doing, and a search in the wiki. On the
// interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

extern const TFrameProc<> GmHelpGuideProc;
inline constexpr GmDialog<> DLG_HELP_GUIDE(
    {
        .name = u"HelpGuide",
        .title = TEXT_DLG_HELP_GUIDE,
        .place = {60, 60, 360, 420, FRAME_FORM_LEFT | FRAME_FORM_TOP},
        .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE,
        .key = CONST_KEY_PANEL_HELP,
        .menu = {.place = 13, .name = TEXT_START_HELP, .icon = 17, .pref = PREF_WINDOW_ICON_HELP_GUIDE},
        .pref = PREF_WINDOW_HELP_GUIDE,
    },
    &UI_MSG_OPEN_HELP);
