// Hard mode. In a land that can be cleared, a party that plays in it is told how many foes are left, and is
// rewarded for the last one. What a player has cleared stays marked on his map.
#pragma once

#include "Sandbox/Server/World/World.h"

class CHunts final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnPlayerLoad(CPlayer& player) override;
    void OnPlayerEnter(CPlayer& player) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;
};
