// An agent for tests: solid, standing, looking along x.
#pragma once

#include "Engine/Agent/World/AgentMsg.h"

constexpr float WALKER_RADIUS = 12;

inline AgentMsgCreate DescribeWalker(AgentId id, Coord2f at) {
    AgentMsgCreate walker = {};
    walker.agent = id;
    walker.def = 1;
    walker.flags = AGENT_FLAG_SOLID;
    walker.point = {at.x, at.y, 0};
    walker.direction = Coord2f{1, 0};
    walker.maxSpeed = 300.0f;
    walker.moveSpeed = 1;
    walker.boundingRadius = WALKER_RADIUS;
    walker.teamRadius = 10.0f;
    return walker;
}
