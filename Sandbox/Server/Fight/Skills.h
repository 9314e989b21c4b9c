// What skills cost and what they do, as their descriptions say.
#pragma once

#include "Sandbox/Server/Char/Build.h"

constexpr float SKILL_RANGE = 1100, SKILL_CLOSE_BY = 260, SKILL_EARSHOT = 1100;

// Why the character can't use it now on that target, which may be null; or TEXT_ID_NONE.
TextId SkillCheck(CActor& user, const SkillData& skill, CActor* target);
// What the use costs, as it begins.
void SkillPay(CActor& user, const SkillData& skill);
void SkillStartRecharge(CActor& user, const SkillData& skill);
// Carries out any skill but an attack. The target is the user himself for a skill that takes none.
void SkillTakeEffect(CActor& user, const SkillData& skill, CActor& target);

// A blow of the character's weapon arrives, with an attack skill or without.
void SkillLandBlow(CActor& attacker, CActor& victim, const SkillData* skill);
// Calls the function when the missile arrives, unless one of the two has gone by then.
void SkillShoot(CActor& shooter, CActor& target, uint32_t effect, uint32_t damageType,
                std::function<void(CActor& shooter, CActor& target)> onArrival);

void SkillClearAdrenaline(CActor& actor);

inline CharMsgSlot SkillGetSlot(const CActor& user, const SkillData& skill) {
    return {user.agent, skill.id, 0};
}
