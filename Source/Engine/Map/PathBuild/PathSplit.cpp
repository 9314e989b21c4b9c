#include "Engine/Map/PathBuild/PathSplit.h"

namespace {

constexpr size_t MAX_PIECES = 4'000'000;

RectI GetBounds(const PathSegment& segment) {
    return {std::min(segment.start.x, segment.end.x), segment.end.y, std::max(segment.start.x, segment.end.x),
            segment.start.y};
}

// Square cells over all segments, about as many as these, so that only near things are tested together.
class CCells {
public:
    explicit CCells(std::span<const PathSegment> segments) {
        RectI all = GetBounds(segments[0]);
        for (const PathSegment& segment : segments) all = MathRectUnion(all, GetBounds(segment));
        m_origin = {all.x0, all.y0};
        m_size = int32_t(std::max(all.Width(), all.Height()) / std::sqrt(segments.size())) + 1;
        m_dims = {all.Width() / m_size + 1, all.Height() / m_size + 1};
    }

    size_t Count() const { return size_t(m_dims.x) * m_dims.y; }
    size_t Find(PathFixed point) const { return size_t(GetRow(point.y)) * m_dims.x + GetColumn(point.x); }

    // Visits each cell that holds a point within a step of the segment, and perhaps a few more.
    template <class Visitor>
    void ForEachNear(const PathSegment& segment, Visitor&& visit) const {
        const RectI box = GetBounds(segment);
        const auto getX = [&](int32_t y, int32_t ifLevel) {
            if (!box.Height()) return ifLevel;
            const int64_t down = segment.start.y - std::clamp(y, box.y0, box.y1);
            return segment.start.x + int32_t(segment.Vector().x * down / box.Height());
        };
        for (int32_t row = GetRow(box.y0); row <= GetRow(box.y1); ++row) {
            const int32_t y = m_origin.y + row * m_size;
            const int32_t lower = getX(y - 1, box.x0), upper = getX(y + m_size, box.x1);
            const int32_t last = GetColumn(std::max(lower, upper) + 2);
            for (int32_t column = GetColumn(std::min(lower, upper) - 2); column <= last; ++column)
                visit(size_t(row) * m_dims.x + column);
        }
    }

private:
    int32_t GetColumn(int32_t x) const { return std::clamp((x - m_origin.x) / m_size, 0, m_dims.x - 1); }
    int32_t GetRow(int32_t y) const { return std::clamp((y - m_origin.y) / m_size, 0, m_dims.y - 1); }

    PathFixed m_origin;
    int32_t m_size;
    Coord2i m_dims;
};

// Halves go upward.
int32_t DivideRounding(__int128 numerator, int64_t denominator) {
    if (denominator < 0) numerator = -numerator, denominator = -denominator;
    const __int128 twice = 2 * numerator + denominator, divisor = __int128(2) * denominator;
    return int32_t(twice / divisor - (twice % divisor < 0));
}

// Only where both go on beyond it: the ends are hot anyway.
std::optional<PathFixed> FindCrossing(const PathSegment& a, const PathSegment& b) {
    const auto separates = [](const PathSegment& line, const PathSegment& other) {
        const int64_t start = PathCross(line.Vector(), other.start - line.start);
        const int64_t end = PathCross(line.Vector(), other.end - line.start);
        return (start < 0 && end > 0) || (start > 0 && end < 0);
    };
    if (!separates(a, b) || !separates(b, a)) return {};
    const __int128 along = PathCross(b.start - a.start, b.Vector());
    const int64_t whole = PathCross(a.Vector(), b.Vector());
    return a.start + PathFixed{DivideRounding(along * a.Vector().x, whole),
                               DivideRounding(along * a.Vector().y, whole)};
}

// Whether the segment meets the square of all that is rounded to the point. Of its corners, only the lower
// left one belongs to it.
bool Passes(const PathSegment& segment, PathFixed point) {
    const RectI box = GetBounds(segment);
    if (point.x < box.x0 || point.x > box.x1 || point.y < box.y0 || point.y > box.y1) return false;
    const int64_t offset = 2 * PathCross(segment.Vector(), point - segment.start);
    const int64_t reach = box.Width() + box.Height();
    return std::abs(offset) < reach || (offset == reach && segment.Vector().x > 0);
}

Failure FailTangled(PathFixed point) {
    return Fail("Too many pathing segments cross near (%g, %g)", PathToFloat(point).x, PathToFloat(point).y);
}

// The hot points of each cell, without doubles.
Result<TArray<TArray<PathFixed>>> FindHotPoints(std::span<const PathSegment> segments, const CCells& cells) {
    TArray<TArray<uint32_t>> near;
    TArray<TArray<PathFixed>> hot;
    near.SetCount(cells.Count());
    hot.SetCount(cells.Count());
    size_t crossings = 0;
    for (uint32_t index = 0; index < segments.size(); ++index) {
        const PathSegment& segment = segments[index];
        for (const PathFixed end : {segment.start, segment.end}) hot[cells.Find(end)].Add(end);
        cells.ForEachNear(segment, [&](size_t cell) {
            for (const uint32_t earlier : near[cell]) {
                const std::optional<PathFixed> crossing = FindCrossing(segment, segments[earlier]);
                if (!crossing || cells.Find(*crossing) != cell) continue;
                hot[cell].Add(*crossing);
                ++crossings;
            }
            near[cell].Add(index);
        });
        if (crossings > MAX_PIECES) return FailTangled(segment.start);
    }
    for (TArray<PathFixed>& points : hot) {
        std::ranges::sort(points, PathIsAbove);
        points.SetCount(std::unique(points.begin(), points.end()) - points.begin());
    }
    return hot;
}

// Of segments with the same ends, the earliest stays. The rest comes out sorted.
void RemoveDoubles(TArray<PathSegment>& segments) {
    const auto getEnds = [](const PathSegment& s) {
        return std::tuple(s.start.y, s.start.x, s.end.y, s.end.x);
    };
    std::ranges::stable_sort(segments, {}, getEnds);
    segments.SetCount(std::ranges::unique(segments, {}, getEnds).begin() - segments.begin());
}

}  // namespace

Result<TArray<PathSegment>> PathSplitSegments(std::span<const PathSegment> segments) {
    const CCells cells(segments);
    const TArray<TArray<PathFixed>> hot = TRY(FindHotPoints(segments, cells));
    TArray<PathSegment> pieces;
    TArray<PathFixed> stops;
    for (const PathSegment& segment : segments) {
        stops.Clear();
        cells.ForEachNear(segment, [&](size_t cell) {
            for (const PathFixed point : hot[cell])
                if (Passes(segment, point)) stops.Add(point);
        });
        std::ranges::sort(stops, {}, [&](PathFixed point) {
            return std::abs(point.x - segment.start.x) + std::abs(point.y - segment.start.y);
        });
        for (size_t i = 0; i + 1 < stops.Count(); ++i) {
            // A piece that rounding has turned over has changed its sides, and so can't be part of a portal.
            const bool isUpright = PathIsAbove(stops[i], stops[i + 1]);
            pieces.Add(isUpright ? PathSegment{stops[i], stops[i + 1], segment.portal}
                                 : PathSegment{stops[i + 1], stops[i], PATH_NO_PORTAL});
        }
        if (pieces.Count() > MAX_PIECES) return FailTangled(segment.start);
    }
    RemoveDoubles(pieces);
    return pieces;
}
