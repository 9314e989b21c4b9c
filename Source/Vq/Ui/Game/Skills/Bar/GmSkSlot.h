// One slot of an agent's skill bar. It shows the skill that the character client has there, and changes it
// only through the client. On the interactive thread.
//
//     FrameSendMsg(Create(SLOT, GmSkSlotProc(hotKey), SKILL_SLOT_STYLE_PLAYED), GM_MSG_SET_AGENT, agent);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"

// The parameter is the slot's hot key.
extern const TFrameProc<uint32_t> GmSkSlotProc;
constexpr uint32_t SKILL_SLOT_STYLE_ALWAYS_TIP = 0x1000;           // even if the player has turned tips off
constexpr uint32_t SKILL_SLOT_STYLE_DECK_BUILDER_BUTTON = 0x2000;  // dark while that is open
constexpr uint32_t SKILL_SLOT_STYLE_PLAYED = 0x4000;               // in a game map, a click uses the skill
constexpr uint32_t SKILL_SLOT_STYLE_NO_KEY = 0x8000;

// Puts a skill on the bar, if the agent has it, and removes those that can't stay beside it.
void GmSkSlotPlaceSkill(AgentId agent, uint32_t hotKey, uint32_t skill);
