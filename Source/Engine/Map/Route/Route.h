// What agents ask of a map about their way. A loaded mesh answers before the path layer does. The client's
// map and the server both forward to these, each with layers of its own thread.
//
// Walks and routes write the corners after the start, as many as fit, and return their count: 0 when there is
// no way at all. Who gets fewer than the whole route asks again from its end.
//
//     std::array<AgentPoint, 9> corners;
//     const size_t count = RouteFind(path, mesh, here, clicked, 10000, corners);
#pragma once

#include "Engine/Map/Route/PeObject.h"

// No motion gives the start itself.
size_t RouteWalk(PathState& path, const PeObject& mesh, const AgentPoint& start, Coord2f motion,
                 EPathWalk mode, std::span<AgentPoint> points);

// Straight to the goal if nothing is in the way, else as PathSearch finds it.
size_t RouteFind(PathState& path, PeObject& mesh, const AgentPoint& start, const AgentPoint& goal,
                 float maxLength, std::span<AgentPoint> points);

// How far it is to walk, or in a straight line. It is `maxLength` + 1 at most, and when there is no way.
float RouteGetLength(PathState& path, AgentPoint start, AgentPoint goal, float maxLength, bool isStraight);
