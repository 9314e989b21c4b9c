// The message that tells a panel which agent it shows.
//
//     GmSend(m_energy, GM_MSG_SET_AGENT, hero.agent);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"

// Taken by all panels that show one agent: status bars, effects, names, skill slots, heroes' commanders.
inline constexpr TFrameMsg<AgentId> GM_MSG_SET_AGENT;
