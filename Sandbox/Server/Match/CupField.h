// Who plays whom in a tournament, and how each has done so far. All of it follows from the time, and from the
// players' parties that have entered: nothing is kept from one round to the next.
//
//     for (const MissionMsgTournParty& party : CupGetParties(cup, 1, seconds, entries)) Tell(party);
#pragma once

#include "Sandbox/Server/Match/Cups.h"

// A party of players. All of these are in the first instance.
struct CupEntry {
    uint32_t cup;
    TArray<NetGuid> characters = {};  // the leader first
    std::u16string name = {}, tag = {};
    bool isReady = false;     // for the next round
    uint32_t playsRound = 0;  // 0 for none
    // Bits by the round.
    uint32_t roundsPlayed = 0, roundsWon = 0;
};

// `entries` are the players' parties in this cup and instance, which come last.
TArray<MissionMsgTournParty> CupGetParties(const Cup& cup, uint16_t instance, uint32_t seconds,
                                           std::span<const CupEntry* const> entries);
