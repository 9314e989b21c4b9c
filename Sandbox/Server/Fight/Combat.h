// Attacking and using skills, as an activity: the character runs into range, swings or warms up, and goes on
// attacking until its foe falls or it is told something else.
#pragma once

#include "Sandbox/Server/Char/Build.h"

void CombatAttack(CActor& attacker, CActor& foe);
// The use is pending on its owner's bar, and is answered there once, whatever becomes of it. It waits for a
// skill that is being used. One that can't be used is refused with a word to the player.
void CombatUseSkill(CActor& user, const SkillData& skill, AgentId target);

// Whom it attacks; 0 when it doesn't.
AgentId CombatGetFoe(const CActor& actor);
bool CombatIsUsingSkill(const CActor& actor);
