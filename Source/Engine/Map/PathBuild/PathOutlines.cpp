#include "Engine/Map/PathBuild/PathOutlines.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Random.h"
#include "Engine/Map/PathBuild/PathFlood.h"

namespace {

constexpr int32_t START_POINT_GRID = 4;
constexpr float COORDINATE_LIMIT = 131071;

Result<void> CheckRange(Coord2f point) {
    if (std::abs(point.x) < COORDINATE_LIMIT && std::abs(point.y) < COORDINATE_LIMIT) return {};
    return Fail("The pathing point at (%g, %g) is out of range", point.x, point.y);
}

Result<void> AddSegment(const PathPoint& from, Coord2f to, PathOutlines& outlines) {
    TRY(CheckRange(from.Xy()));
    TRY(CheckRange(to));
    PathSegment segment = {{from.x, from.y}, {to.x, to.y}, PATH_NO_PORTAL};
    if (segment.start == segment.end) {
        LogPrintf(LOG_DEBUG, "Degenerate pathing segment at (%g, %g)", to.x, to.y);
        return {};
    }
    uint8_t left = PATH_PORTAL_SIDE_LEFT, right = PATH_PORTAL_SIDE_RIGHT;
    if (PathIsAbove(segment.end, segment.start)) {
        std::swap(segment.start, segment.end);
        std::swap(left, right);
    }
    if (from.flags & PATH_POINT_PORTAL) {
        if (outlines.portals.Count() == PATH_NO_PORTAL)
            return Fail("Too many portals at (%g, %g)", from.x, from.y);
        const uint8_t sides = (from.flags & PATH_POINT_PORTAL_LEFT ? left : 0) |
                              (from.flags & PATH_POINT_PORTAL_RIGHT ? right : 0);
        segment.portal = uint16_t(outlines.portals.Add({from.pairPlane, from.portalId, sides}));
    }
    outlines.segments.Add(segment);
    return {};
}

// In a random order, the decomposition's graph stays shallow.
void Shuffle(TArray<PathSegment>& segments) {
    CRandom random(0);
    for (size_t i = segments.Count(); i--;)
        std::swap(segments[i], segments[random.GetUnsigned() % segments.Count()]);
}

Result<void> AddTerrain(const PathBloatInputs& inputs, std::span<const Coord2f> startPoints,
                        PathOutlines& ground) {
    constexpr size_t MAX_SEGMENTS = 4'000'000;
    CPathFlood flood = TRY(CPathFlood::Create(inputs, startPoints));
    TArray<TArray<Coord2f>> loops;
    for (const Coord2f start : startPoints) {
        if (flood.FloodFrom(start)) loops = PathTraceBoundary(flood);
        if (ground.segments.Count() > MAX_SEGMENTS)
            return Fail("Too many start points: the limit was reached at (%g, %g)", start.x, start.y);
        // Those of all start points: each changes the order in which the segments are inserted.
        for (const TArray<Coord2f>& loop : loops)
            for (size_t i = 0; i + 1 < loop.Count(); ++i)
                TRY(AddSegment({loop[i].x, loop[i].y}, loop[i + 1], ground));
    }
    if (ground.segments.IsEmpty()) return Fail("No start point reaches any ground");
    Shuffle(ground.segments);
    const auto snap = [](float value) {
        return float(MathRoundToInt(value) / START_POINT_GRID * START_POINT_GRID);
    };
    for (const Coord2f start : startPoints) {
        TRY(CheckRange(start));
        ground.seedPoints.Add({snap(start.x), snap(start.y)});
    }
    return {};
}

}  // namespace

Result<void> PathAddPoints(std::span<const PathPoint> points, TArray<PathOutlines>& planes) {
    for (size_t i = 0; i < points.size(); ++i) {
        const PathPoint& point = points[i];
        const auto plane = uint16_t(point.plane);
        if (plane == UINT16_MAX) return Fail("Too many planes at (%g, %g)", point.x, point.y);
        if (plane >= planes.Count()) planes.SetCount(plane + 1);
        if (point.flags & PATH_POINT_SEED) {
            TRY(CheckRange(point.Xy()));
            planes[plane].seedPoints.Add(point.Xy());
        } else if (!(point.flags & PATH_POINT_CHAIN_END) && i + 1 < points.size()) {
            TRY(AddSegment(point, points[i + 1].Xy(), planes[plane]));
        }
    }
    return {};
}

Result<TArray<PathOutlines>> PathGatherSegments(const PathBloatInputs& inputs,
                                                std::span<const Coord2f> startPoints) {
    if (inputs.planeProps.size() > UINT16_MAX) return Fail("Too many planes: %u", inputs.planeProps.size());
    TArray<PathOutlines> planes;
    planes.SetCount(std::max<size_t>(inputs.planeProps.size(), 1));
    const size_t announced = planes.Count();
    TRY(AddTerrain(inputs, startPoints, planes[AGENT_PLANE_GROUND]));
    TRY(PathAddPoints(inputs.points, planes));
    if (planes.Count() > announced) return Fail("Plane %u belongs to no prop", planes.Count() - 1);
    return planes;
}
