// One slot of an agent's skill bar. It shows what the character client has there, and changes nothing but
// through that. On the interactive thread.
//
//     FrameSendMsg(Create(SLOT, GmSkSlotProc(hotKey), SKILL_SLOT_STYLE_PLAYED), GM_MSG_SET_AGENT, agent);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"

// By its hot key.
extern const TFrameProc<uint32_t> GmSkSlotProc;
constexpr uint32_t SKILL_SLOT_STYLE_ALWAYS_TIP = 0x1000;           // even when the player wants none
constexpr uint32_t SKILL_SLOT_STYLE_DECK_BUILDER_BUTTON = 0x2000;  // it is dark while that is open
constexpr uint32_t SKILL_SLOT_STYLE_PLAYED = 0x4000;               // in a fight, a click uses the skill
constexpr uint32_t SKILL_SLOT_STYLE_NO_KEY = 0x8000;

// Puts a skill on the bar, if the agent has it, and takes off those that can't stay beside it.
void GmSkSlotPlaceSkill(AgentId agent, uint32_t hotKey, uint32_t skill);
