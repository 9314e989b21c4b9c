#include "Engine/Map/Terrain/Ground/TrnQuery.h"

#include "Engine/Map/Terrain/Ground/TrnShapes.h"

std::optional<float> TrnQueryAltitude(const TrnGround& ground, const TrnCircle& circle, Coord3f* normal) {
    const TrnCircle footprint = TrnGetFootprint(circle);
    const RectI tiles = TrnGetCells(ground, footprint.GetBounds(), XY_DIST);
    if (MathRectIsEmpty(tiles)) return {};

    CTrnDiscProbe probe(footprint);
    Coord3f normalSum{};
    TrnForEachTriangle(ground, tiles, [&](const TrnTriangle& triangle) {
        if (probe.Add(triangle) && normal) normalSum += TrnTriangleNormal(triangle);
    });
    const std::optional<float> altitude = TrnGetAltitude(ground, probe);
    if (normal && altitude)
        *normal = *altitude < probe.GetAltitude() ? TRN_UP : MathNormalizeRoughly(normalSum);
    return altitude;
}

Coord3f TrnQueryGeoCellNormal(const TrnGround& ground, Coord2f point) {
    const Coord2i tile = MapGetCellClamped(ground.mapRect, point, XY_DIST);
    const Coord3f corner = ground.GetPosition(tile);
    const float northEast = ground.heights[tile + Coord2i{1, 0}],
                southWest = ground.heights[tile + Coord2i{0, 1}];
    const float southEast = ground.heights[tile + Coord2i{1, 1}];
    const bool isSouthEast = (point.x - corner.x) + (corner.y - point.y) > XY_DIST;
    const Coord3f up = isSouthEast ? Coord3f{southEast - southWest, northEast - southEast, -XY_DIST}
                                   : Coord3f{northEast - corner.z, corner.z - southWest, -XY_DIST};
    return MathNormalize(up * XY_DIST);
}

Coord3f TrnQueryGeoCircle(const TrnGround& ground, const TrnCircle& circle) {
    ASSERT(circle.radius >= 0);
    if (circle.radius < XY_DIST) return TrnQueryGeoCellNormal(ground, circle.center);

    const RectI inner = {1, 1, ground.dims.x - 1, ground.dims.y - 1};
    Coord3f sum{};
    MapForEachCell(
        MathRectIntersect(TrnGetCells(ground, circle.GetBounds(), XY_DIST), inner), [&](Coord2i sample) {
            const Coord3f position = ground.GetPosition(sample);
            const float distanceSq = MathLengthSq(Coord2f{position.x, position.y} - circle.center);
            const float weight = 1 - distanceSq / (circle.radius * circle.radius);
            if (!(weight > 0)) return;
            const auto slope = [&](Coord2i step) {
                return ground.heights[sample + step] - ground.heights[sample - step];
            };
            sum +=
                MathNormalizeRoughly(Coord3f{slope({1, 0}), slope({0, -1}), -2 * XY_DIST} * (2 * XY_DIST)) *
                weight;
        });
    return sum.z < 0 ? MathNormalizeRoughly(sum) : TrnQueryGeoCellNormal(ground, circle.center);
}

std::optional<Coord2i> TrnQueryTileCoord(const TrnGround& ground, Coord2f point) {
    const Coord2f tiles = {(point.x - ground.mapRect.x0) / XY_DIST, (ground.mapRect.y1 - point.y) / XY_DIST};
    if (!(tiles.x >= -0.5f && tiles.y >= -0.5f && tiles.x < ground.dims.x + 0.5f &&
          tiles.y < ground.dims.y + 0.5f))
        return {};
    return Coord2i{std::max(MathRoundToInt(tiles.x), 0), std::max(MathRoundToInt(tiles.y), 0)};
}

Coord2f TrnGetElementSize(EMapElement element) {
    switch (element) {
        case MAP_ELEMENT_CHUNK: return {CHUNK_DIMS, CHUNK_DIMS};
        case MAP_ELEMENT_SAMPLE: return {XY_DIST, XY_DIST};
        default: ASSERT_NO_CASE(element);
    }
}

TrnVertices TrnQueryVertices(const TrnGround& ground, const RectF& worldRect, uint32_t alignment) {
    ASSERT(worldRect.x1 >= worldRect.x0 && worldRect.y1 >= worldRect.y0);
    ASSERT(MathBitCount(alignment) == 1);
    const RectF& map = ground.mapRect;
    const auto nearest = [](float distance) { return MathRoundToInt(distance / XY_DIST); };
    const auto count = [](float from, float to) {
        return MathRoundToInt(MathRound(to / XY_DIST) - MathRound(from / XY_DIST) + 1);
    };
    const Coord2f half = {worldRect.Width() / 2, worldRect.Height() / 2};
    const Coord2f center = {XY_DIST * nearest(worldRect.x0 + half.x),
                            XY_DIST * nearest(worldRect.y0 + half.y)};
    const RectF snapped = {center.x - half.x, center.y - half.y, center.x + half.x, center.y + half.y};
    TrnVertices vertices = {.rect = {},
                            .center = {nearest(center.x - map.x0), nearest(map.y1 - center.y)},
                            .size = {count(snapped.x0, snapped.x1), count(snapped.y0, snapped.y1)}};

    const RectF part = MathRectIntersect(snapped, map);
    if (!MathRectIsValid(part)) return vertices;
    RectI rect = {nearest(part.x0 - map.x0), nearest(map.y1 - part.y1), nearest(part.x1 - map.x0) + 1,
                  nearest(map.y1 - part.y0) + 1};
    if (const auto step = static_cast<int32_t>(alignment); step > 1)
        rect = {rect.x0 & -step, rect.y0 & -step,
                std::min(MathNextMultiplePow2(rect.x1, step), ground.dims.x),
                std::min(MathNextMultiplePow2(rect.y1, step), ground.dims.y)};
    if (!MathRectIsEmpty(rect)) vertices.rect = rect;
    return vertices;
}
