// Blows, wounds, death and rising again.
#pragma once

#include <map>

#include "Sandbox/Server/Char/Build.h"

// Whether the two would fight, dead or alive.
bool HarmAreFoes(const CActor& a, const CActor& b);
// Finds the living characters within the distance: its foes, or its allies and itself.
TArray<CActor*> HarmFindAround(const CActor& actor, const AgentPoint& point, float distance, bool wantsFoes);

// Hurts the victim. The amount is that before armour, and the source is null when it has gone.
void HarmDamage(CActor& victim, CActor* source, float amount, uint32_t skill = 0, bool isCritical = false);
void HarmHeal(CActor& target, CActor& source, float amount, uint32_t skill);
void HarmKnockDown(CActor& victim, uint32_t ms);
bool HarmIsKnockedDown(CActor& actor);

void HarmKill(CActor& victim, CActor* killer);
void HarmRaise(CActor& actor, float healthFraction);

// The player has just come, and a loading screen may still hide what is about him.
void HarmNoteArrival(CPlayer& player);
// Whether he, or whoever leads him, has come so lately, and has neither moved nor acted since.
bool HarmIsArriving(const CActor& actor);

// From now on nobody hurts anybody there. Players and their company who had fallen get up.
void HarmEndFights(CGame& game);
bool HarmHaveFightsEnded(const CGame& game);

// What the teams of a game have dealt out, in points of health.
struct HarmDeeds {
    float damage = 0, healing = 0;
};
struct HarmTally {
    std::map<uint32_t, HarmDeeds> byTeam;
};

// Kept for a character: who hurt it last, for those who strike back.
struct HarmMemory {
    AgentId attacker = 0;
    uint32_t deathMs = 0;
};

// What a character's deaths have cost him. Another one of the same player's can take that over, in the same
// game.
struct HarmToll {
    uint32_t morale;
    bool isDead;
    uint32_t deathMs;
};
HarmToll HarmGetToll(CActor& actor);
void HarmTakeOver(CActor& actor, const HarmToll& toll);
