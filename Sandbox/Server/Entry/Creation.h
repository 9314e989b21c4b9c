// The game in which characters are made. It has no map and no agents: the player's client shows the character
// by itself, and gets only its profession and its first gear from here.
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/ItemMsg.h"
#include "Vq/Protocol/MissionEntryMsg.h"

// Makes the character, with its profile and a summary. A failure's code is an ENetError.
Result<Character> CreationMakeCharacter(CAccounts& accounts, const NetGuid& account, std::u16string_view name,
                                        const PlayerProfile& profile);

// Draws somebody whom no player has made. The same number gives the same one, the next another profession.
PlayerProfile CreationDrawProfile(uint32_t index);

class CCreation final : public IGameRules {
public:
    explicit CCreation(CGameServer& server);

    void OnEnter(CGamePlayer& connection) override;

private:
    void OnJoin(CGamePlayer& connection, const MissionMsgCreationJoin&);
    void OnProfession(CGamePlayer& connection, const CharMsgCreationProfession& message);
    void OnColor(CGamePlayer& connection, const ItemMsgEquipColor& message);
    void OnCreate(CGamePlayer& connection, const MissionMsgCreate& message);

    CAccounts& m_accounts;
};
