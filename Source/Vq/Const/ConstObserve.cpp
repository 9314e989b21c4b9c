#include "Vq/Const/ConstObserve.h"

#include "Engine/Text/Text.h"
#include "Vq/Const/Assets.h"
#include "Vq/Const/ConstTextIds.h"

TextId ConstObserveGetCategoryName(uint32_t category) { return CONST_TEXTS_OBSERVE_CATEGORY[category]; }

TextId ConstObserveGetMatchTypeName(uint32_t type) {
    constexpr uint32_t FIRST_EVENT = 1, FIRST_SPECIAL = 100;
    if (type - FIRST_EVENT < CONST_TEXTS_MATCH_EVENT.count)
        return CONST_TEXTS_MATCH_EVENT[type - FIRST_EVENT];
    if (type - FIRST_SPECIAL < CONST_TEXTS_MATCH_SPECIAL.count)
        return CONST_TEXTS_MATCH_SPECIAL[type - FIRST_SPECIAL];
    return TEXT_ID_NONE;
}

TextId ConstTournamentGetTicketName(uint32_t ticketType) { return CONST_TEXTS_TICKET[ticketType]; }

CodedView ConstTournamentFormatMatch(const TournamentMatch& match) {
    constexpr TextId TEXTS[] = {TEXT_MATCH_ROUND.id, TEXT_MATCH_FINAL.id, TEXT_MATCH_SEMIFINAL.id,
                                TEXT_MATCH_QUARTERFINAL.id, TEXT_MATCH_KNOCKOUT.id};
    return TextEncodeId(match.kind < std::size(TEXTS) ? TEXTS[match.kind] : TEXT_MATCH_OTHER.id, match.number,
                        match.count);
}
