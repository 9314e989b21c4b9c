// Any match can be watched. When nobody plays one, the arena puts on a show.
#pragma once

#include "Sandbox/Server/Entry/Travel.h"
#include "Vq/Protocol/CharSceneMsg.h"
#include "Vq/Protocol/MissionBoardMsg.h"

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
