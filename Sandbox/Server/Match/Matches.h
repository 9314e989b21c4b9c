// The missions that can be won: the yard's bouts, and the ruin. In each a party has to hold a spot against
// its foes until a bar is full, before the clock runs out. Either way it then returns to the outpost. The
// clock starts when all players are there. Where two parties have agreed to meet, nobody else keeps the spot,
// and the bar is for either of them.
#pragma once

#include <set>

#include "Sandbox/Server/Entry/Travel.h"
#include "Sandbox/Server/Fight/Foes.h"
#include "Sandbox/Server/Match/MatchScores.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/MissionPlayMsg.h"

class CParty;

// Who leads the town's own folk.
constexpr std::u16string_view MATCH_CAPTAIN = u"Merrin Dask";

// Kept for a game, when it is one of those missions.
class CMatch {
public:
    struct Plan;

    void Begin(CGame& game, const Plan& plan);
    bool IsOver() const { return m_isOver; }
    uint32_t GetElapsedMs() const;

    void Tick();
    void Greet(CPlayer& player);
    // Tells an observer of those whom no player leads, as parties.
    void DescribeFolk(IMsgConn& to) const;
    void CountDeath(const CActor& victim, const CActor* killer);

private:
    // What the log and the tracker show. Their ids are their places.
    struct Goal {
        CodedWords text;
        bool isReached, isAsked;  // or only wished for
    };
    TArray<Goal> GetGoals() const;
    void TellGoals();
    // Whether two parties of players meet.
    bool IsDuel() const;
    // Whether one of them, or both, have left a duel for good. It goes to whoever has stayed.
    bool IsDeserted();
    // Has keepers come, as soon as all players have.
    void MeetPlayers();
    void MeetParty(const CParty* party);
    // Whether all players who are expected have done that. Nobody is waited for for ever.
    bool HasEverybody(auto hasDone) const;
    bool IsEverybodyThere() const;
    size_t CountExpected() const;
    void TellClock(IMsgConn& to) const;
    void AddKeepers();
    void RelieveKeepers();
    void WeakenKeepers(uint32_t percent);
    TArray<CActor*> GetKeepers() const;

    // The teams that stand at the spot.
    std::set<uint32_t> LookAtSpot() const;
    float GetRate(const std::set<uint32_t>& teams);
    MissionMsgBarState DescribeBar() const;
    void FollowFolk();
    void End();
    // Tells all who are there, in large letters.
    void TellResult(uint32_t winner) const;
    void TellWayBack(IMsgConn& to) const;
    void Reward(CPlayer& player, uint32_t seconds) const;
    void SendAway();
    void SendCounts(CPlayer& player) const;
    TArray<const CActor*> GetFolk(uint32_t teamToken) const;

    CGame* m_game = nullptr;
    const Plan* m_plan = nullptr;
    uint32_t m_beganMs = 0, m_endedMs = 0;
    bool m_hasWaited = false, m_isWaiting = false;  // for players who still load the map
    float m_held = 0, m_ratePerSecond = 0;          // 1 wins
    uint32_t m_holder = TEAM_PLAYERS;               // whose m_held is
    FoePlan m_keeper = {};
    uint32_t m_shiftMs = 0;  // since the keepers have come, tired or fallen
    bool m_isKept = false, m_hasFought = false;
    uint32_t m_keepers = 0, m_foesFallen = 0, m_friendsFallen = 0;
    bool m_hasArrived = false, m_hasWarned = false, m_isOver = false, m_isWon = false;
    TArray<Goal> m_toldGoals;
    std::optional<CMatchScores> m_scores;
    TArray<AgentId> m_toldFolk;
};

class CMatches final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnGameOpen(CGame& game) override;
    void OnGameTick(CGame& game) override;
    void OnPlayerEnter(CPlayer& player) override;
    void OnPlayerLeave(CPlayer& player) override;
    void OnActorShow(CActor& actor, CPlayer& viewer) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;
};
