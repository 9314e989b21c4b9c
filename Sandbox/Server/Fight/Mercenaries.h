// Mercenaries are heroes who look like characters of the player's account. It has eight places for them,
// which its characters fill; one of them never meets himself.
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharHeroMsg.h"

// Kept for a hero who looks like a player.
struct Guise {
    CharHeroLook look = {};
    std::u16string name;

    ECharProfession GetProfession() const;
};

Result<void> MercenariesCreateTable(CDatabase& database);
// None unless he can come along.
std::optional<Guise> MercenaryFind(const CPlayer& player, uint32_t hero);

class CMercenaries final : public CWorldRules {
public:
    explicit CMercenaries(CGameServer& server);

    void OnPlayerLoad(CPlayer& player) override;

private:
    void OnChoose(CPlayer& player, const CharMsgMercenaryChoose& choice);
};
