// Segments against the ground. The segment's clearance over the ground is linear above each triangle, and the
// hit is where it comes down to 0. Each piece begins with the clearance that the last one ended with, so that
// nothing slips through between two triangles.
#include "Base/Spatial/GridWalker.h"
#include "Engine/Map/Terrain/Ground/TrnQuery.h"

namespace {

constexpr float DISTANCE_MAX = 40000;

class CSegment {
public:
    CSegment(const TrnGround& ground, const Coord3f& start, const Coord3f& end)
        : m_ground(ground),
          m_from{start.x, start.y},
          m_to{end.x, end.y},
          m_start(ToTiles(start)),
          m_delta(ToTiles(end) - m_start) {}

    std::optional<float> FindHit() {
        GridWalker chunks(m_ground.mapRect, m_ground.chunkDims);
        for (bool inside = chunks.Start(m_from, m_to); inside; inside = chunks.Next()) {
            const TrnHeightRange range = m_ground.heightRanges[m_ground.GetChunkIndex(chunks.GetCell())];
            const double entry = At(chunks.GetEntry()).z, exit = At(chunks.GetExit()).z;
            if (std::max(entry, exit) < range.min - MARGIN || std::min(entry, exit) > range.max + MARGIN)
                m_clearance.reset();
            else if (const auto hit = FindHitInChunk(chunks.GetCell() * CHUNK_SIZE, chunks.GetRect()))
                return static_cast<float>(*hit);
        }
        return {};
    }

private:
    using Point = TCoord3<double>;  // x and y count tiles, as the grid does
    static constexpr double MARGIN = 0.01;

    Point ToTiles(const Coord3f& point) const {
        return {(double{point.x} - m_ground.mapRect.x0) / XY_DIST,
                (double{m_ground.mapRect.y1} - point.y) / XY_DIST, point.z};
    }
    Point At(double t) const { return m_start + m_delta * t; }

    std::optional<double> FindHitInChunk(Coord2i firstTile, const RectF& rect) {
        GridWalker tiles(rect, {CHUNK_SIZE, CHUNK_SIZE});
        for (bool inside = tiles.Start(m_from, m_to); inside; inside = tiles.Next())
            if (const auto hit =
                    FindHitInTile(firstTile + tiles.GetCell(), tiles.GetEntry(), tiles.GetExit()))
                return hit;
        return {};
    }

    std::optional<double> FindHitInTile(Coord2i tile, double entry, double exit) {
        const float *north = &m_ground.heights[tile], *south = north + m_ground.heights.GetStride();
        const double summit = std::min({north[0], north[1], south[0], south[1]});
        if (std::max(At(entry).z, At(exit).z) < summit - MARGIN) {
            m_clearance.reset();
            return {};
        }

        const Point start = m_start - Point{double(tile.x), double(tile.y), 0};
        const auto getClearance = [&](double t) {
            const auto [u, v, z] = start + m_delta * t;
            return u + v <= 1
                       ? north[0] + u * (north[1] - north[0]) + v * (south[0] - north[0]) - z
                       : south[1] + (1 - u) * (south[0] - south[1]) + (1 - v) * (north[1] - south[1]) - z;
        };
        if (!m_clearance) m_clearance = getClearance(entry);
        const double diagonal = (1 - start.x - start.y) / (m_delta.x + m_delta.y);
        if (diagonal > entry && diagonal < exit) {
            if (const auto hit = Advance(entry, diagonal, getClearance(diagonal))) return hit;
            entry = diagonal;
        }
        return Advance(entry, exit, getClearance(exit));
    }

    std::optional<double> Advance(double from, double to, double after) {
        const double before = *std::exchange(m_clearance, after);
        // A segment that only starts on the ground, or comes up through it, goes on.
        if (!(before >= 0 && after <= 0) || (from == to && before == after)) return {};
        return before == after ? from : from + (to - from) * before / (before - after);
    }

    const TrnGround& m_ground;
    const Coord2f m_from, m_to;
    const Point m_start, m_delta;
    std::optional<double> m_clearance;  // where the walk stands
};

std::optional<float> FindFloorHit(const TrnGround& ground, const Coord3f& start, const Coord3f& end) {
    if (!(ground.flags & MAP_FLAG_GROUND_FLOOR) || !(start.z <= 0 && end.z >= 0)) return {};
    const float t = start.z == end.z ? 0 : start.z / (start.z - end.z);
    const Coord3f hit = start + (end - start) * t;
    if (!MathRectContains(ground.mapRect, {hit.x, hit.y})) return {};
    return t;
}

}  // namespace

std::optional<float> TrnQueryIntersectSimple(const TrnGround& ground, const Coord3f& start,
                                             const Coord3f& end) {
    if (!std::isfinite(start.z + end.z)) return {};
    const std::optional<float> hit = CSegment(ground, start, end).FindHit(),
                               floor = FindFloorHit(ground, start, end);
    return hit && floor ? std::min(hit, floor) : hit ? hit : floor;
}

std::optional<float> TrnQueryIntersect(const TrnGround& ground, const Coord3f& start,
                                       const Coord3f& direction, float distance) {
    distance = std::min(distance, DISTANCE_MAX);
    const std::optional<float> t = TrnQueryIntersectSimple(ground, start, start + direction * distance);
    if (!t) return {};
    return *t * distance;
}
