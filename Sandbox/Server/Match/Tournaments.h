// Tells players in the outposts of the tournaments, and lets their parties take part: the herald and the
// guide to battles in the halls put their names down. Whoever has given the word before a round begins is
// sent to the yard, and has to win there.
#pragma once

#include "Sandbox/Server/Match/CupField.h"
#include "Sandbox/Server/Social/Departures.h"
#include "Sandbox/Server/World/Words.h"

class CTournaments final : public CWorldRules, private IBattleHost {
public:
    explicit CTournaments(CGameServer& server);

    // The cup that parties can enter now; null for none.
    const Cup* FindOpenCup() const;
    bool HasEntered(const CPlayer& player, const Cup& cup) { return FindEntry(player, cup); }
    // Both return what to tell the leader.
    CodedWords Enter(CPlayer& leader, const Cup& cup);
    CodedWords StrikeOut(CPlayer& leader, const Cup& cup);

    void OnMatchEnd(const CGame& game, bool isWon);
    void OnPlayerEnter(CPlayer& player) override;

private:
    uint32_t GetSeconds() const;
    TArray<const CupEntry*> GetEntries(const Cup& cup) const;
    CupEntry* FindEntry(const CPlayer& player, const Cup& cup);
    MissionMsgTournNotice DescribeNotice(const CupEntry& entry) const;
    MissionMsgTournament Describe(const Cup& cup) const;

    void AwaitNextStep();
    void BeginRound(CupEntry& entry, uint32_t round);
    void Forget(const Cup& cup);
    void TellAll(const Cup& cup);

    void OnListBattles(const CParty& party, TArray<PartyBattle>& battles) override;
    void OnChooseBattle(CPlayer& leader, const PartyBattle& battle) override;
    void OnHoldBack(const CParty& party) override;
    void OnRequestParties(CPlayer& player, const MissionMsgTournRequestParties& request);

    CDepartures& m_departures;
    const uint32_t m_secondsAtLoopStart;
    std::list<CupEntry> m_entries;
    uint8_t m_version = 1;  // of all lists of parties; never 0
    CNetTimer m_timer;
};
