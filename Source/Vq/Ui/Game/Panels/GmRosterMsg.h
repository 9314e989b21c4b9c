// Whose build and equipment the windows show: the player's character, or a hero who is with the party. The
// roster (Doll/GmPosseRoster.h) lets the player choose, and its owner follows.
//
//     notify.On(ROSTER, HERO_ROSTER_NOTIFY_SELECTED, [&](AgentId agent) { SetAgent(agent); });
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameNotify.h"

constexpr uint32_t HERO_ROSTER_STYLE_COLUMN = 0x2'0000;  // a column as high as its frame; otherwise a row

inline constexpr TFrameMsg<FrameNothing, AgentId> HERO_ROSTER_MSG_GET_AGENT;
inline constexpr TFrameMsg<AgentId> HERO_ROSTER_MSG_SET_AGENT;
inline constexpr TFrameNotify<AgentId> HERO_ROSTER_NOTIFY_SELECTED;

// The agent whose build the deck builder edits, or 0. The deck builder broadcasts changes and answers the
// query. Other windows broadcast the player's choice to it.
inline constexpr TFrameMsg<AgentId> UI_MSG_DECK_BUILDER_AGENT;
inline constexpr TFrameMsg<FrameNothing, AgentId> UI_MSG_DECK_BUILDER_GET_AGENT;
