// Messages of the start menu and its icons on the HUD. Points are in the game view's coordinates.
//
//     FrameNotify(m_frame, START_MENU_NOTIFY_CHOSEN, START_MENU_QUEST);
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/FrameNotify.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

struct StartMenuPin {
    EStartMenuItem item;
    Coord2f point;
};
// Forwards a notification of a dialog that is a page of the touch menu.
struct GmDialogNotify {
    EGmDialog dialog;
    const FrameMsg* content;
};
inline constexpr TFrameNotify<GmDialogNotify> MOBILE_MENU_NOTIFY_DIALOG{7};

inline constexpr TFrameMsg<> START_MENU_MSG_TOGGLE{95}, START_MENU_MSG_CLOSE{96};
inline constexpr TFrameNotify<StartMenuPin> START_MENU_NOTIFY_PIN{10};
inline constexpr TFrameNotify<EStartMenuItem> START_MENU_NOTIFY_CHOSEN{11};
inline constexpr TFrameNotify<> START_MENU_ICON_NOTIFY_CLICKED{7};
inline constexpr TFrameNotify<> START_MENU_ICON_NOTIFY_UNPIN{10};
inline constexpr TFrameNotify<Coord2f> START_MENU_ICON_NOTIFY_MOVED{12};
