// Answers the agents' questions from a map's path layers, which stay the caller's and belong to his thread.
#pragma once

#include "Engine/Agent/World/AgentMap.h"
#include "Engine/Map/Route/Route.h"

class CAgentPathMap final : public IAgentMap {
public:
    CAgentPathMap(PathState& path, PeObject& mesh) : m_path(path), m_mesh(mesh) {}

    AgentObstacleContact QueryObstacle(Coord2f start, Coord2f velocity, float radius,
                                       const RectF& area) override {
        const PathContact contact = PathQueryObstacle(m_path, start, velocity, radius, area);
        return {contact.time, {contact.obstacle.center, contact.obstacle.radius}};
    }
    bool ValidatePoint(const AgentPoint& point) override { return PathValidatePoint(m_path, point); }
    size_t WalkPath(const AgentPoint& start, Coord2f offset, std::span<AgentPoint> points) override {
        return RouteWalk(m_path, m_mesh, start, offset, PATH_WALK_SINGLE_STEP, points);
    }
    float GetPathLength(const AgentPoint& from, const AgentPoint& to, float limit) override {
        return RouteGetLength(m_path, from, to, limit, false);
    }
    size_t FindPath(const AgentPoint& from, const AgentPoint& to, float limit,
                    std::span<AgentPoint> points) override {
        return RouteFind(m_path, m_mesh, from, to, limit, points);
    }

private:
    PathState& m_path;
    PeObject& m_mesh;
};
