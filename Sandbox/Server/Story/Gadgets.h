// Things that a player can work: the lever of the town's gate, a chest, and a catapult.
#pragma once

#include "Sandbox/Rules/Creatures.h"
#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/GadgetMsg.h"

// The gate opens again by itself, so that nobody can lock the others in.
constexpr uint32_t GADGET_GATE_SHUT_MS = 15'000;

CActor& GadgetAdd(CGame& game, EGadget kind, const PlaceSpot& spot);

class CGadgets final : public CWorldRules {
public:
    explicit CGadgets(CGameServer& server);

    void OnListFiles(const GameDesc& desc, WorldManifest& manifest) override;
    void OnPlayerLoad(CPlayer& player) override;
    void OnActorShow(CActor& actor, CPlayer& viewer) override;
    void OnGameTick(CGame& game) override;

private:
    void OnUse(CPlayer& player, const CharMsgUseGadget& msg);
    void OnReply(CPlayer& player, const GadgetMsgDialogReply& msg);
};
