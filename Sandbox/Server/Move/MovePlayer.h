// A player's character on the server. His client has begun each walk a round trip ago, so the server follows:
// it walks where he says, at its own speed, and pulls him back only when he is where he can't be.
//
//     CMovePlayer character(world, player, MoveDescribePerson(gate));
//     character.On(walk);
#pragma once

#include "Sandbox/Server/Game/GameServer.h"
#include "Sandbox/Server/Move/MoveWorld.h"
#include "Vq/Protocol/CharMoveMsg.h"

// As long as this lives, the client sees the world and has an agent there. The world must outlive it.
class CMovePlayer {
public:
    CMovePlayer(CMoveWorld& world, IMsgConn& client, AgentMsgCreate description);
    ~CMovePlayer();

    AgentId GetAgent() const { return m_agent; }
    // Whether the client has reported the beginning of a lag, and not yet its end.
    bool IsLagging() const { return m_isLagging; }

    void On(const CharMsgWalkDirection& msg);
    void On(const CharMsgWalkToPoint& msg);
    void On(const CharMsgTurn& msg);
    void On(const CharMsgReportPosition& msg);
    void On(const AgentMsgLagBegin&) { m_isLagging = true; }
    void On(const AgentMsgLagEnd&) { m_isLagging = false; }

private:
    bool AcceptReport(const AgentPoint& point);
    AgentPoint FindFooting();
    bool CanWalkStraight(const AgentPoint& from, const AgentPoint& to);
    TArray<MoveLeg> FindLegs(const AgentPoint& goal, MoveGait gait);
    void Walk(std::span<const MoveLeg> legs);
    void Watch();

    CMoveWorld& m_world;
    IMsgConn& m_client;
    AgentId m_agent;
    AgentPoint m_footing;
    AgentPoint m_restPoint = AGENT_INVALID_POSITION;  // that he has reported, and is being walked to
    bool m_isLagging = false;
    bool m_wasBlocked = false;
    CAgentTimer m_watch{[this] { Watch(); }};
};
