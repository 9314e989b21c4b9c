// Hands a player's steering to his character, which then drops what it was doing.
#pragma once

#include "Sandbox/Server/World/World.h"

// Kept for an actor. While somebody holds it, as a knock-down does, it can't be steered.
struct WalkingHolds {
    uint32_t count = 0;
};

class CWalking final : public CWorldRules {
public:
    explicit CWalking(CGameServer& server);

private:
    template <class Message>
    void Walk(CPlayer& player, const Message& message);
    template <class Message>
    void Steer(CPlayer& player, const Message& message);
    template <class Message>
    void Note(CPlayer& player, const Message& message);
};
