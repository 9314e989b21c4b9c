// A skill's tip: its name, costs and description, which follows the ranks while it is open.
//
//     FrameSetTip(m_frame, 0, GmTipSkillProc({.skill = skill, .agent = agent}));
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"

struct TipSkillMsgCreate {
    // Whether a hero uses it unasked, and how to change that; or why it is red.
    enum EHint : uint8_t { NO_HINT, HERO_USES, HERO_WAITS, NEEDS_WEAPON };

    uint32_t skill;
    // It is described at this agent's rank, or at this rank; with neither, over all ranks.
    AgentId agent = 0;
    std::optional<uint32_t> rank = {};
    EHint hint = NO_HINT;
};
extern const TFrameProc<TipSkillMsgCreate> GmTipSkillProc;
