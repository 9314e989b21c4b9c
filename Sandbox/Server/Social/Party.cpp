#include "Sandbox/Server/Social/Party.h"

#include "Base/Rtl/Find.h"

namespace {

struct LastOrder {
    uint32_t about = 0;
    uint64_t ms = 0;
};

uint64_t GetNowMs(const CPlayer& player) { return player.game.world.server.GetLoop().GetMs(); }

}  // namespace

void CParty::Send(const MsgDef& def, std::span<const std::byte> bytes) {
    for (CPlayer* player : players) player->Send(def, bytes);
}

size_t CParty::CountHeroes() const {
    return std::ranges::count_if(companions,
                                 [](const PartyCompanion& each) { return each.kind.hero != HERO_UNUSED; });
}

std::list<CParty>& PartyGetAll(CGame& game) { return game.GetState<std::list<CParty>>(); }
CParty* PartyFind(CGame& game, uint32_t id) { return FindBy(PartyGetAll(game), &CParty::id, id); }

CParty& PartyOf(const CPlayer& player) {
    std::list<CParty>& all = PartyGetAll(player.game);
    const auto found = std::ranges::find_if(
        all, [&](const CParty& party) { return std::ranges::count(party.players, &player); });
    ASSERT(found != all.end());
    return *found;
}

EPartyReason PartyCheckChange(const CParty& party) {
    if (!party.game.desc.isOutpost) return PARTY_REASON_NOT_HERE;
    return party.isLocked ? PARTY_REASON_LOCKED : PARTY_REASON_OK;
}

bool PartyFits(const CParty& party, uint32_t mission, size_t players, size_t companions) {
    const MissionClientData& row = ConstMissionGetClientData(mission);
    return party.GetSize() + players + companions <= row.partySizeMax &&
           party.players.Count() + players <= row.playersMax;
}

EPartyReason PartyCheckRoom(const CParty& party, size_t players, size_t companions) {
    const bool fits = PartyFits(party, party.game.desc.mission, players, companions);
    return fits ? PartyCheckChange(party) : PARTY_REASON_FULL;
}

void PartyNoteOrder(CPlayer& player, uint32_t about) {
    player.GetState<LastOrder>() = {about, GetNowMs(player)};
}

bool PartyIsSecondPress(const CPlayer& player, uint32_t about) {
    constexpr uint64_t DOUBLE_CLICK_MS = 500;
    const LastOrder* last = player.FindState<LastOrder>();
    return last && last->about == about && GetNowMs(player) - last->ms < DOUBLE_CLICK_MS;
}
