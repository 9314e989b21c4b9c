// Messages of the compass and the maps.
//
//     FrameNotify(m_frame, MAP_WINDOW_NOTIFY_CLICK, point);
#pragma once

#include "Engine/Frame/Input/FrameInputMsg.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

constexpr uint32_t COMPASS_AI_COMMAND_NONE = 8;  // commands: 0 for the henchmen, then one for each hero
inline constexpr TFrameMsg<FrameMsgDrag, int32_t> COMPASS_MSG_DROP_ON_WORLD;
inline constexpr TFrameMsg<Coord2f> COMPASS_MSG_MAP_CLICK;
inline constexpr TFrameMsg<uint32_t> COMPASS_MSG_AI_COMMAND;
inline constexpr TFrameMsg<> COMPASS_MSG_AI_CLEAR;
inline constexpr TFrameNotify<Coord2f> MAP_WINDOW_NOTIFY_CLICK;
inline constexpr TFrameMsg<bool> WORLD_MAP_MSG_SHOW;
inline constexpr TFrameNotify<> WORLD_MAP_NOTIFY_CLOSE;

inline constexpr GmDialog<> DLG_MAP_WINDOW({
    .name = u"MapWindow",
    .place = {760, 496, 0, 0, FRAME_FORM_RIGHT | FRAME_FORM_BOTTOM, {280, 100}},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE,
    .key = CONST_KEY_PANEL_MAP,
    .menu = {.place = 33,
             .name = TEXT_START_MAP_WINDOW,
             .icon = 12,
             .pref = PREF_WINDOW_ICON_MAP_WINDOW,
             .rules = GM_MENU_NEEDS_MAP},
    .pref = PREF_WINDOW_MAP_WINDOW,
});
inline constexpr GmMenuItem START_MENU_WORLD_MAP = {
    .place = 34,
    .name = TEXT_START_WORLD_MAP,
    .key = CONST_KEY_PANEL_WORLD_MAP,
    .icon = 6,
    .pref = PREF_WINDOW_ICON_WORLD_MAP,
};
