// One party's members, and the order in which rosters show them.
#pragma once

#include "Vq/Party/Cli/PartyCli.h"

struct PartyLists {
    TArray<PartyPlayer> players;
    TArray<PartyHero> heroes;
    TArray<PartyHenchman> henchmen;
    TArray<AgentId> minions;

    size_t Count() const { return players.Count() + heroes.Count() + henchmen.Count() + minions.Count(); }
};

class CPartyRoster {
public:
    const PartyLists& Get() const { return m_lists; }
    // For changing the members.
    PartyLists& Edit() {
        m_isDirty = true;
        return m_lists;
    }
    // The caller must not change the player's id.
    PartyPlayer* FindPlayer(uint32_t player);

    const PartyMember* GetMember(uint32_t position);
    const PartyMember* FindMember(bool isPlayer, uint32_t id);

private:
    void Refresh();

    PartyLists m_lists;
    TArray<PartyMember> m_members;
    TArray<uint32_t> m_positionsById;  // sorted by id: agents first, then players
    bool m_isDirty = false;
};
