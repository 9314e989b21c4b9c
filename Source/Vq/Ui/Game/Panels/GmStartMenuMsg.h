// Messages of the start menu and its icons on the HUD. Points are in the game view's coordinates.
//
//     FrameNotify(m_frame, START_MENU_NOTIFY_CHOSEN, &START_MENU_WORLD_MAP);
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/FrameNotify.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmMenuItem.h"

struct GmDialogBase;

// Its items that the whole interface answers, not the game view.
inline constexpr GmMenuItem START_MENU_GAME_MENU = {
    .place = 11,
    .name = TEXT_START_GAME_MENU,
    .key = CONST_KEY_GAME_MENU,
    .icon = 9,
    .pref = PREF_WINDOW_ICON_GAME_MENU,
};
inline constexpr GmMenuItem START_MENU_OPTIONS = {
    .place = 12,
    .name = TEXT_START_OPTIONS,
    .key = CONST_KEY_PANEL_OPTIONS,
    .icon = 11,
    .pref = PREF_WINDOW_ICON_OPTIONS,
};

struct StartMenuPin {
    const GmMenuItem* item;
    Coord2f point;
};
// Forwards a notification of a dialog that is a page of the touch menu.
struct GmDialogNotify {
    const GmDialogBase* dialog;
    const FrameMsg* content;
};
inline constexpr TFrameNotify<GmDialogNotify> MOBILE_MENU_NOTIFY_DIALOG;

inline constexpr TFrameMsg<> START_MENU_MSG_TOGGLE;
inline constexpr TFrameNotify<StartMenuPin> START_MENU_NOTIFY_PIN;
inline constexpr TFrameNotify<const GmMenuItem*> START_MENU_NOTIFY_CHOSEN;
inline constexpr TFrameNotify<> START_MENU_ICON_NOTIFY_UNPIN;
inline constexpr TFrameNotify<Coord2f> START_MENU_ICON_NOTIFY_MOVED;
