// The small parts of the HUD that show how a level, a mission or a battle stands.
//
//     FrameNotify(m_frame, LEVEL_PROGRESS_NOTIFY_SPEND);
#pragma once

#include "Engine/Frame/FrameNotify.h"

inline constexpr TFrameNotify<> LEVEL_PROGRESS_NOTIFY_SPEND{7};
inline constexpr TFrameMsg<bool> MISSION_STATUS_MSG_SET_BATTLE_GUIDE_OPEN{84};
