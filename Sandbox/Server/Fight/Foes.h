// Monsters: they roam near home, notice who comes close, chase and fight him, give up when he leads them too
// far, and some time after their death others take their place.
#pragma once

#include "Sandbox/Server/Char/Folk.h"

constexpr uint32_t FOE_CORPSE_MS = 25'000, FOE_RETURN_MS = 75'000;

struct FoePlan {
    EFolk folk;
    AgentPoint home;
    // Counts for folk who are a match for the players: see FolkData.
    uint32_t level = 0;
    // A keeper doesn't go far from his place, and no other comes after him.
    bool isKeeper = false;
    std::optional<AgentPoint> from = {};  // where he arrives, if not at home
    // What he has on top of his folk's.
    int32_t health = 0;
    uint32_t damage = 0;
    uint32_t strengthPercent = 100;
    uint32_t teamToken = TEAM_MONSTERS;
    uint32_t returnMs = FOE_RETURN_MS;
};
CActor& FoeAdd(CGame& game, const FoePlan& plan);
// Sets his strength, in per cent of his plan's health and damage.
void FoeSetStrength(CActor& foe, uint32_t percent);

class CFoes final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnGameTick(CGame& game) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;
};
