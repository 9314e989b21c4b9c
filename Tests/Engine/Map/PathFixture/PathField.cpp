#include "Tests/Engine/Map/PathFixture/PathField.h"

#include "Base/Rtl/Hash.h"
#include "Engine/Map/Base/CellWindow.h"

namespace {

bool Contains(const PathPolygon& polygon, Coord2f point) {
    bool isInside = false;
    Coord2f a = polygon.Top();
    for (const Coord2f b : polygon) {
        if ((a.y > point.y) != (b.y > point.y) &&
            point.x < a.x + double(point.y - a.y) / (b.y - a.y) * (b.x - a.x))
            isInside = !isInside;
        a = b;
    }
    return isInside;
}

// How far the other line's nearer end is from this one, if its ends lie on both sides.
float GetStraddle(const PathLine& line, const PathLine& other) {
    const Coord2f along = MathNormalize(line.Vector());
    const float from = MathCross(along, other.from - line.from), to = MathCross(along, other.to - line.from);
    return from * to < 0 ? std::min(std::abs(from), std::abs(to)) : 0;
}

}  // namespace

PathPolygon PathMakeRect(const RectF& rect) {
    return {{rect.x0, rect.y0}, {rect.x1, rect.y0}, {rect.x1, rect.y1}, {rect.x0, rect.y1}};
}

void PathAddOutline(TArray<PathPoint>& points, const PathPolygon& polygon, uint32_t plane) {
    for (const Coord2f corner : polygon) points.Add({corner.x, corner.y, 0, plane});
    points.Add({polygon[0].x, polygon[0].y, 0, plane, PATH_POINT_CHAIN_END});
}

PathPoint PathMakeSeed(Coord2f at, uint32_t plane) { return {at.x, at.y, 0, plane, PATH_POINT_SEED}; }

Result<PathState> PathMake(std::span<const PathPoint> points) {
    const ByteArray chunk = TRY(PathBuildFromOutlines(points));
    MsProgress progress;
    return PathLoad(MapParamsCreateDefault({32 * CHUNK_DIMS, 32 * CHUNK_DIMS}), chunk, progress);
}

TArray<PathLine> PathField::GetWalls() const {
    TArray<PathLine> walls = fences;
    const auto add = [&](const PathPolygon& polygon) {
        for (size_t i = 0; i < polygon.Count(); ++i)
            walls.Add({polygon[i], polygon[(i + 1) % polygon.Count()]});
    };
    add(PathMakeRect(rect));
    std::ranges::for_each(blocks, add);
    return walls;
}

bool PathField::IsOpen(Coord2f point) const {
    return point.x > rect.x0 && point.x < rect.x1 && point.y > rect.y0 && point.y < rect.y1 &&
           std::ranges::none_of(blocks, [&](const PathPolygon& block) { return Contains(block, point); });
}

float PathField::GetDistanceToWall(Coord2f point) const {
    float nearestSq = std::numeric_limits<float>::infinity();
    for (const PathLine& wall : GetWalls())
        nearestSq = std::min(nearestSq, MathSegmentDistSq2d(point, wall.from, wall.to));
    return std::sqrt(nearestSq);
}

float PathField::GetDeepestCrossing(const PathLine& line) const {
    float deepest = 0;
    for (const PathLine& wall : GetWalls())
        if (const float depth = GetStraddle(line, wall); depth > deepest)
            deepest = std::max(deepest, std::min(depth, GetStraddle(wall, line)));
    return deepest;
}

PathField::Survey PathField::TakeSurvey() const {
    constexpr float SLIVER = 0.1f;
    const TArray<PathLine> walls = GetWalls();
    TArray<double> ys;
    for (const PathLine& a : walls) {
        ys.Append(std::array<double, 2>{a.from.y, a.to.y});
        for (const PathLine& b : walls)
            if (float s, t; &a < &b && MathLineIntersect2d(a.from, a.Vector(), b.from, b.Vector(), s, t) &&
                            s > 0 && s < 1 && t > 0 && t < 1)
                ys.Add(a.from.y + double(a.Vector().y) * s);
    }
    std::ranges::sort(ys);

    Survey survey;
    for (size_t strip = 0; strip + 1 < ys.Count(); ++strip) {
        const double y = (ys[strip] + ys[strip + 1]) / 2, height = ys[strip + 1] - ys[strip];
        if (!height) continue;
        TArray<double> xs;
        for (const auto& [a, b] : walls)
            if ((a.y > y) != (b.y > y)) xs.Add(a.x + (y - a.y) / (b.y - a.y) * (b.x - a.x));
        std::ranges::sort(xs);
        for (size_t i = 0; i + 1 < xs.Count(); ++i) {
            const Coord2f middle = {float((xs[i] + xs[i + 1]) / 2), float(y)};
            if (!IsOpen(middle)) continue;
            survey.area += (xs[i + 1] - xs[i]) * height;
            const auto isNear = [&](const PathLine& wall) {
                return MathSegmentDistSq2d(middle, wall.from, wall.to) < SLIVER * SLIVER;
            };
            if (std::ranges::none_of(walls, isNear)) survey.openPoints.Add(middle);
        }
    }
    return survey;
}

Result<PathState> PathField::Build(std::span<const Coord2f> seeds) const {
    TArray<PathPoint> points;
    for (const auto& [from, to] : GetWalls())
        if (from != to)
            points.Append(std::array<PathPoint, 2>{
                {{from.x, from.y}, {to.x, to.y, 0, AGENT_PLANE_GROUND, PATH_POINT_CHAIN_END}}});
    for (const Coord2f seed : seeds) points.Add(PathMakeSeed(seed));
    return PathMake(points);
}

Coord2f PathField::GetRandomPoint(CRandom& random) const {
    return {rect.x0 + random.GetFloat() * rect.Width(), rect.y0 + random.GetFloat() * rect.Height()};
}

PathField PathMakeTangledField(uint32_t seed) {
    constexpr int32_t SIDE = 1200;
    CRandom random(HashValue(seed) >> 1);
    const int32_t step = std::array{100, 100, 60, 24, 1}[seed % 5];
    const Coord2f origin = Coord2f{float(random.GetRange(-3, 2)), float(random.GetRange(-3, 2))} * (SIDE / 2);
    const auto pick = [&](Coord2f around, int32_t reach) {
        const auto offset = [&] { return float(random.GetRange(-reach / step, reach / step) * step); };
        return around + Coord2f{offset(), offset()};
    };
    PathField field = {
        {origin.x - SIDE / 2, origin.y - SIDE / 2, origin.x + SIDE / 2, origin.y + SIDE / 2}, {}, {}};
    for (int32_t count = random.GetRange(4, 14); count--;) {
        const Coord2f a = pick(origin, SIDE / 2), b = pick(a, SIDE / 4);
        switch (random.GetRange(0, 6)) {
            case 0:
            case 1: field.blocks.Add(PathMakeRect({a.x, a.y, b.x, b.y})); break;
            case 2: field.blocks.Add({a, b, pick(a, SIDE / 4)}); break;
            case 3: field.blocks.Add({a, b, pick(a, SIDE / 4), pick(a, SIDE / 4), pick(a, SIDE / 4)}); break;
            case 4: field.fences.Add({a, b}); break;
            case 5: field.fences.Add({a, {b.x, a.y}}); break;
            default:
                if (!field.blocks.IsEmpty()) field.blocks.Add(field.blocks.Top());
        }
    }
    return field;
}

PathField PathMakeBlockField(uint32_t seed, int32_t squares, float squareSize) {
    CRandom random(seed);
    const float half = float(squares) * squareSize / 2;
    PathField field = {{-half, -half, half, half}, {}, {}};
    const auto between = [&](float low, float high) {
        return std::lerp(low, high, random.GetFloat()) * squareSize;
    };
    MapForEachCell({0, 0, squares, squares}, [&](Coord2i square) {
        const Coord2f center = {square.x * squareSize - half + between(0.42f, 0.58f),
                                square.y * squareSize - half + between(0.42f, 0.58f)};
        const Coord2f along = MathNormalize(Coord2f{between(0.01f, 1), between(0, 1)});
        const Coord2f a = along * between(0.1f, 0.28f), b = Coord2f{-along.y, along.x} * between(0.1f, 0.28f);
        PathPolygon& block = field.blocks.Emplace();
        for (const Coord2f corner : {center - a - b, center + a - b, center + a + b, center - a + b})
            block.Add({MathRound(corner.x), MathRound(corner.y)});
    });
    return field;
}
