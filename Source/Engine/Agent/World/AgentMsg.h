// The agents' messages on the game channel. They carry no time: each acts at the clock that the last time
// message left. What needs no world to judge it is checked here, before any handler.
#pragma once

#include <cmath>

#include "Base/Rtl/Math.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Net/Msg/Msg.h"

constexpr uint16_t AGENT_MSG_FIRST = 0x1E, AGENT_MSG_LAST = 0x2F;

// Far beyond every speed and radius of the game, and small enough that their squares stay exact numbers.
constexpr float AGENT_MSG_MAX_MEASURE = 100'000;
constexpr bool AgentMsgIsMeasure(float value) { return value >= 0 && value <= AGENT_MSG_MAX_MEASURE; }
constexpr bool AgentMsgIsVector(Coord2f v) {
    return MathLengthSq(v) <= 2 * AGENT_MSG_MAX_MEASURE * AGENT_MSG_MAX_MEASURE;
}

using AgentMsgMeasure = TMsgChecked<float, AgentMsgIsMeasure>;
using AgentMsgVector = TMsgChecked<Coord2f, AgentMsgIsVector>;
using AgentMsgFacingMode = TMsgBelow<uint8_t, AGENT_FACING_MASK + 1, EAgentFacing>;

// Infinite where there is none.
struct AgentMsgPoint {
    MsgFloatOrInfinity x, y;
    uint16_t plane;

    operator AgentPoint() const { return {x, y, plane}; }
};
inline AgentMsgPoint AgentMsgFromPoint(const AgentPoint& point) {
    return {point.x, point.y, static_cast<uint16_t>(point.plane)};
}

MSG_TO_CLIENT(GAME, 0x1E, AgentMsgTimeAdvance) { TMsgBelow<uint32_t, 0x8000'0000> elapsedMs; };
MSG_TO_CLIENT(GAME, 0x1F, AgentMsgTimeSet) { uint32_t timeMs; };

// An agent as it stands or walks. Times of 0 mean that it doesn't walk, or doesn't turn.
MSG_TO_CLIENT(GAME, 0x20, AgentMsgCreate) {
    AgentId agent;
    uint32_t defData;
    uint8_t def;
    uint8_t flags;
    AgentMsgPoint point;  // at timeBase
    AgentMsgVector direction;
    AgentMsgFacingMode facing;
    AgentMsgMeasure maxSpeed;
    float moveSpeed;
    AgentMsgMeasure boundingRadius;
    uint32_t teamToken;
    AgentMsgMeasure teamRadius;
    uint32_t timeStopMovement;
    uint32_t timeRotateEnd;
    uint32_t timeBase;
    uint32_t sideStepCount;
    AgentMsgVector velocity;
    AgentMsgPoint targetPoint;
    AgentId targetAgent;
    AgentMsgPoint segmentPoint;

    bool IsValid() const {
        return agent && agent <= AGENT_MAX_ID && def && def < AGENT_MAX_DEF_COUNT && moveSpeed >= 0 &&
               moveSpeed <= AGENT_MAX_MOVE_SPEED && teamRadius <= boundingRadius;
    }
};
MSG_TO_CLIENT(GAME, 0x21, AgentMsgRemove) { AgentId agent; };
// For the agent's own module. Agent 0 removes all agents.
MSG_TO_CLIENT(GAME, 0x22, AgentMsgValue) {
    AgentId agent;
    uint32_t value;
};
MSG_TO_CLIENT(GAME, 0x23, AgentMsgPositionCheck) {
    AgentId agent;
    uint32_t hash;
};
MSG_TO_CLIENT(GAME, 0x24, AgentMsgDefData) {
    AgentId agent;
    uint32_t defData;
};
MSG_TO_CLIENT(GAME, 0x25, AgentMsgFacing) {
    AgentId agent;
    AgentMsgVector direction;
    AgentMsgFacingMode facing;
};
MSG_TO_CLIENT(GAME, 0x26, AgentMsgFlags) {
    AgentId agent;
    uint8_t flags;
};
MSG_TO_CLIENT(GAME, 0x27, AgentMsgMaxSpeed) {
    AgentId agent;
    AgentMsgMeasure maxSpeed;
};
MSG_TO_CLIENT(GAME, 0x28, AgentMsgMoveStop) { AgentId agent; };
MSG_TO_CLIENT(GAME, 0x29, AgentMsgMoveTo) {
    AgentId agent;
    AgentMsgPoint target;
    uint16_t currentPlane;
};
// Touching the other agent ends the movement too.
MSG_TO_CLIENT(GAME, 0x2A, AgentMsgMoveToAgent) {
    AgentId agent;
    AgentMsgPoint target;
    uint16_t currentPlane;
    AgentId targetAgent;
};
// For the movements that follow.
MSG_TO_CLIENT(GAME, 0x2B, AgentMsgMoveParams) {
    AgentId agent;
    float moveSpeed;
    AgentMsgFacingMode facing;

    bool IsValid() const { return moveSpeed >= AGENT_MIN_MOVE_SPEED && moveSpeed <= AGENT_MAX_MOVE_SPEED; }
};
MSG_TO_CLIENT(GAME, 0x2C, AgentMsgPlace) {
    AgentId agent;
    AgentMsgPoint point;
};
MSG_TO_CLIENT(GAME, 0x2D, AgentMsgRotateStop) { AgentId agent; };
MSG_TO_CLIENT(GAME, 0x2E, AgentMsgRotateTo) {
    AgentId agent;
    MsgFloatOrInfinity radians;  // infinite: for ever, that way round
    float radiansPerSecond;

    bool IsValid() const { return radiansPerSecond > 0; }
};
MSG_TO_CLIENT(GAME, 0x2F, AgentMsgTeamToken) {
    AgentId agent;
    uint32_t teamToken;
};

// The client has had no time message for so long that its world slows down, and has had one again.
MSG_TO_SERVER(GAME, 0x0C, AgentMsgLagBegin){};
MSG_TO_SERVER(GAME, 0x0D, AgentMsgLagEnd){};
