#include "Engine/Map/Route/PeObject.h"

#include "Base/Rtl/Log.h"
#include "Engine/Map/PathBuild/PathBloat.h"

namespace {

using Coord2d = TCoord2<double>;

constexpr Coord2i AGENT_SHAPE[] = {{0, 10}, {10, 3}, {10, -3}, {0, -10}, {-10, -3}, {-10, 3}};
constexpr float FURTHEST = 1e7f;  // of a point or a motion: sums of them must fit an integer

bool IsUsable(Coord2f point) { return std::abs(point.x) < FURTHEST && std::abs(point.y) < FURTHEST; }
Coord2i Round(Coord2d point) { return {int32_t(std::round(point.x)), int32_t(std::round(point.y))}; }
Coord2d ToDouble(Coord2i point) { return {double(point.x), double(point.y)}; }
AgentPoint ToAgentPoint(Coord2i point) { return {float(point.x), float(point.y)}; }

std::optional<NavMeshPosition> Locate(const PeObject& object, const AgentPoint& point) {
    ASSERT(PeIsLoaded(object));
    if (!IsUsable(point.Xy())) return {};
    const NavMeshPosition position = object.mesh->Locate(Round({point.x, point.y}));
    return position.cell == NAV_MESH_NO_CELL ? std::nullopt : std::optional(position);
}

// One unit along the axis that leads to the wall's free side most directly.
Coord2i GetStepAway(const NavMeshLine& wall) {
    const Coord2i along = wall.Vector();
    return std::abs(along.x) < std::abs(along.y) ? Coord2i{along.y <= 0 ? 1 : -1, 0}
                                                 : Coord2i{0, along.x < 0 ? -1 : 1};
}

Coord2i GetContact(const NavMeshLine& wall, Coord2i from, Coord2i to) {
    const NavMeshLine motion = {from, to};
    const int64_t atStart = motion.GetDepth(wall.from), atEnd = motion.GetDepth(wall.to);
    Coord2i contact = from;
    if (atStart != atEnd) {
        const Coord2d exact =
            ToDouble(wall.from) + ToDouble(wall.Vector()) * (double(atStart) / double(atStart - atEnd));
        contact = {int32_t(exact.x), int32_t(exact.y)};
    }
    return wall.GetDepth(contact) > 0 ? contact + GetStepAway(wall) : contact;
}

Result<PeObject> Prepare(std::span<const std::byte> chunk) {
    CNavMesh mesh = TRY(CNavMesh::Load(chunk, AGENT_SHAPE));
    TArray<PathPoint> points;
    for (const CNavMesh::Border& border : mesh.GetBorders())
        for (const NavMeshLine& line : border.outline) {
            points.Add({float(line.from.x), float(line.from.y)});
            points.Add({.x = float(line.to.x), .y = float(line.to.y), .flags = PATH_POINT_CHAIN_END});
        }
    for (const Coord2f open : mesh.FindOpenPoints())
        points.Add({.x = open.x, .y = open.y, .flags = PATH_POINT_SEED});
    const ByteArray paths = TRY(PathBuildFromOutlines(points));
    MsProgress unreported;
    return PeObject{std::move(mesh), TRY(PathLoad({}, paths, unreported))};
}

}  // namespace

Result<PeObject> PeLoad(std::span<const std::byte> chunk) {
    if (!NavMeshIsKnownFormat(chunk)) return PeCreateDefault();
    Result<PeObject> object = Prepare(chunk);
    if (!object) LogPrintf(LOG_ERROR, "Path error (%S): %S", "mesh", object.Error());
    return object;
}

size_t PeWalk(const PeObject& object, const AgentPoint& start, Coord2f motion, EPathWalk mode,
              std::span<AgentPoint> points) {
    constexpr size_t MAX_PASSES = 2;
    const std::optional<NavMeshPosition> located = Locate(object, start);
    if (!located || !IsUsable(motion)) return 0;
    Coord2i position = located->point;
    Coord2d remaining = {motion.x, motion.y};
    size_t count = 0;
    while (count < std::min(points.size(), MAX_PASSES)) {
        const Coord2i target = Round(ToDouble(position) + remaining);
        const std::optional<NavMeshLine> wall = object.mesh->FindFirstCollision(position, target);
        position = wall ? GetContact(*wall, position, target) : target;
        points[count++] = ToAgentPoint(position);
        if (!wall || mode == PATH_WALK_SINGLE_STEP) break;

        const Coord2d along = ToDouble(wall->Vector());
        remaining = along * ((along.x * remaining.x + along.y * remaining.y) /
                             (along.x * along.x + along.y * along.y));
        if (wall->GetDepth(position + Round(remaining)) > 0) remaining += ToDouble(GetStepAway(*wall));
    }
    return count;
}

size_t PeFindPath(PeObject& object, const AgentPoint& start, const AgentPoint& goal,
                  std::span<AgentPoint> points) {
    const std::optional<NavMeshPosition> from = Locate(object, start), to = Locate(object, goal);
    if (!from || !to || points.empty()) return 0;
    const PathRoute route =
        PathSearch(*object.paths, ToAgentPoint(from->point), ToAgentPoint(to->point), FURTHEST, points);
    if (!route.reachesGoal) return 0;
    for (AgentPoint& point : points.first(route.count)) point = ToAgentPoint(Round({point.x, point.y}));
    return route.count;
}

std::optional<float> PeQueryAltitude(const PeObject& object, const AgentPoint& point) {
    const std::optional<NavMeshPosition> position = Locate(object, point);
    return position ? std::optional(-object.mesh->GetHeight(*position)) : std::nullopt;
}
