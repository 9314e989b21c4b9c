// How a client reports its character's walking to the game server. The walk has already begun in the client's
// predicted world, so both sides use the rules in this file.
#pragma once

#include <algorithm>

#include "Engine/Agent/World/AgentMsg.h"

struct CharMsgPoint {
    Coord2f position;
    uint32_t plane;

    operator AgentPoint() const { return {position.x, position.y, plane}; }
};
inline CharMsgPoint CharMsgFromPoint(const AgentPoint& point) { return {point.Xy(), point.plane}; }

// Walking by keys or a stick: a distance from the present position, sliding along walls.
MSG_TO_SERVER(GAME, 0x3d, CharMsgWalkDirection) {
    CharMsgPoint start;
    AgentMsgVector motion;
    TMsgBelow<uint32_t, AGENT_FACING_RIGHT + 1, EAgentFacing> kind;
};
// Walking to a clicked point.
MSG_TO_SERVER(GAME, 0x3e, CharMsgWalkToPoint) { CharMsgPoint goal; };
// With an infinite angle, the rate is a fraction of CHAR_TURN_RATE.
MSG_TO_SERVER(GAME, 0x40, CharMsgTurn) {
    MsgFloatOrInfinity radians;
    float rate;
};
// The character has stopped here.
MSG_TO_SERVER(GAME, 0x47, CharMsgReportPosition) { CharMsgPoint point; };

constexpr float CHAR_TURN_RATE = 2.0943952f;  // radians a second
constexpr size_t CHAR_PATH_POINTS = 9;
constexpr float CHAR_PATH_LIMIT = 10'000;

// The speed fraction on one leg of a walk by keys. It is lower backwards and sideways, and along walls that
// turn the leg away from the wanted direction.
inline float CharGetWalkSpeed(EAgentFacing kind, Coord2f unitWanted, Coord2f leg, bool isFirstLeg) {
    const float base = kind >= AGENT_FACING_LEFT ? 0.75f : kind >= AGENT_FACING_BACK ? 0.66f : 1;
    return base * std::clamp(MathDot(MathNormalize(leg), unitWanted) + (isFirstLeg ? 0.01f : 0), 0.33f, 1.0f);
}
