// A skill's tip: its name, costs and description. The description follows the ranks while the tip is open.
//
//     FrameSetTip(m_frame, 0, GmTipSkillProc({.skill = skill, .agent = agent}));
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"

struct TipSkillMsgCreate {
    // A last line: whether a hero uses the skill unasked, and how to change that.
    enum EHint : uint8_t { NO_HINT, HERO_USES, HERO_WAITS };

    uint32_t skill;
    // The description is for this agent's rank, or for this rank; with neither, for all ranks.
    AgentId agent = 0;
    std::optional<uint32_t> rank = {};
    EHint hint = NO_HINT;
};
extern const TFrameProc<TipSkillMsgCreate> GmTipSkillProc;
