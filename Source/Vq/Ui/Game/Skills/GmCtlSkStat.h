// One of a skill's costs or times: a number with its sign, and a tip that says it in words.
//
//     if (GmSkHasStat(skill, GM_SKILL_STAT_ENERGY)) Create(COST, GmCtlSkStatProc({skill, GM_SKILL_STAT_ENERGY}));
#pragma once

#include "Engine/Frame/FrameClass.h"

enum EGmSkillStat : uint32_t {
    GM_SKILL_STAT_ADRENALINE = 1,
    GM_SKILL_STAT_ENERGY = 3,
    GM_SKILL_STAT_SACRIFICE,
    GM_SKILL_STAT_ACTIVATION,
    GM_SKILL_STAT_RECHARGE,
    GM_SKILL_STAT_UPKEEP,
    GM_SKILL_STAT_EXTRA_COST = 9,
    GM_CTL_SKILL_STAT_TYPES,
};
bool GmSkHasStat(uint32_t skill, EGmSkillStat stat);

// Up to four costs in columns, from the left: the rarer ones, energy or adrenaline, activation and recharge.
using GmSkStatColumns = std::array<std::optional<EGmSkillStat>, 4>;
GmSkStatColumns GmSkGetStatColumns(uint32_t skill);

struct GmSkillStat {
    uint32_t skill;
    EGmSkillStat stat;
};
extern const TFrameProc<GmSkillStat> GmCtlSkStatProc;
