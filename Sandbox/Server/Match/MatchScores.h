// What a match counts: each team's points, and the damage and healing that it deals out. All that goes into
// the chart. In the arena a line over the fight shows the points, too, and observers see who holds the ring.
#pragma once

#include <map>

#include "Sandbox/Server/Fight/Harm.h"
#include "Vq/Protocol/CharStatMsg.h"

class CMatchScores {
public:
    explicit CMatchScores(CGame& game) : m_game(game) {}

    // Must be called every GAME_TICK_MS, with the team that has the spot to itself, or 0.
    void Tick(uint32_t holder);
    void CountFall(uint32_t winner);
    void Greet(CPlayer& player) const;
    // The team with the most points, or 0.
    uint32_t GetLeader() const;
    uint32_t GetPointsOf(uint32_t token) const;
    // Ends the match. Nobody has won it if the winner is 0.
    void End(uint32_t winner);

private:
    using Slice = std::array<uint32_t, CHAR_SCORES_TEAM>;
    struct Team {
        uint32_t token;
        uint32_t points = 0;
        HarmDeeds counted = {}, recent = {};
        TArray<Slice> slices = {};
    };

    bool AreShown() const { return m_game.desc.IsBout(); }
    void NoteTeams();
    uint32_t GetTeamMask() const;
    uint32_t GetPoints(uint32_t color) const;
    // Whom the players' team meets: others like them, if there are any.
    uint32_t GetRival() const;
    void AddPoints(uint32_t token, uint32_t points);
    void EndSlice();
    void FollowHolder(uint32_t holder);

    void TellPoints(IMsgConn& to) const;
    void TellHolder(IMsgConn& to) const;
    void ToObservers(const auto& message) const;

    CGame& m_game;
    std::map<uint32_t, Team> m_teams;  // by colour, as the chart knows them
    uint32_t m_tick = 0, m_sliceCount = 0;
    uint32_t m_holder = 0, m_lastHolder = 0, m_heldMs = 0;  // until another comes
    uint32_t m_winner = 0;                                  // a colour
    bool m_isOver = false;
};
