// What clients are told of the parties in their game. Parties.h decides when.
//
//     PartyToAllWhoSee(party, [&](CParty& to) { PartyTellCompanion(to, party, companion); });
#pragma once

#include "Sandbox/Server/Social/Party.h"

// Kept for a player.
struct PartyReadiness {
    bool isReady = false;
};

// Tells of the whole party as it is now.
void PartyDescribe(IMsgConn& to, const CParty& party);
void PartyTellPlayer(IMsgConn& to, const CParty& party, CPlayer& player);
void PartyTellCompanion(IMsgConn& to, const CParty& party, const PartyCompanion& companion);
void PartyTellCompanionGone(IMsgConn& to, const CParty& party, const PartyCompanion& companion);
// Tells who is in the party, for the labels over heads in an outpost.
void PartyTellWhoGoesWithWhom(IMsgConn& to, const CParty& party);

// The invitations that the party has sent and received.
void PartyShowInvites(CPlayer& player, CParty& party);
void PartyHideInvites(CPlayer& player, CParty& party);

// In a game map each party is a team, which a player hears of before he is in it. Its allies follow.
void PartyTellTeams(CPlayer& player);
// Tells the teams to the newcomer, and anew to those who know of the others.
void PartyTellNewTeam(CPlayer& newcomer);
// Whoever doesn't know the teams yet hears of an ally with them.
void PartyTellAlly(CPlayer& player, const CActor& actor);

// Calls the function for each player who watches: he sees all parties.
void PartyToObservers(const CGame& game, auto&& tell) {
    for (CPlayer* player : game.GetPlayers())
        if (player->HasEntered() && !player->GetActor()) tell(*player);
}
// Calls the function for the party itself, and for those that see it in an invitation.
void PartyToAllWhoSee(CParty& party, auto&& tell) {
    tell(party);
    for (CParty& other : PartyGetAll(party.game))
        if (party.HasInvited(other) || other.HasInvited(party)) tell(other);
}
