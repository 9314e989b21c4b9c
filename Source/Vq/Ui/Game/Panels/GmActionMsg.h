// Notifications from panels that act on something near the player, and from the touch screen's buttons.
//
//     FrameNotify(m_frame, PROXIMITY_NOTIFY_ACT, {agent, WORLD_ACTION_TALK});
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

inline constexpr TFrameNotify<UiProximity> PROXIMITY_NOTIFY_ACT;

constexpr Coord2u ACTION_CLUSTER_GRID = {4, 5};
inline constexpr TFrameNotify<> ACTION_CLUSTER_NOTIFY_ACT;
inline constexpr TFrameNotify<uint32_t> ACTION_CLUSTER_NOTIFY_COMMAND;  // an EConstKey
