// Any match can be watched. Whoever asks for the list also finds three that are always there: one of two
// guilds, a fair's bout, and a walk to the ruin.
#pragma once

#include "Sandbox/Server/Entry/Travel.h"
#include "Vq/Protocol/CharSceneMsg.h"
#include "Vq/Protocol/MissionBoardMsg.h"

// The match of the two guilds, to which their heads come. Null until somebody has asked for the list.
CGame* ObservingFindGuildMatch(const CWorld& world);

class CObserving final : public CWorldRules {
public:
    explicit CObserving(CGameServer& server);

    void OnPlayerEnter(CPlayer& player) override;
    void OnGameTick(CGame& game) override;

private:
    void OnRefresh(CGamePlayer& connection, const MissionMsgObserveRefresh&);
    void OnObserve(CGamePlayer& connection, const MissionMsgObserve& message);
    void OnChooseAgent(CGamePlayer& connection, const CharMsgObserveChooseAgent& message);
    void OnChoosePlayer(CGamePlayer& connection, const CharMsgObserveChoosePlayer& message);
    void OnAutomatic(CGamePlayer& connection, const CharMsgObserveAutomatic& message);
};
