// The small parts of the HUD.
//
//     FrameNotify(m_frame, LEVEL_PROGRESS_NOTIFY_SPEND);
#pragma once

#include "Engine/Frame/FrameNotify.h"

// The largest that the icons of effects get.
constexpr float GM_EFFECT_ICON_SIZE = 52;
inline constexpr TFrameNotify<> LEVEL_PROGRESS_NOTIFY_SPEND;
inline constexpr TFrameMsg<bool> MISSION_STATUS_MSG_SET_BATTLE_GUIDE_OPEN;
