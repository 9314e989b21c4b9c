// Monsters: they roam near home, notice who comes close, chase and fight him, give up when he leads them too
// far, and some time after their death others take their place.
#pragma once

#include "Sandbox/Server/Char/Folk.h"

constexpr uint32_t FOE_CORPSE_MS = 25'000, FOE_RETURN_MS = 75'000;

struct FoePlan {
    EFolk folk;
    AgentPoint home;
    // Of those who are a match for the players: their level, and from where they come back, which is soon.
    uint32_t level = 0;
    std::optional<AgentPoint> court = {};
    // On top of their own.
    int32_t health = 0;
    uint32_t damage = 0;
    uint32_t teamToken = TEAM_MONSTERS;
};
CActor& FoeAdd(CGame& game, const FoePlan& plan);

class CFoes final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnGameTick(CGame& game) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;
};
