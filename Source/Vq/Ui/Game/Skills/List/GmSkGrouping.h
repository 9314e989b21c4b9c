// How lists of skills are divided into groups. `user` is the agent who has the skills, or 0.
//
//     const GmSkGroup group = GmSkGetGroup(SKILL_LIST_SORT_BY_COST, skill, user);
//     header.SetCoded(GmSkGetGroupTitle(SKILL_LIST_SORT_BY_COST, skill, user));
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Text/CodedString.h"

enum ESkillListSort : uint32_t {
    SKILL_LIST_SORT_BY_ATTRIBUTE,  // the code of a group is its attribute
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
    uint32_t code;      // the same for all skills of the group
    uint32_t sortCode;  // groups are sorted by this, then by their titles
};
GmSkGroup GmSkGetGroup(ESkillListSort method, uint32_t skill, AgentId user);
CodedView GmSkGetGroupTitle(ESkillListSort method, uint32_t skill, AgentId user);
