// The five questions that agents ask of the ground. A world is given its answers: those of a map's paths, or
// an open field. One thread.
#pragma once

#include <limits>
#include <span>

#include "Base/Rtl/Array.h"
#include "Engine/Map/Base/AgentPoint.h"

struct AgentObstacle {
    Coord2f center;
    float radius;
};
struct AgentObstacleContact {
    float seconds = std::numeric_limits<float>::infinity();
    AgentObstacle obstacle{};
};

class IAgentMap {
public:
    virtual ~IAgentMap() = default;

    // When a disc that moves on like this first touches an obstacle, looking within `area`.
    virtual AgentObstacleContact QueryObstacle(Coord2f start, Coord2f velocity, float radius,
                                               const RectF& area) = 0;
    // Whether one can stand there.
    virtual bool ValidatePoint(const AgentPoint& point) = 0;
    // The points of a straight walk that ends at the first wall, as many as fit. Returns their count.
    virtual size_t WalkPath(const AgentPoint& start, Coord2f offset, std::span<AgentPoint> points) = 0;
    // More than the limit when there is no way so short.
    virtual float GetPathLength(const AgentPoint& from, const AgentPoint& to, float limit) = 0;
    // The corners of the way after its start, as many as fit. Returns their count.
    virtual size_t FindPath(const AgentPoint& from, const AgentPoint& to, float limit,
                            std::span<AgentPoint> points) = 0;
};

// Without walls: where there is no map, and for tests.
class CAgentOpenField final : public IAgentMap {
public:
    TArray<AgentObstacle> obstacles;

    AgentObstacleContact QueryObstacle(Coord2f start, Coord2f velocity, float radius,
                                       const RectF& area) override;
    bool ValidatePoint(const AgentPoint& point) override;
    size_t WalkPath(const AgentPoint& start, Coord2f offset, std::span<AgentPoint> points) override;
    float GetPathLength(const AgentPoint& from, const AgentPoint& to, float limit) override;
    size_t FindPath(const AgentPoint& from, const AgentPoint& to, float limit,
                    std::span<AgentPoint> points) override;
};

// In how many seconds two things come as near as the root of `reachSq`; infinite if never. They are further
// apart now. `offset` and `velocity` are one's against the other's.
float AgentGetTimeToContact(Coord2f offset, Coord2f velocity, float reachSq);
