// A cup is one of the tournaments. Every hour there is a quarter to enter it, and then a round in each
// further one. CupField.h tells who plays whom.
//
//     for (const Cup& cup : CupGetAll()) MsgConnSend(player, MissionMsgTournAdd{CupDescribe(cup, seconds, 0)});
#pragma once

#include "Base/Rtl/Array.h"
#include "Net/Auth/NetTypes.h"
#include "Vq/Protocol/MissionBoardMsg.h"

constexpr uint32_t CUP_STEP_SECONDS = 5 * 60;  // For so long everything stays as it is.
constexpr uint32_t CUP_STEPS_PER_QUARTER = 3;
constexpr uint8_t CUP_ROUNDS = 3;

struct Cup {
    uint32_t id;
    ETournamentType type;
    TextId name, description;
    // A cup is held every hour, and begins so many quarters after the full one; or, with
    // `alwaysIn`, always looks as in that period.
    uint32_t quarter = 0;
    std::optional<ETournamentPeriod> alwaysIn = {};
    std::array<uint8_t, 3> partiesByInstance = {};  // that enter by themselves
};

struct CupMoment {
    uint32_t cycle, quarter, step;  // In the first quarter parties enter.

    bool IsPause() const { return step == CUP_STEPS_PER_QUARTER - 1; }
    // The last round whose opponents are known; 0 for none.
    uint32_t GetDrawnRound() const {
        return std::min<uint32_t>(IsPause() ? quarter + 1 : quarter, CUP_ROUNDS);
    }
};

std::span<const Cup> CupGetAll();
CupMoment CupGetMoment(const Cup& cup, uint32_t seconds);
MissionMsgTournament CupDescribe(const Cup& cup, uint32_t seconds, size_t entryCount);
// Whether players can put their names down.
bool CupIsOpen(const Cup& cup, uint32_t seconds);
// The round that begins in this step, or 0 when the cup begins anew.
std::optional<uint32_t> CupGetNewRound(const Cup& cup, uint32_t seconds);
