#include "Engine/Map/PathBuild/PathFlood.h"

#include "Engine/Map/Base/CellWindow.h"

namespace {

constexpr float WADING_DEPTH = 40;  // z points down, and the water stands at 0
constexpr int32_t LINK_REACH = 2;   // cells
constexpr uint32_t STEEPER_FROM_DETAIL_LEVEL = 2;

std::array<FloodPlace, 3> GetNeighbours(const FloodPlace& place) {
    const int32_t outward = place.half == FLOOD_UPPER_LEFT ? -1 : 1;
    const EFloodHalf other = place.half == FLOOD_UPPER_LEFT ? FLOOD_LOWER_RIGHT : FLOOD_UPPER_LEFT;
    return {{{place.cell + Coord2i{outward, 0}, other},
             {place.cell, other},
             {place.cell + Coord2i{0, outward}, other}}};
}

}  // namespace

CPathFlood::CPathFlood(const MapParams& params, Coord2i samples) : m_dims(samples + Coord2i{2, 2}) {
    constexpr SlopeLimits GENTLE = {0.5235988f, 0.6108653f, 0.2617994f};    // 30°, 35°, 15°
    constexpr SlopeLimits STEEPER = {0.6981317f, 0.7853982f, 0.17453294f};  // 40°, 45°, 10°
    m_limits = params.GetDetailLevel() < STEEPER_FROM_DETAIL_LEVEL ? GENTLE : STEEPER;
    const float left = params.rect.x0 - XY_DIST, top = params.rect.y1 + XY_DIST;
    m_rect = {left, top - XY_DIST * m_dims.y, left + XY_DIST * m_dims.x, top};
    m_triangles.SetCount(size_t(m_dims.x) * m_dims.y * 2);
}

Result<CPathFlood> CPathFlood::Create(const PathBloatInputs& inputs, std::span<const Coord2f> startPoints) {
    const Coord2i samples = inputs.heights.dims;
    if (samples.x < 2 || samples.y < 2 || inputs.heights.samples.size() != size_t(samples.x) * samples.y)
        return Fail("The terrain has no heights");
    if (inputs.linkLines.size() % 2) return Fail("A link line has no end");

    CPathFlood flood(inputs.params, samples);
    flood.Classify(inputs.heights, inputs.params.flags & MAP_FLAG_GROUND_FLOOR);
    GridWalker walker(flood.m_rect, flood.m_dims);
    for (size_t i = 0; i < inputs.linkLines.size(); i += 2)
        for (bool inside = walker.Start(inputs.linkLines[i], inputs.linkLines[i + 1]); inside;
             inside = walker.Next())
            flood.MarkLink(walker.GetCell());
    for (const Coord2f start : startPoints) {
        const Coord2i cell = flood.Locate(start).cell;
        if (std::isnan(start.x + start.y) || !MathRectContains({1, 1, samples.x + 1, samples.y + 1}, cell))
            return Fail("The start point at (%g, %g) lies outside the map", start.x, start.y);
        flood.MarkLink(cell);
    }
    flood.BlockBorder();
    return flood;
}

FloodPlace CPathFlood::Locate(Coord2f point) const {
    const float column = (point.x - m_rect.x0) / XY_DIST, row = (m_rect.y1 - point.y) / XY_DIST;
    const bool isLower = (column - MathFloor(column)) + (row - MathFloor(row)) > 1;
    return {{MathFloorToInt(column), MathFloorToInt(row)}, isLower ? FLOOD_LOWER_RIGHT : FLOOD_UPPER_LEFT};
}

void CPathFlood::Classify(const PathHeights& heights, bool hasFloor) {
    // `square` is the corner with the right angle, and `first` the one that says whether a floor covers it.
    const auto classify = [&](float square, float a, float b, float first) -> Triangle {
        const double riseA = a - square, riseB = b - square;
        const auto slope = float(std::atan(std::sqrt(riseA * riseA + riseB * riseB) / XY_DIST));
        if (hasFloor && first >= 0) return {slope, 0};
        if (std::min({square, a, b}) > WADING_DEPTH || !(slope <= m_limits.blocked))
            return {slope, FLOOD_BLOCKED};
        return {slope, slope > m_limits.steep ? FLOOD_STEEP : 0};
    };
    MapForEachCell({0, 0, heights.dims.x, heights.dims.y}, [&](Coord2i tile) {
        // The last column and row have no samples beyond them, and repeat those before.
        const size_t top = size_t(std::min(tile.y, heights.dims.y - 2)) * heights.dims.x +
                           std::min(tile.x, heights.dims.x - 2);
        const size_t bottom = top + heights.dims.x;
        const float topLeft = heights.samples[top], topRight = heights.samples[top + 1];
        const float bottomLeft = heights.samples[bottom], bottomRight = heights.samples[bottom + 1];
        const std::span<Triangle, 2> cell = GetCell(tile + Coord2i{1, 1});
        cell[FLOOD_UPPER_LEFT] = classify(topLeft, topRight, bottomLeft, topLeft);
        cell[FLOOD_LOWER_RIGHT] = classify(bottomRight, topRight, bottomLeft, topRight);
    });
}

void CPathFlood::MarkLink(Coord2i cell) {
    const RectI around = {cell.x - LINK_REACH, cell.y - LINK_REACH, cell.x + LINK_REACH + 1,
                          cell.y + LINK_REACH + 1};
    MapForEachCell(MathRectIntersect(around, {0, 0, m_dims.x, m_dims.y}), [&](Coord2i near) {
        for (Triangle& triangle : GetCell(near)) triangle.flags |= FLOOD_NEAR_LINK;
    });
    for (Triangle& triangle : GetCell(cell)) triangle.flags = FLOOD_LINK | FLOOD_NEAR_LINK;
}

void CPathFlood::BlockBorder() {
    MapForEachStrip({0, 0, m_dims.x, m_dims.y}, {1, 1, m_dims.x - 1, m_dims.y - 1}, [&](const RectI& strip) {
        MapForEachCell(strip, [&](Coord2i cell) {
            std::ranges::fill(GetCell(cell), Triangle{MATH_PI / 2, FLOOD_BLOCKED});
        });
    });
}

bool CPathFlood::FloodFrom(Coord2f start) {
    const FloodPlace first = Locate(start);
    if (GetFlags(first) & (FLOOD_BLOCKED | FLOOD_REACHED)) return false;
    m_triangles[GetIndex(first)].flags |= FLOOD_REACHED;
    for (TArray<FloodPlace> front = {first}; !front.IsEmpty();) {
        const FloodPlace place = front.Pop();
        const float slope = m_triangles[GetIndex(place)].slope;
        for (const FloodPlace& next : GetNeighbours(place)) {
            Triangle& triangle = m_triangles[GetIndex(next)];
            if (triangle.flags & (FLOOD_BLOCKED | FLOOD_REACHED)) continue;
            if (triangle.flags & FLOOD_STEEP && !(std::abs(triangle.slope - slope) < m_limits.step)) continue;
            triangle.flags |= FLOOD_REACHED;
            front.Add(next);
        }
    }
    return true;
}

bool CPathFlood::CrossesLink(Coord2f from, Coord2f to) const {
    GridWalker walker(m_rect, m_dims);
    for (bool inside = walker.Start(from, to); inside; inside = walker.Next())
        if (GetFlags({walker.GetCell(), FLOOD_UPPER_LEFT}) & FLOOD_LINK) return true;
    return false;
}
