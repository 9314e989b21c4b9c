#include "Sandbox/Server/Social/Social.h"

#include "Sandbox/Server/Fight/Mercenaries.h"
#include "Sandbox/Server/Social/Chat.h"
#include "Sandbox/Server/Social/Departures.h"
#include "Sandbox/Server/Social/PartySearch.h"
#include "Sandbox/Server/Social/Reach.h"
#include "Sandbox/Server/Social/Stewards.h"
#include "Sandbox/Server/Social/Trades.h"
#include "Sandbox/Server/Social/Unlocks.h"
#include "Sandbox/Server/Social/Whispers.h"

Result<void> SocialAddRules(CAuthServer& auth) {
    CGameServer& game = auth.GetGame();
    CDatabase& database = game.GetAccounts().GetDatabase();
    game.AddRules<CReach>(auth);
    TRY(UnlocksCreateTable(database));
    game.AddRules<CUnlocks>();
    TRY(MercenariesCreateTable(database));
    game.AddRules<CMercenaries>();
    game.AddRules<CGuilds>(auth, TRY(CGuildBook::Open(database)));
    TRY(CStewards::CreateTables(database));
    game.AddRules<CStewards>(*game.FindRules<CGuilds>());
    game.AddRules<CParties>();
    game.AddRules<CPartySearch>();
    game.AddRules<CDepartures>();
    game.AddRules<CTrades>();
    game.AddRules<CChat>();
    return WhispersServe(auth);
}
