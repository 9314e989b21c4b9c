// Who and what stands in each of the sandbox's places, and what its maps mark there.
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/CharSceneMsg.h"

class CPopulation final : public CWorldRules {
public:
    explicit CPopulation(CGameServer& server);

    void OnListFiles(const GameDesc& desc, WorldManifest& manifest) override;
    void OnGameOpen(CGame& game) override;
    void OnGameClose(CGame& game) override;
    void OnPlayerLoad(CPlayer& player) override;
    void OnActorAdd(CActor& actor) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;
    void OnActorShow(CActor& actor, CPlayer& viewer) override;
    void OnGameTick(CGame& game) override;

private:
    void OnObserveMarker(CGamePlayer& connection, const CharMsgObserveChooseMarker& message);
};
