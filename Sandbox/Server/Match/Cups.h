// The tournaments. All of one follows from the time, and from the players' parties that have entered it:
// every hour there is a quarter to enter, and then a round in each further one.
//
//     for (const Cup& cup : CupGetAll()) MsgConnSend(player, MissionMsgTournAdd{CupDescribe(cup, seconds, 0)});
#pragma once

#include "Base/Rtl/Array.h"
#include "Net/Auth/NetTypes.h"
#include "Vq/Protocol/MissionBoardMsg.h"

// For so long everything stays as it is.
constexpr uint32_t CUP_STEP_SECONDS = 5 * 60;

struct Cup {
    uint32_t id;
    ETournamentType type;
    TextId name, description;
    // It is held by the hour, and begins so many quarters after the full one; or else always looks like this.
    uint32_t quarter = 0;
    std::optional<ETournamentPeriod> alwaysIn = {};
    std::array<uint8_t, 3> partiesByInstance = {};  // that enter by themselves
};

// A party of players. It is in the first instance.
struct CupEntry {
    uint32_t cup;
    TArray<NetGuid> characters = {};  // the leader first
    std::u16string name = {}, tag = {};
    bool isReady = false;     // for the next round
    uint32_t playsRound = 0;  // 0 for none
    // Bits by the round.
    uint32_t roundsPlayed = 0, roundsWon = 0;
};

std::span<const Cup> CupGetAll();
MissionMsgTournament CupDescribe(const Cup& cup, uint32_t seconds, size_t entryCount);
// Whether players can put their names down.
bool CupIsOpen(const Cup& cup, uint32_t seconds);
// The round that begins in this step, or 0 when the cup begins anew.
std::optional<uint32_t> CupGetNewRound(const Cup& cup, uint32_t seconds);
// The entries are its own, and come last.
TArray<MissionMsgTournParty> CupGetParties(const Cup& cup, uint16_t instance, uint32_t seconds,
                                           std::span<const CupEntry* const> entries);
