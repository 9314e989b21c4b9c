// Who plays whom in a tournament, and how each has done so far. All of it follows from the time, and from the
// players' parties that have entered: nothing is kept from one round to the next.
//
//     for (const MissionMsgTournParty& party : CupGetParties(cup, 1, seconds, entries)) Tell(party);
#pragma once

#include "Sandbox/Server/Match/Cups.h"

// A party of players that has entered a cup. All such parties play in the cup's first instance.
struct CupEntry {
    uint32_t cup;
    TArray<NetGuid> characters = {};  // the leader first
    std::u16string name = {}, tag = {};
    NetGuid readyBy = {};     // who has given the word for the next round
    uint32_t playsRound = 0;  // 0 for none
    // Bits by the round.
    uint32_t roundsPlayed = 0, roundsWon = 0;

    bool IsReady() const { return readyBy != NetGuid(); }
};

// Returns all parties that play in this instance of the cup. `entries` are those of players, which come last.
TArray<MissionMsgTournParty> CupGetParties(const Cup& cup, uint16_t instance, uint32_t seconds,
                                           std::span<const CupEntry* const> entries);
