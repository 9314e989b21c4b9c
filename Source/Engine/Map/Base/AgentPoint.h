// A place where somebody stands or walks to. A plain value.
#pragma once

#include <cstdint>
#include <limits>

#include "Base/Rtl/Coord.h"

constexpr uint32_t AGENT_PLANE_GROUND = 0;
constexpr uint32_t AGENT_NO_TRAPEZOID = ~0u;
constexpr uint32_t PATH_NONE = AGENT_NO_TRAPEZOID;  // no trapezoid, node, portal or prop

struct AgentPoint {
    float x = 0, y = 0;
    uint32_t plane = AGENT_PLANE_GROUND;  // the path map: above 0 it is a prop's walkable surface
    // Where the point was last found in that path map. Only a hint, to be checked before it is used: points
    // outlive maps, and come from the server.
    uint32_t trapezoid = AGENT_NO_TRAPEZOID;

    Coord2f Xy() const { return {x, y}; }
    bool IsValid() const { return x != std::numeric_limits<float>::infinity(); }
    bool operator==(const AgentPoint& b) const { return x == b.x && y == b.y && plane == b.plane; }
};

constexpr AgentPoint AGENT_INVALID_POSITION = {std::numeric_limits<float>::infinity(),
                                               std::numeric_limits<float>::infinity()};
