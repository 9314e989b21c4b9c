// One agent in one world, which owns it. It walks in straight segments and is never stepped: it keeps a
// point, a time and a velocity, predicts the next thing that can change its motion, and sleeps until then.
//
// The movement is in AgentObject.cpp; how an agent keeps out of obstacles and other agents, in
// AgentAvoid.cpp.
#pragma once

#include <optional>

#include "Engine/Agent/World/AgentMsg.h"
#include "Engine/Agent/World/AgentTimer.h"

class CAgentWorld;

class CAgent {
public:
    // For CAgentWorld::Create, which makes all agents.
    CAgent(CAgentWorld& world, const AgentMsgCreate& description);
    // What creates the agent in another world as it is now, but for a rotation.
    AgentMsgCreate Describe() const;
    // What starts the agent's rotation there.
    std::optional<AgentMsgRotateTo> DescribeRotation() const;

    AgentId GetId() const { return m_agentId; }
    AgentDef GetDef() const { return m_def; }
    uint32_t GetTeamToken() const { return m_teamToken; }
    float GetMaxSpeed() const { return m_maxSpeed; }
    float GetMoveSpeed() const { return m_moveSpeed; }
    EAgentFacing GetFacing() const { return m_facing; }
    bool IsInWorld() const { return m_isInWorld; }

    bool IsMoving() const { return m_timeStopMovement != 0; }
    AgentPoint GetPoint() const;
    AgentPoint GetPointAt(uint32_t timeMs) const;
    Coord2f GetVelocity() const { return m_velocity; }
    // Invalid without a movement.
    const AgentPoint& GetTargetPoint() const { return m_targetPoint; }
    // Where and when the straight segment ends, while it moves.
    const AgentPoint& GetSegmentPoint() const { return m_segmentPoint; }
    uint32_t GetTimeStopMovement() const { return m_timeStopMovement; }
    // A hash of the stored point and velocity, which are the same bits on the server.
    uint32_t GetPositionHash() const;

    bool IsRotating() const { return m_rotation.endMs != 0; }
    Coord2f GetDirection() const;
    Coord2f GetDirectionAt(uint32_t timeMs) const;

    // For the next movement.
    void SetMoveParams(float moveSpeed, EAgentFacing facing);
    // `plane` is the one that it stands on now. With a speed of 0 it stands, and keeps the target.
    void MoveTo(const AgentPoint& target, AgentId targetAgent = 0, std::optional<uint32_t> plane = {});
    void MoveStop();
    void Place(const AgentPoint& point);
    void SetMaxSpeed(float maxSpeed);
    // The heading for walking in that direction in that way.
    void SetFacing(Coord2f direction, EAgentFacing facing);
    void RotateTo(float radians, float radiansPerSecond);
    void RotateStop();
    void SetFlags(uint8_t flags);
    void SetTeamToken(uint32_t teamToken) { m_teamToken = teamToken; }
    void SetDefData(uint32_t defData) { m_defData = defData; }
    // Out of the world. It stays where it was, for whoever still asks.
    void Remove();
    // Becomes what its twin in another world is at this world's time.
    void CopyFrom(const CAgent& twin, bool takeHeading);

    // Whether neither another agent nor an obstacle stands right before `from`, towards `to`.
    bool IsPathFree(const AgentPoint& from, const AgentPoint& to) const;

private:
    friend class CAgentWorld;

    enum ESegment { SEGMENT_FIRST, SEGMENT_SIDE_STEP, SEGMENT_ONWARD };
    enum EContacts {
        CONTACTS_NEW,  // only what is sooner than the known one
        CONTACTS_ALL,
        CONTACTS_FORCED,  // also with those who draw apart
    };

    struct Rotation {
        uint32_t endMs = 0;
        float radians = 0;  // the heading at m_timeBase
        float targetRadians = 0;
        float radiansPerSecond = 0;
    };

    uint32_t GetTime() const;
    float GetAngleAt(uint32_t timeMs) const;
    void EnterWorld();
    void EnterNewGrid();
    void ShiftTimes(uint32_t ms);
    void UpdateToNow();
    void StartSegment(const AgentPoint& point, ESegment kind);
    void StopAt(const AgentPoint& point);
    void OnTimer();
    void EndSegment();
    void EndRotation();
    void Reschedule();

    // UpdateCells, CheckObstacles and CheckContacts predict their next event, and return whether they changed
    // something.
    bool UpdateCells();
    bool CheckObstacles();
    bool CheckContacts(EContacts which);
    void ScheduleNeighbours(EContacts which);

    RectF GetObstacleArea() const;
    float GetContactDistanceSq(const CAgent& other) const;
    bool MayMeet(const CAgent& other, Coord2f offset, EContacts which) const;
    void OnTouch(const CAgent& other);
    bool SideStep(Coord2f center, float reachSq);
    std::optional<AgentPoint> FindSideStepPoint(Coord2f center, float reachSq) const;

    // What neighbours read of each other stands together.
    CAgentWorld& m_world;
    AgentPoint m_point;  // at m_timeBase
    Coord2f m_velocity{};
    uint32_t m_timeBase;
    uint32_t m_timeStopMovement = 0;
    uint8_t m_flags;
    bool m_isInWorld = true;
    bool m_isSideStep = false;
    EAgentFacing m_facing;
    const AgentId m_agentId;
    const AgentDef m_def;
    uint32_t m_teamToken;
    const float m_boundingRadius;
    const float m_teamRadius;
    AgentId m_targetAgent = 0;

    // When it will leave its cells, touch an obstacle and touch an agent; 0 for never.
    uint32_t m_timeCellEvent = 0, m_timeObstacleEvent = 0, m_timeRadiusEvent = 0;
    RectI m_cellRect{};

    AgentPoint m_segmentPoint = AGENT_INVALID_POSITION;
    AgentPoint m_targetPoint = AGENT_INVALID_POSITION;
    uint32_t m_sideStepCount = 0;
    float m_maxSpeed;
    float m_moveSpeed;
    Coord2f m_direction;
    Rotation m_rotation;
    uint32_t m_defData;
    CAgentTimer m_timer;
};

// What a server's message does to its agent, on the server and in the client's worlds alike.
inline void AgentApply(CAgent& agent, const AgentMsgDefData& msg) { agent.SetDefData(msg.defData); }
inline void AgentApply(CAgent& agent, const AgentMsgFacing& msg) {
    agent.SetFacing(msg.direction, msg.facing);
}
inline void AgentApply(CAgent& agent, const AgentMsgFlags& msg) { agent.SetFlags(msg.flags); }
inline void AgentApply(CAgent& agent, const AgentMsgMaxSpeed& msg) { agent.SetMaxSpeed(msg.maxSpeed); }
inline void AgentApply(CAgent& agent, const AgentMsgMoveStop&) { agent.MoveStop(); }
inline void AgentApply(CAgent& agent, const AgentMsgMoveTo& msg) {
    agent.MoveTo(msg.target, 0, msg.currentPlane);
}
inline void AgentApply(CAgent& agent, const AgentMsgMoveToAgent& msg) {
    agent.MoveTo(msg.target, msg.targetAgent, msg.currentPlane);
}
inline void AgentApply(CAgent& agent, const AgentMsgMoveParams& msg) {
    agent.SetMoveParams(msg.moveSpeed, msg.facing);
}
inline void AgentApply(CAgent& agent, const AgentMsgPlace& msg) { agent.Place(msg.point); }
inline void AgentApply(CAgent& agent, const AgentMsgRotateStop&) { agent.RotateStop(); }
inline void AgentApply(CAgent& agent, const AgentMsgRotateTo& msg) {
    agent.RotateTo(msg.radians, msg.radiansPerSecond);
}
inline void AgentApply(CAgent& agent, const AgentMsgTeamToken& msg) { agent.SetTeamToken(msg.teamToken); }
