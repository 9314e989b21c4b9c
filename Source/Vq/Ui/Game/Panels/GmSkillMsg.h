// Messages to skill bars, pictures of skills and the deck builder.
//
//     GmSend(m_image, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"

constexpr uint32_t DECK_BUILDER_PART_ROSTER = 0x1;
constexpr uint32_t DECK_BUILDER_PART_SKILLS = 0x2;
constexpr uint32_t DECK_BUILDER_PART_ATTRIBUTES = 0x8;
constexpr uint32_t DECK_BUILDER_PART_PROFESSIONS = 0x10;  // with the menu of templates

struct GmDeckBuilderParams {
    AgentId agent = 0;
    uint32_t parts = 0;  // the flags above; 0 for all parts
};
inline constexpr TFrameMsg<AgentId> GM_SKILL_BAR_MSG_SET_AGENT{85};
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SHOW_HOVER{95};
inline constexpr TFrameMsg<uint32_t> GM_CTL_SKILL_IMAGE_MSG_SET_SKILL{101};
