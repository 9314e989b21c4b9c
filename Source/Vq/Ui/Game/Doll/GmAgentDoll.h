// The doll of an agent in the game: the player's character, a hero, a henchman or anyone else. It follows the
// agent's clothes and looks, and stays empty while the client doesn't know them. Items can be dropped on it.
// On the interactive thread.
//
//     const FrameId doll = Create(DOLL, GmAgentDollProc(), AGENT_DOLL_STYLE_PANEL | AGENT_DOLL_STYLE_NAME_TIP);
//     FrameSendMsg(doll, AGENT_DOLL_MSG_SET_AGENT, CharCliAgentGetControlled());
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"

extern const TFrameProc<> GmAgentDollProc;

constexpr uint32_t AGENT_DOLL_STYLE_ENABLE_BACKGROUND = 0x1000;
constexpr uint32_t AGENT_DOLL_STYLE_PANEL = 0x2000;  // an outline
constexpr uint32_t AGENT_DOLL_STYLE_NAME_TIP = 0x4000;

inline constexpr TFrameMsg<AgentId> AGENT_DOLL_MSG_SET_AGENT;  // 0 for nobody
// Needs AGENT_DOLL_STYLE_ENABLE_BACKGROUND. From then on the background shows without an agent too.
inline constexpr TFrameMsg<DollBackgroundColor> AGENT_DOLL_MSG_SET_BACKGROUND_COLOR;
// Two frames around the doll.
inline constexpr TFrameMsg<bool> AGENT_DOLL_MSG_SET_HIGHLIGHT;
inline constexpr TFrameMsg<bool> AGENT_DOLL_MSG_SET_SELECTED;
inline constexpr TFrameMsg<DollInteraction> AGENT_DOLL_MSG_SET_INTERACTION;
// Shows this cape in place of the guild's, and no costume over it.
inline constexpr TFrameMsg<std::optional<GuildTabard>> AGENT_DOLL_MSG_SET_TABARD;
inline constexpr TFrameMsg<DollFraming> AGENT_DOLL_MSG_SET_FRAMING;

inline constexpr TFrameNotify<FrameMsgMouse> AGENT_DOLL_NOTIFY_MOUSE_DOWN;
inline constexpr TFrameNotify<bool> AGENT_DOLL_NOTIFY_MOUSE_FOCUS;

// The doll's answers to a drag. Stored gold is withdrawn by the window it comes from; an item is put on by
// the doll.
constexpr int32_t AGENT_DOLL_DROP_GOLD = 5, AGENT_DOLL_DROP_WEAR = 6;
