// What everybody who speaks of agents needs: ids, limits, flags and facing modes.
#pragma once

#include <cstdint>

#include "Engine/Map/Base/AgentPoint.h"

using AgentId = uint32_t;  // 0 means none
constexpr AgentId AGENT_MAX_ID = 65'535;

// A definition is a kind of agent, and belongs to one module of the game. 0 is none.
using AgentDef = uint32_t;
constexpr AgentDef AGENT_MAX_DEF_COUNT = 9;
// What agents of one definition keep between their discs, unless they are of one team.
constexpr float AGENT_DEF_DEFAULT_SPACING = 56;

// Fractions of an agent's maximum speed.
constexpr float AGENT_MIN_MOVE_SPEED = 0.01f, AGENT_MAX_MOVE_SPEED = 1;
// Radians a second.
constexpr float AGENT_MIN_ROTATION_RATE = 0.03141593f, AGENT_MAX_ROTATION_RATE = 62.831856f;

enum EAgentFlags : uint8_t {
    AGENT_FLAG_SOLID = 0x1,                // it goes round obstacles, and round other solid agents
    AGENT_FLAG_INVISIBLE = 0x2,            // nobody goes round it
    AGENT_FLAG_TURN_WHILE_MOVING = 0x4,    // else walking ends a rotation, and a walker doesn't begin one
    AGENT_FLAG_KEEP_BLOCKED_TARGET = 0x8,  // a target inside an obstacle isn't reported as unreachable
};

// Which way an agent walks, as seen from its heading. So it says how the heading follows the way.
enum EAgentFacing : uint8_t {
    AGENT_FACING_KEEP,
    AGENT_FACING_FORWARD,
    AGENT_FACING_FORWARD_LEFT,
    AGENT_FACING_FORWARD_RIGHT,
    AGENT_FACING_BACK,
    AGENT_FACING_BACK_LEFT,
    AGENT_FACING_BACK_RIGHT,
    AGENT_FACING_LEFT,
    AGENT_FACING_RIGHT,
    AGENT_FACING_UNPREDICTED,  // keeps the heading; the server's movement isn't held against the prediction
    AGENT_FACING_MASK = 0xF,
};

// Times are milliseconds of a clock that wraps round. Positive when `a` is later.
constexpr int32_t AgentTimeDiff(uint32_t a, uint32_t b) { return static_cast<int32_t>(a - b); }
// Where a time of 0 means none, one that falls on 0 is a millisecond later.
constexpr uint32_t AgentTimeNonZero(uint32_t ms) { return ms ? ms : 1; }
