// The doll of somebody in the game, which follows what he wears and how he looks: the player's character, a
// hero, a henchman or anyone else. Nobody stands there while nothing is known of him. Items can be dropped on
// him. On the interactive thread.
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

inline constexpr TFrameMsg<AgentId> AGENT_DOLL_MSG_SET_AGENT{98};  // 0 for nobody
// Needs the style. From then on the ground is there without anybody too.
inline constexpr TFrameMsg<DollBackgroundColor> AGENT_DOLL_MSG_SET_BACKGROUND_COLOR{99};
// Two frames around him.
inline constexpr TFrameMsg<bool> AGENT_DOLL_MSG_SET_HIGHLIGHT{100};
inline constexpr TFrameMsg<bool> AGENT_DOLL_MSG_SET_SELECTED{101};
inline constexpr TFrameMsg<DollInteraction> AGENT_DOLL_MSG_SET_INTERACTION{102};
// In place of his guild's, and without a costume over it.
inline constexpr TFrameMsg<std::optional<GuildTabard>> AGENT_DOLL_MSG_SET_TABARD{103};
inline constexpr TFrameMsg<DollFraming> AGENT_DOLL_MSG_SET_FRAMING{104};

inline constexpr TFrameNotify<FrameMsgMouse> AGENT_DOLL_NOTIFY_MOUSE_DOWN{9};
inline constexpr TFrameNotify<bool> AGENT_DOLL_NOTIFY_MOUSE_FOCUS{10};

// His answers to what is dragged over him. Whoever holds the stored gold takes it out; the other he does
// himself.
constexpr int32_t AGENT_DOLL_DROP_GOLD = 5, AGENT_DOLL_DROP_WEAR = 6;
