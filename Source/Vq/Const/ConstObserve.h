// The texts of the observer's lists and of tournaments.
#pragma once

#include "Engine/Text/CodedString.h"

constexpr uint32_t OBSERVE_CATEGORIES = 10, TOURNAMENT_TICKETS = 32;

TextId ConstObserveGetCategoryName(uint32_t category);
// TEXT_ID_NONE for a type without a name.
TextId ConstObserveGetMatchTypeName(uint32_t type);

enum ETournamentMatch : uint32_t {
    TOURNAMENT_MATCH_ROUND,
    TOURNAMENT_MATCH_FINAL,
    TOURNAMENT_MATCH_SEMIFINAL,
    TOURNAMENT_MATCH_QUARTERFINAL,
    TOURNAMENT_MATCH_KNOCKOUT,
};
struct TournamentMatch {
    uint32_t kind;
    uint32_t number, count;
};

TextId ConstTournamentGetTicketName(uint32_t ticketType);
CodedView ConstTournamentFormatMatch(const TournamentMatch& match);
