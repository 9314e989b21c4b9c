// Monsters: they roam near home, notice who comes close, chase and fight him, give up when he leads them too
// far, and some time after their death others take their place.
#pragma once

#include "Sandbox/Server/Char/Folk.h"

constexpr uint32_t FOE_CORPSE_MS = 25'000, FOE_RETURN_MS = 75'000;

struct FoePlan {
    EFolk folk;
    AgentPoint home;
    // Of those who are a match for the players.
    uint32_t level = 0;
    // One who keeps a place doesn't go far from it, and no other comes after him.
    bool isKeeper = false;
    std::optional<AgentPoint> from = {};  // where he arrives, if not at home
    // On top of their own.
    int32_t health = 0;
    uint32_t damage = 0;
    uint32_t strengthPercent = 100;
    uint32_t teamToken = TEAM_MONSTERS;
    uint32_t returnMs = FOE_RETURN_MS;
};
CActor& FoeAdd(CGame& game, const FoePlan& plan);
// Of his plan's health and damage.
void FoeSetStrength(CActor& foe, uint32_t percent);

class CFoes final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnGameTick(CGame& game) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;
};
