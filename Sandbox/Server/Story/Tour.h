// The cut-scene in which the elder shows the town to a player who asks him, or begins with his almanac. His
// character stands still meanwhile.
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/CinematicMsg.h"
#include "Vq/Protocol/ItemMsg.h"

constexpr uint32_t TOUR_MS = 24'000;

void TourBegin(CPlayer& player, const CActor& guide);

class CTours final : public CWorldRules {
public:
    explicit CTours(CGameServer& server);

    void OnGameTick(CGame& game) override;

private:
    void OnSkip(CPlayer& player, const CineMsgSkip&);
    void OnBookAction(CPlayer& player, const ItemMsgBookAction&);
};
