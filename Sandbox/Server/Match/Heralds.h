// In each outpost a herald leads players to the matches, and shows them the feats and the tournament.
#pragma once

#include "Sandbox/Server/World/World.h"

class CHeralds final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnGameOpen(CGame& game) override;
};
