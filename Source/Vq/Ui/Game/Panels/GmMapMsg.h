// Messages of the compass and the maps.
//
//     FrameNotify(m_frame, MAP_WINDOW_NOTIFY_CLICK, point);
#pragma once

#include "Engine/Frame/Input/FrameInputMsg.h"

constexpr uint32_t COMPASS_AI_COMMAND_NONE = 8;  // commands: 0 for the henchmen, then one for each hero
inline constexpr TFrameMsg<FrameMsgDrag, int32_t> COMPASS_MSG_DROP_ON_WORLD{84};
inline constexpr TFrameMsg<Coord2f> COMPASS_MSG_MAP_CLICK{85};
inline constexpr TFrameMsg<uint32_t> COMPASS_MSG_AI_COMMAND{88};
inline constexpr TFrameMsg<> COMPASS_MSG_AI_CLEAR{89};
inline constexpr TFrameNotify<Coord2f> MAP_WINDOW_NOTIFY_CLICK{7};
inline constexpr TFrameMsg<bool> WORLD_MAP_MSG_SHOW{84};
inline constexpr TFrameNotify<> WORLD_MAP_NOTIFY_CLOSE{7};
