// What says whom a panel is about.
//
//     GmSend(m_energy, GM_MSG_SET_AGENT, hero.agent);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"

// To whatever shows one agent: status bars, effects, names, skill slots, heroes' commanders.
inline constexpr TFrameMsg<AgentId> GM_MSG_SET_AGENT{84};
