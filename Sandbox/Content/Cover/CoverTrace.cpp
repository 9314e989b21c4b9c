#include "Sandbox/Content/Cover/CoverTrace.h"

#include <map>

#include "Engine/Map/Terrain/Ground/TrnGrid.h"
#include "Engine/Map/Zones/Data/ZnFormat.h"

namespace {

// Keeps samples off the lines of the zones' rasters, which would lose the squares along such an edge.
constexpr float STEP = 128, OFFSET = 31;
constexpr float TOLERANCE = 20, AREA_MIN = 3000;

// The Douglas–Peucker algorithm. Adds all corners that are kept, except the last.
void Simplify(std::span<const Coord2f> line, CoverPolygon& kept) {
    const auto getError = [&](Coord2f point) {
        return MathSegmentDistSq2d(point, line.front(), line.back());
    };
    const size_t worst = std::ranges::max_element(line, {}, getError) - line.begin();
    if (getError(line[worst]) < TOLERANCE * TOLERANCE) {
        kept.Add(line.front());
        return;
    }
    Simplify(line.first(worst + 1), kept);
    Simplify(line.subspan(worst), kept);
}

float GetClockwiseArea(const CoverPolygon& polygon) {
    float twice = 0;
    for (size_t i = 2; i < polygon.Count(); ++i)
        twice += MathCross(polygon[i] - polygon[0], polygon[i - 1] - polygon[0]);
    return twice / 2;
}

class CTracer {
public:
    CTracer(const RectF& rect, const std::function<float(Coord2f)>& field)
        : m_origin{rect.x0 - OFFSET, rect.y0 - OFFSET},
          m_values({MathCeilToInt(rect.Width() / STEP) + 1, MathCeilToInt(rect.Height() / STEP) + 1}) {
        MapForEachCell(GetSamples(), [&](Coord2i sample) { m_values[sample] = field(GetPlace(sample)); });
    }

    RectI GetSamples() const { return {0, 0, m_values.GetDims().x + 1, m_values.GetDims().y + 1}; }

    // A part with a hole is split through the hole, and one with too many corners in the middle.
    void Trace(const RectI& part, TArray<CoverPolygon>& polygons) const {
        TArray<CoverPolygon> found;
        for (const CoverPolygon& loop : FindLoops(part)) {
            CoverPolygon polygon;
            Simplify(loop, polygon);
            const float area = GetClockwiseArea(polygon);
            if (area < -AREA_MIN || polygon.Count() > ZN_CORNERS_MAX) return Cut(part, loop, polygons);
            if (area > AREA_MIN) found.Add(std::move(polygon));
        }
        polygons.Append(found);
    }

private:
    // A sample inside and its neighbour outside.
    using Crossing = std::array<int32_t, 4>;

    Coord2f GetPlace(Coord2i sample) const {
        return m_origin + Coord2f{float(sample.x), float(sample.y)} * STEP;
    }

    void Cut(const RectI& part, const CoverPolygon& loop, TArray<CoverPolygon>& polygons) const {
        const auto [west, east] = std::ranges::minmax(loop, {}, &Coord2f::x);
        const auto [south, north] = std::ranges::minmax(loop, {}, &Coord2f::y);
        const Coord2f middle = (Coord2f{west.x + east.x, south.y + north.y} * 0.5f - m_origin) * (1 / STEP);
        RectI first = part, second = part;
        if (part.Width() > part.Height())
            first.x1 = 1 + (second.x0 = std::clamp(MathRoundToInt(middle.x), part.x0 + 1, part.x1 - 2));
        else
            first.y1 = 1 + (second.y0 = std::clamp(MathRoundToInt(middle.y), part.y0 + 1, part.y1 - 2));
        Trace(first, polygons);
        Trace(second, polygons);
    }

    // Each loop has the region on its right, and ends with its first point.
    TArray<CoverPolygon> FindLoops(const RectI& part) const {
        const auto isInside = [&](Coord2i sample) {
            return MathRectContains(part, sample) && m_values[sample] > 0;
        };
        std::map<Crossing, Crossing> next;
        MapForEachCell({part.x0 - 1, part.y0 - 1, part.x1, part.y1}, [&](Coord2i square) {
            constexpr Coord2i CLOCKWISE[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
            const auto corner = [&](int32_t i) { return square + CLOCKWISE[i & 3]; };
            const auto crossing = [&](int32_t in, int32_t out) {
                return Crossing{corner(in).x, corner(in).y, corner(out).x, corner(out).y};
            };
            for (int32_t last = 0; last < 4; ++last) {
                if (!isInside(corner(last)) || isInside(corner(last + 1))) continue;
                int32_t first = last;
                while (isInside(corner(first - 1))) --first;
                next[crossing(last, last + 1)] = crossing(first, first - 1);
            }
        });

        TArray<CoverPolygon> loops;
        while (!next.empty()) {
            CoverPolygon& loop = loops.Emplace();
            for (auto step = next.extract(next.begin()); step; step = next.extract(step.mapped())) {
                const Coord2i in = {step.key()[0], step.key()[1]}, out = {step.key()[2], step.key()[3]};
                const float share =
                    MathRectContains(part, out) ? m_values[in] / (m_values[in] - m_values[out]) : 0;
                loop.Add(GetPlace(in) + (GetPlace(out) - GetPlace(in)) * share);
            }
            loop.Add(Coord2f(loop[0]));
        }
        return loops;
    }

    const Coord2f m_origin;
    TTrnGrid<float> m_values;
};

}  // namespace

TArray<CoverPolygon> CoverTrace(const RectF& rect, const std::function<float(Coord2f)>& field) {
    const CTracer tracer(rect, field);
    TArray<CoverPolygon> polygons;
    tracer.Trace(tracer.GetSamples(), polygons);
    return polygons;
}
