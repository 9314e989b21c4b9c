// The lasting effects of skills, and all that follows from them and from rest: how fast health and energy
// change, how fast a character runs, and its auras.
#pragma once

#include "Sandbox/Server/Char/Build.h"

// Takes the place of a buff of the same skill. A skill that is kept up lasts until it is dropped, or its
// user's energy runs out.
void BuffAdd(CActor& target, CActor& source, const SkillData& skill, uint32_t amount, uint32_t seconds);
// The amounts of all buffs on the character with that deed, added up.
uint32_t BuffGetTotal(CActor& actor, ESkillDeed deed);
bool BuffHas(CActor& actor, uint32_t skill);
void BuffDropUpkeep(CActor& source, uint32_t buffId);
// Ends the buffs that lie on the character, and those that it keeps up.
void BuffClear(CActor& actor);

// The character has struck or been struck, so it doesn't rest for a while.
void BuffNoteFighting(CActor& actor);
bool BuffIsResting(CActor& actor);
// Ends the buffs whose time is up.
void BuffUpdate(CActor& actor);
