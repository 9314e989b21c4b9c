// A tournament of the town's four guilds, which players read about in any outpost. It is held every hour, and
// all of it follows from the time: a quarter of registration, and then a round in each further one.
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/MissionBoardMsg.h"

constexpr uint32_t TOURNEY_ID = 1;

class CTourney final : public CWorldRules {
public:
    explicit CTourney(CGameServer& server);

    void OnPlayerEnter(CPlayer& player) override;

private:
    void OnRequestParties(CPlayer& player, const MissionMsgTournRequestParties& request);
    void AwaitNextRound();
    uint32_t GetSeconds() const;

    const uint32_t m_secondsAtLoopStart;
    CNetTimer m_timer;
};
