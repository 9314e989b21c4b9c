// Who goes with whom in one game. Every player who has a character there is in one party, if only of himself.
// Parties.h has the rules that change them.
//
//     for (CPlayer* mate : PartyOf(player).players) Reward(*mate);
#pragma once

#include <list>

#include "Sandbox/Server/Char/Folk.h"
#include "Vq/Protocol/MissionPlayMsg.h"
#include "Vq/Protocol/PartyMsg.h"

constexpr uint32_t TeamGetColor(uint32_t teamToken) {
    switch (teamToken) {
        case TEAM_PLAYERS: return TEAM_COLOR_BLUE;
        case TEAM_RIVALS: return TEAM_COLOR_RED;
        case TEAM_MONSTERS: return TEAM_COLOR_YELLOW;
        default: return TEAM_COLOR_NONE;
    }
}

struct PartyCompanionKind {
    EFolk folk;
    uint32_t hero = HERO_UNUSED;

    bool operator==(const PartyCompanionKind&) const = default;
};
// A hero or a henchman, who goes wherever the player goes who took him along.
struct PartyCompanion {
    PartyCompanionKind kind;
    AgentId agent;
    CPlayer* owner;
};

// A player whose line was cut in a game map. He stays on the list, as he may return.
struct PartyAbsentee {
    uint32_t player;
    NetGuid character;
    std::u16string name;
};

class CParty final : public IMsgConn, public CStates {
public:
    CParty(CGame& itsGame, uint32_t itsId) : game(itsGame), id(itsId) {}

    CGame& game;
    const uint32_t id;
    TArray<CPlayer*> players;  // the leader first
    TArray<PartyCompanion> companions;
    TArray<PartyAbsentee> absentees;
    TArray<CParty*> invited;
    // Whose name it has as a team. In a game map he may come after his followers, and clients keep the name
    // when he has left.
    Character namesake = {};
    bool isHardMode = false;
    bool isLocked = false;  // on its way to a mission

    // Sends to all its players.
    void Send(const MsgDef& def, std::span<const std::byte> bytes) override;
    CPlayer& GetLeader() const { return *players[0]; }
    size_t GetSize() const { return players.Count() + companions.Count(); }
    size_t CountHeroes() const;
    bool HasInvited(const CParty& other) const { return std::ranges::count(invited, &other); }
};

// The player must have a character in his game.
CParty& PartyOf(const CPlayer& player);
std::list<CParty>& PartyGetAll(CGame& game);
// Null for an id that isn't one.
CParty* PartyFind(CGame& game, uint32_t id);
// Whether the mission has room for the party, and for so many more.
bool PartyFits(const CParty& party, uint32_t mission, size_t players = 0, size_t companions = 0);
// Why its members can't change now, or why so many more can't join it; else PARTY_REASON_OK.
EPartyReason PartyCheckChange(const CParty& party);
EPartyReason PartyCheckRoom(const CParty& party, size_t players, size_t companions);

// Whatever becomes of an order, the window may change and put the button for an opposite one where he has
// pressed. That one then gets the second press of a double click. `about` tells orders apart that may follow
// each other so fast.
void PartyNoteOrder(CPlayer& player, uint32_t about = 0);
bool PartyIsSecondPress(const CPlayer& player, uint32_t about = 0);
