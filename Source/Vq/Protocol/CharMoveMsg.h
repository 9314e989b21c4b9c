// What a client tells the game server of its character's walking. It has begun already, in the predicted
// world, so both ends walk by the rules that stand here.
#pragma once

#include <algorithm>

#include "Engine/Agent/World/AgentMsg.h"

struct CharMsgPoint {
    Coord2f position;
    uint32_t plane;

    operator AgentPoint() const { return {position.x, position.y, plane}; }
};
inline CharMsgPoint CharMsgFromPoint(const AgentPoint& point) { return {point.Xy(), point.plane}; }

// By keys or a stick: so far from where it stands, sliding along walls.
MSG_TO_SERVER(GAME, 0x3d, CharMsgWalkDirection) {
    CharMsgPoint start;
    AgentMsgVector motion;
    TMsgBelow<uint32_t, AGENT_FACING_RIGHT + 1, EAgentFacing> kind;
};
// By a click.
MSG_TO_SERVER(GAME, 0x3e, CharMsgWalkToPoint) { CharMsgPoint goal; };
// With an infinite angle the rate is a fraction of CHAR_TURN_RATE.
MSG_TO_SERVER(GAME, 0x40, CharMsgTurn) {
    MsgFloatOrInfinity radians;
    float rate;
};
// It has stopped here.
MSG_TO_SERVER(GAME, 0x47, CharMsgReportPosition) { CharMsgPoint point; };

constexpr float CHAR_TURN_RATE = 2.0943952f;  // radians a second
constexpr size_t CHAR_PATH_POINTS = 9;
constexpr float CHAR_PATH_LIMIT = 10'000;

// The speed fraction on one leg of a walk by keys: less backwards and sideways, and less along a wall that
// bends the way off the wanted direction.
inline float CharGetWalkSpeed(EAgentFacing kind, Coord2f unitWanted, Coord2f leg, bool isFirstLeg) {
    const float base = kind >= AGENT_FACING_LEFT ? 0.75f : kind >= AGENT_FACING_BACK ? 0.66f : 1;
    return base * std::clamp(MathDot(MathNormalize(leg), unitWanted) + (isFirstLeg ? 0.01f : 0), 0.33f, 1.0f);
}
