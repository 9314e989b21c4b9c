// The window in which the player picks a match to watch. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

extern const TFrameProc<> ObGameSelectProc;
inline constexpr GmDialog<> DLG_OBSERVE_SELECT({
    .name = u"ObserveSelect",
    .title = TEXT_DLG_OBSERVE,
    .place = {.width = 520, .height = 490, .least = {420, 0}},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE,
    .key = CONST_KEY_PANEL_OBSERVE,
    .menu = {.place = 31,
             .name = TEXT_START_OBSERVE,
             .icon = 14,
             .pref = PREF_WINDOW_ICON_OBSERVE,
             .rules = GM_MENU_PLAYING | GM_MENU_NEEDS_OUTPOST},
    .pref = PREF_WINDOW_OBSERVE_SELECT,
});

// The check box in that window that lets the client pick a match by itself. OB_AUTO_MSG_RESTART starts its
// countdown again, if it is ticked.
extern const TFrameProc<> ObGameSelectAutoProc;
inline constexpr TFrameMsg<> OB_AUTO_MSG_RESTART;
inline constexpr TFrameNotify<> OB_AUTO_NOTIFY_DUE;
