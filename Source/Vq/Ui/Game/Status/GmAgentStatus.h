// An agent's health and energy as bars, with name and status on them: for the player himself, his target and
// the party. A click selects the agent. On the interactive thread.
//
//     Create(BARS, GmAgentStatusProc(hero), AGENT_STATUS_STYLE_SHOW_HEALTH | AGENT_STATUS_STYLE_HIGHLIGHT);
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Vq/Ui/Game/Panels/GmRow.h"
#include "Vq/Ui/Game/Status/GmAgentLabel.h"

extern const TFrameProc<AgentId> GmAgentStatusProc;

constexpr uint32_t AGENT_STATUS_STYLE_NO_DOT = 0x1000;  // without status dot and level
constexpr uint32_t AGENT_STATUS_STYLE_THIN = 0x2000;
constexpr uint32_t AGENT_STATUS_STYLE_SHOW_ACTION = 0x4000;  // what interacting would do
constexpr uint32_t AGENT_STATUS_STYLE_HIGHLIGHT = 0x8000;    // under the pointer, and as the target
constexpr uint32_t AGENT_STATUS_STYLE_SHOW_ENERGY = 0x1'0000;
constexpr uint32_t AGENT_STATUS_STYLE_SHOW_HEALTH = 0x2'0000;
constexpr uint32_t AGENT_STATUS_STYLE_TRACK_VIEW = 0x4'0000;  // grey while the agent is out of sight
constexpr uint32_t AGENT_STATUS_STYLE_STAT = 0x8'0000;        // numbers and arrows in place of the name
constexpr uint32_t AGENT_STATUS_STYLE_TEAM_COLOR = 0x10'0000;
constexpr uint32_t AGENT_STATUS_STYLE_FAINT = 0x20'0000;
constexpr uint32_t AGENT_STATUS_STYLE_CHARACTER = 0x40'0000;  // shows full health while the agent isn't known
// Leaves out the border on a side where another bar joins.
constexpr uint32_t AGENT_STATUS_STYLE_OPEN_RIGHT = 0x80'0000, AGENT_STATUS_STYLE_OPEN_LEFT = 0x100'0000;

// The bars also take GM_MSG_SET_AGENT.
inline constexpr TFrameMsg<bool> AGENT_STATUS_MSG_ENABLE;
inline constexpr TFrameMsg<uint32_t> AGENT_STATUS_MSG_SET_PLAYER;
inline constexpr TFrameMsg<bool> AGENT_STATUS_MSG_SET_TARGETED;
inline constexpr TFrameMsg<CodedView> AGENT_STATUS_MSG_SET_NAME;
inline constexpr TFrameMsg<GmProfessions> AGENT_STATUS_MSG_SET_SUBTEXT;
// In an outpost: the agent has been clicked, or has become the target.
inline constexpr TFrameNotify<> AGENT_STATUS_NOTIFY_SELECTED;

// The bars of the player's own character, for the HUD.
GmChild GmAgentStatusGetHealthBar();
GmChild GmAgentStatusGetEnergyBar();
