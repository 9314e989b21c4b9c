#include "Engine/Map/Path/PathObstacle.h"

#include "Base/Rtl/Math.h"
#include "Base/Spatial/GridWalker.h"
#include "Engine/Map/Base/CellWindow.h"
#include "Engine/Map/Base/MapParams.h"
#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr float CELL_SIZE = 1024;
// A query looks only into the cells of the moving circle's centre, so those must know of what is this near.
constexpr float REACH = 100;

struct GridHeader {
    uint16_t columns, rows, circleCount;
};

bool IsValid(const PathObstacle& circle) {
    return std::isfinite(circle.center.x) && std::isfinite(circle.center.y) && std::isfinite(circle.radius) &&
           circle.radius >= 0;
}

std::span<const PathObstacle> GetCircles(const PathObstacleGrid& grid, Coord2i at) {
    const PathObstacleGrid::Cell cell = grid.cells[at.y * grid.dims.x + at.x];
    return std::span(grid.circles).subspan(cell.first, cell.count);
}

Result<RectI> GetCellsNear(const RectF& map, const PathObstacle& circle) {
    const auto [x, y] = circle.center;
    const float r = circle.radius;
    const RectF box = MathRectIntersect({x - r - REACH, y - r - REACH, x + r + REACH, y + r + REACH}, map);
    if (!IsValid(circle) || !MathRectIsValid(box))
        return Fail("The obstacle at (%g, %g) of radius %g is no circle on the map", x, y, r);
    if (MathRectIsEmpty(box)) return RectI{};
    return RectI{MathFloorToInt((box.x0 - map.x0) / CELL_SIZE), MathFloorToInt((map.y1 - box.y1) / CELL_SIZE),
                 MathCeilToInt((box.x1 - map.x0) / CELL_SIZE), MathCeilToInt((map.y1 - box.y0) / CELL_SIZE)};
}

float GetContactTime(Coord2f start, Coord2f motion, float radius, const PathObstacle& circle) {
    const Coord2f offset = start - circle.center;
    const float approach = MathDot(motion, offset);
    if (!(approach < 0)) return PathContact::NEVER;
    const float touching = circle.radius + radius;
    const float gap = MathLengthSq(offset) - touching * touching;
    if (gap < 0) return 0;
    const float speedSq = MathLengthSq(motion);
    const float discriminant = approach * approach - speedSq * gap;
    if (!(discriminant > 0) || speedSq == 0) return PathContact::NEVER;
    const float time = (-approach - std::sqrt(discriminant)) / speedSq;
    return time >= 0 ? time : PathContact::NEVER;
}

}  // namespace

Result<PathObstacleGrid> ObstacleGridBuild(const RectF& map, std::span<const PathObstacle> circles) {
    PathObstacleGrid grid;
    grid.dims = {MathCeilToInt(map.Width() / CELL_SIZE), MathCeilToInt(map.Height() / CELL_SIZE)};
    TArray<TArray<PathObstacle>> lists;
    lists.SetCount(size_t(grid.dims.x) * grid.dims.y);
    for (const PathObstacle& circle : circles) {
        if (circle.radius == 0) continue;
        const RectI cells = TRY(GetCellsNear(map, circle));
        MapForEachCell(cells, [&](Coord2i cell) { lists[cell.y * grid.dims.x + cell.x].Add(circle); });
    }
    for (const TArray<PathObstacle>& list : lists) {
        if (list.Count() > UINT8_MAX || grid.circles.Count() + list.Count() > UINT16_MAX)
            return Fail("Too many obstacles near (%g, %g)", list[0].center.x, list[0].center.y);
        grid.cells.Add({uint8_t(list.Count()), uint16_t(grid.circles.Count())});
        grid.circles.Append(list);
    }
    return grid;
}

Result<PathObstacleGrid> ObstacleGridRead(ByteCursor& cursor) {
    const GridHeader header = TRY(MsRead<GridHeader>(cursor));
    PathObstacleGrid grid;
    grid.dims = {header.columns, header.rows};
    grid.cells = TRY(MsReadArray<PathObstacleGrid::Cell>(cursor, uint64_t(header.columns) * header.rows));
    grid.circles = TRY(MsReadArray<PathObstacle>(cursor, header.circleCount));
    for (const PathObstacleGrid::Cell cell : grid.cells)
        if (cell.first + cell.count > header.circleCount)
            return Fail("a cell names obstacles that don't exist");
    if (!std::ranges::all_of(grid.circles, IsValid)) return Fail("an obstacle is no circle");
    return grid;
}

void ObstacleGridWrite(const PathObstacleGrid& grid, ByteWriter& writer) {
    writer.Write(GridHeader{uint16_t(grid.dims.x), uint16_t(grid.dims.y), uint16_t(grid.circles.Count())});
    writer.WriteBytes(std::as_bytes(std::span(grid.cells)));
    writer.WriteBytes(std::as_bytes(std::span(grid.circles)));
}

bool ObstacleGridContains(const PathObstacleGrid& grid, const RectF& map, Coord2f point) {
    if (!(point.x > map.x0 && point.x < map.x1 && point.y > map.y0 && point.y < map.y1)) return false;
    const Coord2i cell = MapGetCell(map, point, CELL_SIZE);
    if (cell.x >= grid.dims.x || cell.y >= grid.dims.y) return false;
    return std::ranges::any_of(GetCircles(grid, cell), [&](const PathObstacle& circle) {
        return circle.radius * circle.radius > MathLengthSq(point - circle.center);
    });
}

PathContact ObstacleGridQuery(const PathObstacleGrid& grid, const RectF& map, Coord2f start, Coord2f motion,
                              float radius, const RectF& sweep) {
    PathContact first;
    if (grid.circles.IsEmpty() || grid.cells.IsEmpty() || motion == Coord2f{0, 0}) return first;
    GridWalker walker(map, grid.dims);
    for (bool inside = walker.StartCircle(start, motion, sweep); inside; inside = walker.Next()) {
        for (const PathObstacle& circle : GetCircles(grid, walker.GetCell()))
            if (const float time = GetContactTime(start, motion, radius, circle); time < first.time)
                first = {time, circle};
        if (first.time != PathContact::NEVER) break;
    }
    return first;
}
