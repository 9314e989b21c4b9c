// What the player can do with an agent, and doing it. On the interactive thread.
//
//     if (const EWorldAction action = GmCoreActionGetDefault(target); action != WORLD_ACTIONS)
//         GmCoreActionPerformWorld(action, target, false);
//
//     FrameSendMsg(Create(ACTIONS, GmCoreActionProc()), GM_MSG_SET_AGENT, target);
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

// The agent must have a view.
EWorldAction GmCoreActionGetDefault(AgentId target);
// Nothing happens when it has gone meanwhile. Unless that is forbidden, the party is told while the player
// holds the key for it.
void GmCoreActionPerformWorld(EWorldAction action, AgentId target, bool noCall);
// Tells the party of the target, or that it is dead.
void GmCoreActionCallOut(AgentId target);

// What a menu offers: calling out, or this plus a world action.
constexpr uint32_t CORE_ACTION_CALL_OUT = 3, CORE_ACTION_WORLD_FIRST = 24, CORE_ACTIONS = 31;
// The one that suggests itself first. Empty for an observer.
TArray<uint32_t> GmCoreActionGetAvailable(AgentId target);

// A drop menu of those. Its target is an agent (GM_MSG_SET_AGENT), or somebody who is only known by one of
// these and with whom nothing can be done from here.
extern const TFrameProc<> GmCoreActionProc;
inline constexpr TFrameMsg<std::u16string_view> CORE_ACTION_MSG_SET_NAME{85};
inline constexpr TFrameMsg<uint32_t> CORE_ACTION_MSG_SET_FRIEND{86};
inline constexpr TFrameMsg<uint32_t> CORE_ACTION_MSG_SET_GUILD_MEMBER{87};
