// Monsters: they roam near home, notice who comes close, chase and fight him, give up when he leads them too
// far, and some time after their death others take their place.
#pragma once

#include "Sandbox/Server/Char/Folk.h"

constexpr uint32_t FOE_CORPSE_MS = 25'000, FOE_RETURN_MS = 75'000;

CActor& FoeAdd(CGame& game, EFolk folk, const AgentPoint& home, uint32_t teamToken = TEAM_MONSTERS);

class CFoes final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnGameTick(CGame& game) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;
};
