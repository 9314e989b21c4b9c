// The actions that the player can take towards an agent. On the interactive thread.
//
//     if (const EWorldAction action = GmCoreActionGetDefault(target); action != WORLD_ACTIONS)
//         GmCoreActionPerformWorld(action, target, false);
//
//     FrameSendMsg(Create(ACTIONS, GmCoreActionProc()), GM_MSG_SET_AGENT, target);
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

// What interacting with the agent does; WORLD_ACTIONS for nothing. The agent must have a view.
EWorldAction GmCoreActionGetDefault(AgentId target);
// Does nothing if the target has gone. While the player holds the call key, the party is told, unless
// `noCall` is set.
void GmCoreActionPerformWorld(EWorldAction action, AgentId target, bool noCall);
// Calls the target out to the party, or tells that it is dead.
void GmCoreActionCallOut(AgentId target);

// Entries of the menu: calling out, or CORE_ACTION_WORLD_FIRST plus an EWorldAction.
constexpr uint32_t CORE_ACTION_CALL_OUT = 3, CORE_ACTION_WORLD_FIRST = 24, CORE_ACTIONS = 31;
// The menu's entries for the target, with the default action first. Empty for an observer.
TArray<uint32_t> GmCoreActionGetAvailable(AgentId target);

// A drop menu of these actions. Its target is an agent, by GM_MSG_SET_AGENT. Somebody without an agent is
// given by one of the messages below, and the menu has nothing to do with him.
extern const TFrameProc<> GmCoreActionProc;
inline constexpr TFrameMsg<std::u16string_view> CORE_ACTION_MSG_SET_NAME;
inline constexpr TFrameMsg<uint32_t> CORE_ACTION_MSG_SET_FRIEND;
inline constexpr TFrameMsg<uint32_t> CORE_ACTION_MSG_SET_GUILD_MEMBER;
