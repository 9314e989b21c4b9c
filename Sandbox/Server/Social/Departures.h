// The rules of setting out together: the leader chooses a mission, or a battle from the list, and the party
// is locked while a countdown runs that he may cancel. Whom he challenges is asked, and chooses that battle
// from his own list: then both set out for the same ring. A challenge that nobody takes up ends by itself.
#pragma once

#include "Sandbox/Server/Social/Parties.h"
#include "Sandbox/Server/World/Words.h"

constexpr uint32_t DEPARTURE_SECONDS = 5;
constexpr uint32_t CHALLENGE_SECONDS = 20;

// The module that offers battles of its own in the halls.
class IBattleHost {
public:
    virtual ~IBattleHost() = default;

    // Each battle has an id of its own, from BATTLE_FIRST_HOSTED up.
    virtual void OnListBattles(const CParty& party, TArray<PartyBattle>& battles) = 0;
    // The party's leader has chosen it.
    virtual void OnChooseBattle(CPlayer& leader, const PartyBattle& battle) = 0;
    // The party no longer awaits a round.
    virtual void OnHoldBack(const CParty& party) = 0;
};
constexpr uint32_t BATTLE_FIRST_HOSTED = 8;

// Kept for a game in which one party meets another that has taken up its challenge.
struct DepartureDuel {};
// Kept for a game that is a tournament's round.
struct DepartureRound {};
// Kept for a game that counts for the guilds' ladder.
struct DepartureRated {};

class CDepartures final : public CWorldRules, private IPartyWatcher {
public:
    explicit CDepartures(CGameServer& server);

    // The host is a module that is added later.
    void SetHost(IBattleHost& host) { m_host = &host; }
    // Tells a party what has changed in its list.
    void UpdateBattles(CParty& party);
    // The party stays locked until it sets out, or any member holds it back.
    void AwaitRound(CParty& party);
    static bool IsAwaitingRound(const CParty& party);
    // He sets out after a countdown, unless there is a reason against it, which he is told.
    void SetOut(CPlayer& leader, uint32_t mission, EPartyBattleType battle = PARTY_BATTLE_PRACTICE);

private:
    void OnPartyChange(CParty&) override {}
    void OnPartyJoin(CParty& party, CPlayer& player) override;
    void OnPartyLeave(CParty& party, CPlayer& player) override;
    void OnPartyEnd(CParty& party) override;

    TArray<PartyBattle> GetBattles(CParty& party) const;
    // Tells the leader why his party can't set out for the mission.
    void Refuse(CPlayer& leader, EPartyReason reason, uint32_t mission);
    Result<CGame*> OpenGame(const CParty& party, uint32_t mission);
    void Depart(CParty& party, uint32_t mission, EPartyBattleType battle);
    // `waitsFor` is a text for what the party waits for, instead of a countdown.
    void Update(CParty& party, bool isChoosing, EPartyBattleState state, const CodedWords& waitsFor = {});

    void Challenge(CParty& party, CParty& opponent);
    void Accept(CParty& party, CParty& challenger);
    void AwaitAnswer(CParty& party, CParty& opponent);
    void DepartToDuel(CParty& party, CParty& challenger);
    void CallOff(CParty& party);
    CParty* FindChallenger(const CParty& party) const;

    void OnEnterHall(CPlayer& player, const PartyMsgEnter&);
    void OnCancelEnter(CPlayer& player, const PartyMsgCancelEnter&);
    void OnChoose(CPlayer& player, const PartyMsgBattleChoose& message);
    void OnJoin(CPlayer& player, const PartyMsgBattleJoin& message);
    void OnJoinMission(CPlayer& player, const PartyMsgBattleJoinMission& message);
    void OnLeaveBattle(CPlayer& player, const PartyMsgBattleLeave&);
    void OnAskChoice(CPlayer& player, const PartyMsgAskMissionChoice&);
    void OnRedirect(CPlayer& player, const PartyMsgRedirect&);

    CParties& m_parties;
    CReach& m_reach;
    IBattleHost* m_host = nullptr;
};
