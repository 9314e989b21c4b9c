// The heroes who look like characters of the account's, in the places that every account has for them.
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/CharCommandMsg.h"

Result<void> MercenariesCreateTable(CDatabase& database);

class CMercenaries final : public CWorldRules {
public:
    explicit CMercenaries(CGameServer& server);

    void OnPlayerLoad(CPlayer& player) override;

private:
    void OnChoose(CPlayer& player, const CharMsgMercenaryChoose& choice);
};
