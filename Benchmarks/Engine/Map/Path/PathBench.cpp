// Searches beside Detour, on its own mesh of the same field of blocks; then locating and walking.

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include "Benchmarks/Bench.h"
#include "Tests/Engine/Map/PathFixture/PathField.h"

namespace {

constexpr int SEARCHES = 2000, MAX_CORNERS = 256, MAX_POLYGONS = 2048;

// With Recast's usual steps. Its y is up.
void BuildPolygons(const PathField& field, rcPolyMesh& mesh) {
    constexpr float CELL = 10;
    const RectF& rect = field.rect;
    const float low[] = {rect.x0, -CELL, rect.y0}, high[] = {rect.x1, CELL, rect.y1};
    const float corners[] = {rect.x0, 0, rect.y0, rect.x0, 0, rect.y1,
                             rect.x1, 0, rect.y1, rect.x1, 0, rect.y0};
    const int triangles[] = {0, 1, 2, 0, 2, 3}, side = int(rect.Width() / CELL);
    const unsigned char areas[] = {RC_WALKABLE_AREA, RC_WALKABLE_AREA};
    rcContext context(false);
    rcHeightfield solid;
    rcCompactHeightfield open;
    rcContourSet contours;
    ASSERT(rcCreateHeightfield(&context, solid, side, side, low, high, CELL, 1));
    ASSERT(rcRasterizeTriangles(&context, corners, 4, triangles, areas, 2, solid));
    ASSERT(rcBuildCompactHeightfield(&context, 3, 1, solid, open));
    for (const PathPolygon& block : field.blocks) {
        TArray<float> outline;
        for (const Coord2f corner : block) outline.Append(std::array{corner.x, 0.0f, corner.y});
        rcMarkConvexPolyArea(&context, outline.data(), int(block.Count()), -CELL, CELL, RC_NULL_AREA, open);
    }
    ASSERT(rcBuildDistanceField(&context, open) && rcBuildRegions(&context, open, 0, 64, 400));
    ASSERT(rcBuildContours(&context, open, 1.3f, 0, contours));
    ASSERT(rcBuildPolyMesh(&context, contours, DT_VERTS_PER_POLYGON, mesh));
}

class CDetour {
public:
    explicit CDetour(const PathField& field) {
        rcPolyMesh polygons;
        BuildPolygons(field, polygons);
        std::fill_n(polygons.flags, polygons.npolys, 1);
        dtNavMeshCreateParams params{};
        params.verts = polygons.verts, params.vertCount = polygons.nverts;
        params.polys = polygons.polys, params.polyCount = polygonCount = polygons.npolys;
        params.polyFlags = polygons.flags, params.polyAreas = polygons.areas;
        params.nvp = polygons.nvp, params.cs = polygons.cs, params.ch = polygons.ch;
        params.buildBvTree = true;
        std::copy_n(polygons.bmin, 3, params.bmin);
        std::copy_n(polygons.bmax, 3, params.bmax);
        unsigned char* bytes;
        int size;
        ASSERT(dtCreateNavMeshData(&params, &bytes, &size));
        ASSERT(dtStatusSucceed(m_mesh.init(bytes, size, DT_TILE_FREE_DATA)) &&
               dtStatusSucceed(m_query.init(&m_mesh, UINT16_MAX)));
    }

    void Search(const PathLine& trip) {
        const float start[] = {trip.from.x, 0, trip.from.y}, goal[] = {trip.to.x, 0, trip.to.y};
        const float reach[] = {PATH_BUFFER_DISTANCE, PATH_BUFFER_DISTANCE, PATH_BUFFER_DISTANCE};
        dtPolyRef first, last, corridor[MAX_POLYGONS];
        float corners[MAX_CORNERS * 3];
        int length, count;
        m_query.findNearestPoly(start, reach, &m_filter, &first, nullptr);
        m_query.findNearestPoly(goal, reach, &m_filter, &last, nullptr);
        m_query.findPath(first, last, start, goal, &m_filter, corridor, &length, MAX_POLYGONS);
        ASSERT(length && corridor[length - 1] == last);
        m_query.findStraightPath(start, goal, corridor, length, corners, nullptr, nullptr, &count,
                                 MAX_CORNERS);
    }

    int polygonCount;

private:
    dtNavMesh m_mesh;
    dtNavMeshQuery m_query;
    dtQueryFilter m_filter;
};

}  // namespace

int main() {
    const PathField field = PathMakeBlockField(1, 56, 400);
    PathState path = *field.Build(std::array{Coord2f{field.rect.x0 + 1, field.rect.y0 + 1}});
    CDetour detour(field);
    CRandom random(1);
    const auto pickOpenPoint = [&] {
        for (;;)
            if (const Coord2f point = field.GetRandomPoint(random);
                PathValidatePoint(path, {point.x, point.y}))
                return point;
    };
    TArray<PathLine> trips;
    while (trips.Count() < SEARCHES) trips.Add({pickOpenPoint(), pickOpenPoint()});

    // A few at a time in turns, so that whatever else the machine does meets both.
    constexpr size_t TURN = 50;
    std::array<AgentPoint, MAX_CORNERS> points;
    double ours = 0, theirs = 0;
    for (size_t first = 0; first < trips.Count(); first += TURN) {
        const std::span turn = std::span(trips).subspan(first, TURN);
        const auto search = [&](const PathLine& trip) {
            ASSERT(PathSearch(path, {trip.from.x, trip.from.y}, {trip.to.x, trip.to.y}, 1e6f, points)
                       .reachesGoal);
        };
        const auto seconds = BenchSecondsOfTwo([&] { std::ranges::for_each(turn, search); },
                                               [&] {
                                                   for (const PathLine& trip : turn) detour.Search(trip);
                                               },
                                               1);
        ours += seconds.first, theirs += seconds.second;
    }
    BenchReport(StrPrintf("Search among %u trapezoids (Detour: %d polygons)", path.data->trapezoids.Count(),
                          detour.polygonCount),
                ours / SEARCHES * 1e6, "us", theirs / ours, "times the speed of Detour");

    const auto report = [&](const char* name, auto&& query) {
        const double seconds = BenchSeconds([&] {
            for (const PathLine& trip : trips)
                BenchKeep(query(AgentPoint{trip.from.x, trip.from.y}, trip.Vector()));
        });
        BenchReport(name, seconds / SEARCHES * 1e6, "us");
    };
    report("Locate a point",
           [&](const AgentPoint& point, Coord2f) { return FindPointTrapezoid(path, point); });
    report("Walk 500 units", [&](const AgentPoint& point, Coord2f toward) {
        return PathWalk(path, point, MathNormalize(toward), 500, PATH_WALK_SLIDE, points);
    });
}
