// Grids and curves for all steps.
#include "Sandbox/Content/Land/LandSteps.h"

namespace {

constexpr int32_t ROUNDING_PASSES = 2;

LandKnot Mix(const LandKnot& from, const LandKnot& to, float t) {
    return {from.at + (to.at - from.at) * t, PaintMix(from.radius, to.radius, t),
            PaintMix(from.height, to.height, t)};
}

}  // namespace

LandGrid LandCreateGrid(const TrnGround& ground, float value) {
    LandGrid grid(ground.dims);
    std::ranges::fill(grid.GetAll(), value);
    return grid;
}

Coord2f LandGetGradient(const LandGrid& grid, Coord2i sample) {
    const auto rise = [&](Coord2i step) {
        return grid.GetClamped(sample + step) - grid.GetClamped(sample - step);
    };
    return Coord2f{rise({1, 0}), rise({0, 1})} * (0.5f / XY_DIST);
}

LandGrid LandBlur(LandGrid grid, int32_t passes) {
    const Coord2i last = grid.GetDims();
    LandGrid blurred(last);
    for (int32_t pass = 0; pass < passes; ++pass, std::swap(grid, blurred)) {
        for (int32_t y = 0; y <= last.y; ++y) {
            const auto above = grid.GetRow(std::max(y - 1, 0)), row = grid.GetRow(y),
                       below = grid.GetRow(std::min(y + 1, last.y));
            float* out = &blurred[{0, y}];
            for (int32_t x = 0; x <= last.x; ++x)
                out[x] =
                    (above[x] + below[x] + row[x] + row[std::max(x - 1, 0)] + row[std::min(x + 1, last.x)]) /
                    5;
        }
    }
    return grid;
}

// Chaikin's corner cutting. The ends stay in place.
LandCurve LandRoundCurve(LandCurve curve) {
    for (int32_t pass = 0; pass < ROUNDING_PASSES && curve.Count() > 2; ++pass) {
        LandCurve rounded = {curve[0]};
        for (size_t i = 1; i + 1 < curve.Count(); ++i)
            for (const LandKnot& neighbor : {curve[i - 1], curve[i + 1]})
                rounded.Add(Mix(curve[i], neighbor, 0.25f));
        rounded.Add(curve.Top());
        curve = std::move(rounded);
    }
    if (curve.Count() == 1) curve.Add(curve[0]);
    return curve;
}

LandKnot LandGetNearest(const LandKnot& from, const LandKnot& to, Coord2f point) {
    const Coord2f along = to.at - from.at;
    return Mix(from, to,
               std::clamp(MathDot(point - from.at, along) / std::max(MathLengthSq(along), 1.0f), 0.0f, 1.0f));
}

float LandGetDistance(const LandCurve& curve, Coord2f point) {
    float distance = LAND_FAR;
    for (size_t i = 1; i < curve.Count(); ++i) {
        const LandKnot nearest = LandGetNearest(curve[i - 1], curve[i], point);
        distance = std::min(distance, MathLength(point - nearest.at) - nearest.radius);
    }
    return distance;
}

float LandGetDistance(const LandPlot& plot, Coord2f point) {
    const Coord2f along = {std::cos(plot.turnRadians), std::sin(plot.turnRadians)}, offset = point - plot.at;
    const Coord2f beyond = {std::abs(MathDot(offset, along)) - plot.halfSize.x + plot.cornerRadius,
                            std::abs(MathCross(along, offset)) - plot.halfSize.y + plot.cornerRadius};
    return MathLength(Coord2f{std::max(beyond.x, 0.0f), std::max(beyond.y, 0.0f)}) +
           std::min(std::max(beyond.x, beyond.y), 0.0f) - plot.cornerRadius;
}
