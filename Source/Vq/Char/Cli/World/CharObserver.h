// What an observer of a match looks at, and the order of the teams by the action there.
#pragma once

#include "Engine/Agent/Agent.h"
#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Protocol/CharSceneMsg.h"

struct CharContext;

class CCharObserver {
public:
    explicit CCharObserver(CharContext& chars) : m_chars(chars) {}
    void Listen(CMsgChannel& channel);
    void Reset();

    // Broadcasts the order now, and then every few seconds while there is something to look at.
    void RankTeams();

private:
    struct Team {
        uint32_t token;
        float score;
    };

    void OnAgent(const CharMsgObserveAgent& message);
    void OnMarker(const CharMsgObserveMarker& message);

    void NoteTeams();
    std::optional<Coord2f> FindFocus() const;
    float Weigh(AgentId agent, Coord2f focus) const;

    CharContext& m_chars;
    TSortedArray<Team, &Team::token, 256> m_teams;  // every team that has had a player
    AgentId m_focusAgent = 0;
    uint32_t m_focusMarker = 0;
    CAgentTimer m_timer{[this] { RankTeams(); }};
};
