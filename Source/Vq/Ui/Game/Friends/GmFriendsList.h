// The window with the player's friends, ignored players, and players whom he has met lately. On the
// interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

extern const TFrameProc<> GmFriendsListProc;
inline constexpr GmDialog<> DLG_FRIENDS({
    .name = u"Friends",
    .title = TEXT_DLG_FRIENDS,
    .place = {4, 50, 280, 364, FRAME_FORM_LEFT | FRAME_FORM_TOP, {210, 0}},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE,
    .key = CONST_KEY_PANEL_FRIENDS,
    .menu = {.place = 25, .name = TEXT_START_FRIENDS, .icon = 8, .pref = PREF_WINDOW_ICON_FRIENDS},
    .pref = PREF_WINDOW_FRIENDS,
});

constexpr size_t FRIEND_NAME_ROOM = 20;  // with a terminator

// The dialog in which the player renames a friend. The parameter is the friend's id. It closes by itself.
extern const TFrameProc<uint32_t> GmFriendsListRenameProc;
