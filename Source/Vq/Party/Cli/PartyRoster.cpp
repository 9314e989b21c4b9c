#include "Vq/Party/Cli/PartyRoster.h"

#include "Base/Rtl/Find.h"

PartyPlayer* CPartyRoster::FindPlayer(uint32_t player) {
    return FindBy(m_lists.players, &PartyPlayer::id, player);
}

const PartyMember* CPartyRoster::GetMember(uint32_t position) {
    Refresh();
    return position < m_members.Count() ? &m_members[position] : nullptr;
}

static std::pair<bool, uint32_t> GetKey(const PartyMember& member) { return {member.isPlayer, member.id}; }

const PartyMember* CPartyRoster::FindMember(bool isPlayer, uint32_t id) {
    Refresh();
    const std::pair key(isPlayer, id);
    const auto found = std::ranges::lower_bound(
        m_positionsById, key, {}, [&](uint32_t position) { return GetKey(m_members[position]); });
    return found != m_positionsById.end() && GetKey(m_members[*found]) == key ? &m_members[*found] : nullptr;
}

void CPartyRoster::Refresh() {
    if (!std::exchange(m_isDirty, false)) return;
    m_members.Clear();
    const auto add = [&](bool isPlayer, uint32_t id) {
        m_members.Add({static_cast<uint32_t>(m_members.Count()), isPlayer, id});
    };
    for (const PartyPlayer& player : m_lists.players) {
        add(true, player.id);
        for (const PartyHero& hero : m_lists.heroes)
            if (hero.owner == player.id) add(false, hero.agent);
    }
    for (const PartyHenchman& henchman : m_lists.henchmen) add(false, henchman.agent);
    for (const AgentId minion : m_lists.minions) add(false, minion);

    m_positionsById.SetCount(m_members.Count());
    std::iota(m_positionsById.begin(), m_positionsById.end(), 0);
    std::ranges::stable_sort(m_positionsById, {},
                             [&](uint32_t position) { return GetKey(m_members[position]); });
}
