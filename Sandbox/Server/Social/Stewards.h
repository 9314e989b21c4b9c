// What the town's officials do for guilds and accounts. The steward founds guilds, has their capes made and
// their halls furnished, and enters an account's name; a faction's envoy lets a guild take its side, and
// passes a member's points on to it.
//
//     talk.Offer(TALK_ICON_TRADE, Words(TEXT_STEWARD_OPEN), StewardOpen);
#pragma once

#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/Char/Talk.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Vq/Protocol/CharMerchantMsg.h"

// What a guild will cost him, as long as he has none.
CodedWords StewardGetFees(const CPlayer& player);
void StewardOpen(CTalk& talk);

void EnvoyOpen(CTalk& talk, EFaction faction);
// Whether the player leads a guild that could join the faction, and hasn't.
bool EnvoyMayBeJoined(CPlayer& player, EFaction faction);
bool EnvoyJoin(CTalk& talk, EFaction faction);

class CStewards final : public CWorldRules {
public:
    CStewards(CGameServer& server, CGuilds& guilds);

    static Result<void> CreateTables(CDatabase& database);

    void OnPlayerLoad(CPlayer& player) override;

private:
    void OnRegister(CPlayer& player, const CharMsgGuildRegister& message);
    void OnTabard(CPlayer& player, const CharMsgGuildTabard& message);
    void OnAddService(CPlayer& player, const CharMsgGuildAddService& message);
    void OnDonate(CPlayer& player, const CharMsgGuildDonate& message);
    void OnAccountName(CPlayer& player, const CharMsgAcctNameChoose& message);

    CGuilds& m_guilds;
};
