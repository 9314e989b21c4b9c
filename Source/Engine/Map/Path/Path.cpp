#include "Engine/Map/Path/IPath.h"

namespace {

// Row by row in steps of a tile from the trapezoid's top, so its tiles are only roughly those that it
// touches.
void ClearTiles(const PathTrapezoid& trapezoid, Coord2f origin, PathTileMap& map) {
    const float top = origin.y - trapezoid.top.y, bottom = origin.y - trapezoid.bottom.y;
    const float mapHeight = float(map.dims.y) * XY_DIST;
    if (top < -mapHeight || bottom <= top) return;
    const float leftStep = XY_DIST * (trapezoid.bottom.xLeft - trapezoid.top.xLeft) / (bottom - top);
    const float rightStep = XY_DIST * (trapezoid.bottom.xRight - trapezoid.top.xRight) / (bottom - top);
    float left = trapezoid.top.xLeft - origin.x, right = trapezoid.top.xRight - origin.x;
    for (float y = top; y < std::min(bottom, mapHeight); y += XY_DIST, left += leftStep, right += rightStep) {
        const int64_t row = MathFloorToInt(y / XY_DIST), first = MathFloorToInt(left / XY_DIST);
        const int64_t end = first + 1 + std::max(MathFloorToInt((right - left) / XY_DIST), 0);
        if (row < 0 || row >= map.dims.y) continue;
        for (int64_t column = std::max<int64_t>(first, 0); column < std::min<int64_t>(end, map.dims.x);
             ++column)
            map.tiles[row * map.dims.x + column] = 0;
    }
}

}  // namespace

PathState::PathState(std::shared_ptr<const PathStaticData> staticData)
    : data(std::move(staticData)), scratch(std::make_unique<PathScratch>()) {
    constexpr size_t NODE_STACK_SIZE = 512;
    const size_t trapezoids = data->trapezoids.Count();
    isDisabled.SetCount(data->maps.Count());
    scratch->nodeStack.Reserve(NODE_STACK_SIZE);
    scratch->nodeVisits.SetCount(data->xNodes.Count() + data->yNodes.Count() + trapezoids);
    scratch->nodes = std::make_unique<PathNode[]>(trapezoids);
    scratch->openQueue.Reserve(trapezoids);
    scratch->closed.Reserve(trapezoids);
    scratch->corridor.Reserve(trapezoids);
    scratch->crossings.Reserve(data->portalTrapezoids.Count());
}

PathState::PathState(PathState&&) = default;
PathState& PathState::operator=(PathState&&) = default;
PathState::~PathState() = default;

PathState PathCreateDefault(const MapParams& params, std::span<const Coord2f> startPoints) {
    auto data = std::make_shared<PathStaticData>();
    data->params = params;
    data->startPoints.Assign(startPoints);
    return PathState(std::move(data));
}

bool PathIsSynced(const PathState& path) { return path.data->isSynced; }

PathProp PathGetProp(const PathState& path, uint32_t plane) {
    if (plane < path.data->maps.Count())
        return {path.data->maps[plane].propIndex, path.data->maps[plane].propLayer};
    static std::atomic_flag s_loggedGuid, s_loggedMission;
    const MapGuid& guid = path.data->params.guid;
    PathLogOnce(path, s_loggedGuid, "PathGetProp: Map=%d (guid=%08x-%08x-%08x-%08x)", plane, guid[0], guid[1],
                guid[2], guid[3]);
    PathLogOnce(path, s_loggedMission, "PathGetProp: mission=%d map=%d", path.mapId, plane);
    return {};
}

uint32_t PathFindPropMap(const PathState& path, uint32_t propIndex, uint32_t propLayer) {
    const auto found = path.data->propMaps.find(PathGetPropKey(propIndex, propLayer));
    return found == path.data->propMaps.end() ? AGENT_PLANE_GROUND : found->second;
}

void PathMapDisable(PathState& path, uint32_t plane) { path.isDisabled[plane] = true; }
void PathMapEnable(PathState& path, uint32_t plane) { path.isDisabled[plane] = false; }

PathTileMap PathBuildTileMap(const PathState& path) {
    const RectF& rect = path.data->params.rect;
    PathTileMap map = {MapGetDims(rect, XY_DIST), {}};
    map.tiles.SetCountRaw(size_t(map.dims.x) * map.dims.y);
    std::ranges::fill(map.tiles, 1);
    if (path.data->maps.IsEmpty()) return map;
    for (const PathTrapezoid& trapezoid : path.data->GetTrapezoids(AGENT_PLANE_GROUND))
        ClearTiles(trapezoid, {rect.x0, rect.y1}, map);
    return map;
}

PathContact PathQueryObstacle(const PathState& path, Coord2f start, Coord2f motion, float radius,
                              const RectF& sweep) {
    return ObstacleGridQuery(path.data->obstacles, path.data->params.rect, start, motion, radius, sweep);
}
