// Tells those who are new, in the corner of their screens, how to walk, whom to talk to and how to fight.
#pragma once

#include "Sandbox/Server/World/World.h"

class CHints final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnPlayerEnter(CPlayer& player) override;
};
