// Questions about the surface that is drawn. All take one walk over a chunk's triangles, and differ in the
// shape that they look under.
#include "Base/Spatial/GridWalker.h"
#include "Engine/Map/Terrain/Ground/TrnShapes.h"
#include "Engine/Map/Terrain/TerrainObject.h"

namespace {

constexpr size_t TRIANGLE_CORNERS_END = 16 * 1024;
constexpr float LINE_STEP_MIN = 0.1f;  // nearer points of a line count as one

// Chunks that aren't drawn have the ground's own triangles.
const TrnMesh& GetMesh(CTerrain& terrain, Coord2i chunk) {
    static const TrnMesh s_full(TrnGetAllBoxes());
    const TrnMesh* mesh = terrain.update.FinishChunk(chunk);
    return mesh ? *mesh : s_full;
}

// Visits the triangles of the boxes for whose rectangles mayTouch is true.
template <class Filter, class Visitor>
void WalkChunk(CTerrain& terrain, Coord2i chunk, Filter&& mayTouch, Visitor&& visit) {
    const RectF rect = MapGetCellRect(terrain.ground.mapRect, chunk, CHUNK_DIMS);
    const auto isWanted = [&](const TrnBox& box) {
        const float west = rect.x0 + XY_DIST * box.origin.x, north = rect.y1 - XY_DIST * box.origin.y;
        return mayTouch(RectF{west, north - XY_DIST * box.size, west + XY_DIST * box.size, north});
    };
    const auto toWorld = [&](Coord2i sample) {
        return terrain.ground.GetPosition(chunk * CHUNK_SIZE + sample);
    };
    GetMesh(terrain, chunk).Walk(isWanted, [&](const TrnMeshTriangle& corners) {
        visit(TrnTriangle{toWorld(corners[0]), toWorld(corners[1]), toWorld(corners[2])});
    });
}

template <class Visitor>
void WalkBounds(CTerrain& terrain, const RectI& chunks, const RectF& bounds, Visitor&& visit) {
    const auto overlaps = [&](const RectF& box) { return MathRectOverlap(box, bounds); };
    MapForEachCell(chunks, [&](Coord2i chunk) { WalkChunk(terrain, chunk, overlaps, visit); });
}

// Whether one of a convex polygon's edges has all the points outside it. Either winding will do.
bool HasSeparatingEdge(std::span<const Coord2f> polygon, std::span<const Coord2f> points) {
    const float winding = MathCross(polygon[2] - polygon[0], polygon.back() - polygon[1]);
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Coord2f edge = polygon[(i + 1) % polygon.size()] - polygon[i];
        if (std::ranges::all_of(
                points, [&](Coord2f point) { return MathCross(edge, point - polygon[i]) * winding < 0; }))
            return true;
    }
    return false;
}

template <class Filter>
bool UpdateTriangles(CTerrain& terrain, const RectF& bounds, Filter&& touches, TArray<Coord3f>& triangles) {
    TArray<Coord3f>& found = terrain.foundVertices;
    found.Clear();
    const RectI chunks = MathRectIntersect(TrnGetCells(terrain.ground, bounds, CHUNK_DIMS),
                                           terrain.update.GetChunks().GetRect());
    WalkBounds(terrain, chunks, bounds, [&](const TrnTriangle& triangle) {
        if (found.Count() < TRIANGLE_CORNERS_END && touches(triangle)) found.Append(triangle);
    });
    if (found.Count() >= TRIANGLE_CORNERS_END) found.Clear();
    if (found == triangles && !found.IsEmpty()) return false;
    triangles = found;
    return true;
}

// Collects where a line crosses the edges of triangles, and the surface at its two ends.
class CLineProfile {
public:
    CLineProfile(Coord2f start, Coord2f end, TArray<Coord3f>& points)
        : m_start(start), m_end(end), m_points(points) {}

    bool MayTouch(const RectF& box) const {
        return GridWalker({box.x0 - MARGIN, box.y0 - MARGIN, box.x1 + MARGIN, box.y1 + MARGIN}, {1, 1})
            .Start(m_start, m_end);
    }

    // Cuts the line down to the triangle.
    void Add(const TrnTriangle& triangle) {
        double entry = 0, exit = 1;
        for (size_t i = 0; i < 3; ++i) {
            const Point from = ToPoint(triangle[i]), edge = ToPoint(triangle[(i + 1) % 3]) - from;
            const auto outside = [&](Coord2f point) {
                return edge.x * (point.y - from.y) - edge.y * (point.x - from.x);
            };
            const double before = outside(m_start), after = outside(m_end);
            if (before > 0 && after > 0) return;
            if (before > 0) entry = std::max(entry, before / (before - after));
            if (after > 0) exit = std::min(exit, before / (before - after));
        }
        if (entry > exit) return;
        const Coord3f up = MathCross(triangle[2] - triangle[1], triangle[0] - triangle[1]);
        for (const double t : {entry, exit}) {
            const double x = m_start.x + (double{m_end.x} - m_start.x) * t,
                         y = m_start.y + (double{m_end.y} - m_start.y) * t;
            const double z = triangle[0].z - (up.x * (x - triangle[0].x) + up.y * (y - triangle[0].y)) / up.z;
            m_points.Add({static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)});
        }
    }

    void Sort() {
        const Coord2f direction = MathNormalize(m_end - m_start);
        std::ranges::sort(m_points, {}, [&](const Coord3f& point) {
            return MathDot(TrnFlatten(point) - m_start, direction);
        });
    }

private:
    using Point = TCoord2<double>;
    static constexpr float MARGIN = 1;

    static Point ToPoint(const Coord3f& point) { return {point.x, point.y}; }

    const Coord2f m_start, m_end;
    TArray<Coord3f>& m_points;
};

}  // namespace

std::optional<float> TrnQuerySurfaceAltitude(CTerrain& terrain, const TrnCircle& circle) {
    const TrnCircle footprint = TrnGetFootprint(circle);
    const RectI chunks = TrnGetCells(terrain.ground, footprint.GetBounds(), CHUNK_DIMS);
    if (MathRectIsEmpty(chunks)) return {};
    CTrnDiscProbe probe(footprint);
    WalkBounds(terrain, chunks, footprint.GetBounds(),
               [&](const TrnTriangle& triangle) { probe.Add(triangle); });
    return TrnGetAltitude(terrain.ground, probe);
}

bool TrnQueryLine(CTerrain& terrain, Coord2f start, Coord2f end, TArray<Coord3f>& lineVertices) {
    TArray<Coord3f>& points = terrain.foundVertices;
    points.Clear();
    CLineProfile profile(start, end, points);
    GridWalker chunks(terrain.ground.mapRect, terrain.ground.chunkDims);
    const bool meetsTerrain = chunks.Start(start, end);
    for (bool inside = meetsTerrain; inside; inside = chunks.Next())
        if (terrain.update.GetChunks().Find(chunks.GetCell()))
            WalkChunk(
                terrain, chunks.GetCell(), [&](const RectF& box) { return profile.MayTouch(box); },
                [&](const TrnTriangle& triangle) { profile.Add(triangle); });
    // Also beside the map, and over chunks that aren't drawn.
    if (meetsTerrain)
        points.Add({start.x, start.y, TrnQuerySurfaceAltitude(terrain, {start, 0}).value_or(0.0f)});
    profile.Sort();

    lineVertices.Clear();
    for (size_t i = 0; i < points.Count(); ++i) {
        const Coord3f step = i + 1 < points.Count() ? points[i + 1] - points[i] : Coord3f{1, 1, 1};
        if (std::max({std::abs(step.x), std::abs(step.y), std::abs(step.z)}) > LINE_STEP_MIN)
            lineVertices.Add(points[i]);
    }
    if (lineVertices.Count() < 2) lineVertices = {{start.x, start.y, 0}, {end.x, end.y, 0}};
    return meetsTerrain;
}

bool TrnQueryGeoMeshCircle(CTerrain& terrain, const TrnCircle& circle, TArray<Coord3f>& triangles) {
    CTrnDiscProbe probe(circle);
    const auto touches = [&](const TrnTriangle& triangle) { return probe.Add(triangle); };
    return UpdateTriangles(terrain, circle.GetBounds(), touches, triangles);
}

bool TrnQueryGeoMeshQuad(CTerrain& terrain, const TrnQuad& quad, TArray<Coord3f>& triangles) {
    const auto [west, east] = std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x});
    const auto [south, north] = std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y});
    const auto touches = [&](const TrnTriangle& triangle) {
        const Coord2f corners[] = {TrnFlatten(triangle[0]), TrnFlatten(triangle[1]), TrnFlatten(triangle[2])};
        return !HasSeparatingEdge(quad, corners) && !HasSeparatingEdge(corners, quad);
    };
    return UpdateTriangles(terrain, {west, south, east, north}, touches, triangles);
}
