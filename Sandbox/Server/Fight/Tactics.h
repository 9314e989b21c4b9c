// What a character that nobody steers does in a fight.
#pragma once

#include "Sandbox/Server/Char/Build.h"

// Null when no living foe is within the distance of the point.
CActor* TacticsFindNearestFoe(const CActor& actor, const AgentPoint& point, float distance);
// Begins a skill that is of use now, against the foe if there is one; returns whether it did. `disabledSlots`
// has a bit for each that it must leave alone.
bool TacticsUseSkill(CActor& actor, CActor* foe, uint32_t disabledSlots = 0);
