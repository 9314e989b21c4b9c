// How lists of skills are divided into groups. A user is the agent whose skills they are, or 0.
//
//     const GmSkGroup group = GmSkGetGroup(SKILL_LIST_SORT_BY_COST, skill, user);
//     header.SetCoded(GmSkGetGroupTitle(SKILL_LIST_SORT_BY_COST, skill, user));
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Text/CodedString.h"

enum ESkillListSort : uint32_t {
    SKILL_LIST_SORT_BY_ATTRIBUTE,  // an attribute is the code of its group
    SKILL_LIST_SORT_BY_CHAPTER,
    SKILL_LIST_SORT_BY_COST,
    SKILL_LIST_SORT_BY_ELITE,
    SKILL_LIST_SORT_BY_PROFESSION,
    SKILL_LIST_SORT_BY_RECHARGE,
    SKILL_LIST_SORT_BY_TYPE,
    SKILL_LIST_SORT_BY_ACTIVATION,
    SKILL_LIST_SORT_METHODS,
};

struct GmSkGroup {
    uint32_t code;      // the same for all its skills
    uint32_t sortCode;  // groups stand in this order, and then in that of their titles
};
GmSkGroup GmSkGetGroup(ESkillListSort method, uint32_t skill, AgentId user);
CodedView GmSkGetGroupTitle(ESkillListSort method, uint32_t skill, AgentId user);
