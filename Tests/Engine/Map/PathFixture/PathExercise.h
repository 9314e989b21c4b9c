// For fuzz targets: asks a path layer one of everything, from inside and from the corners of some trapezoids.
#pragma once

#include "Engine/Map/Path/Path.h"
#include "Engine/Map/Path/PathData.h"

inline void PathExercise(PathState& path) {
    path.isQuiet = true;
    std::array<AgentPoint, 9> points;
    AgentPoint goal;
    for (uint32_t plane = 0; plane < path.data->maps.Count(); ++plane) {
        const std::span<const PathTrapezoid> trapezoids = path.data->GetTrapezoids(plane);
        for (size_t i = 0; i < trapezoids.size(); i += trapezoids.size() / 4 + 1) {
            const PathLine diagonal = {trapezoids[i].top.Left(), trapezoids[i].bottom.Right()};
            const Coord2f at = diagonal.from + diagonal.Vector() * (i % 2 * 0.5f);
            const AgentPoint start = {at.x, at.y, plane};
            const Coord2f direction = MathNormalize(goal.Xy() - at);
            PathValidatePoint(path, start);
            PathWalk(path, start, direction, 3000, PATH_WALK_SLIDE, points);
            PathSearch(path, start, goal, 1e4f, points);
            PathQueryObstacle(path, at, direction, 20, path.data->params.rect);
            goal = start;
        }
    }
}
