// Changes to the land by people: level plots, and roads in cuttings and on embankments.
#include <ranges>

#include "Sandbox/Content/Land/LandSteps.h"

namespace {

constexpr float LEVEL_MARGIN = XY_DIST * 1.5f;  // makes every tile that touches a plot level
constexpr float ROAD_MARGIN = XY_DIST * 0.6f;
constexpr float BANK_WIDTH_MIN = 220, BANK_WIDTH_MAX = 1500;
constexpr float FRONTAGE_MAX = 350;
constexpr float BANK_RUN = 2.2f;    // per unit of change in height
constexpr float GRADE_MAX = 0.28f;  // leaves a reserve for bends, whose inner edge is steeper
constexpr float ROAD_HEIGHT_MIN = 40;
constexpr int32_t SMOOTHING_PASSES = 40;

RectF Around(Coord2f at, float reach) { return {at.x - reach, at.y - reach, at.x + reach, at.y + reach}; }

// The weight of a new height at a distance from the area where it applies completely.
float GetHold(float distance, float change) {
    return PaintStep(std::min(BANK_WIDTH_MIN + BANK_RUN * std::abs(change), BANK_WIDTH_MAX), 0, distance);
}

// The height of a nearby road, so that the house's door meets it, or else that of the land.
float GetPlotHeight(const LandPlot& plot, const Land& land, const LandGrid& heights) {
    float height = land.Sample(heights, plot.at), nearest = FRONTAGE_MAX + MathLength(plot.halfSize);
    for (const LandCurve& course : land.roadCourses) {
        for (const LandKnot& knot : course) {
            const float distance = MathLength(knot.at - plot.at) - knot.radius;
            if (distance < nearest) std::tie(height, nearest) = std::pair(knot.height, distance);
        }
    }
    return MathRound(plot.height.value_or(height));
}

// How much a bank may change a sample: plots stay level.
float GetFreedom(const Land& land, Coord2i sample) {
    return PaintStep(0, BANK_WIDTH_MIN, land.plotDistance[sample] - LEVEL_MARGIN);
}

float LevelPlot(const LandPlot& plot, Land& land, LandGrid& heights) {
    const float level = GetPlotHeight(plot, land, heights);
    const RectF area = Around(plot.at, MathLength(plot.halfSize) + LEVEL_MARGIN + BANK_WIDTH_MAX);
    LandForEachSample(land.ground, area, [&](Coord2i sample, Coord2f at) {
        const float distance = LandGetDistance(plot, at);
        float& height = heights[sample];
        const float offRoads = PaintStep(0, BANK_WIDTH_MIN / 2, land.roadDistance[sample] - ROAD_MARGIN);
        if (distance <
            std::min({LEVEL_MARGIN, land.plotDistance[sample], std::max(land.roadDistance[sample], 0.0f)}))
            height = level;
        else
            height = PaintMix(
                height, level,
                GetFreedom(land, sample) * offRoads * GetHold(distance - LEVEL_MARGIN, level - height));
        land.plotDistance[sample] = std::min(land.plotDistance[sample], distance);
    });
    return level;
}

LandCurve GetCourse(const LandCurve& plan) {
    const LandCurve curve = LandRoundCurve(LandRoundCurve(plan));
    LandCurve course = {curve[0]};
    for (size_t i = 1; i < curve.Count(); ++i) {
        const Coord2f from = curve[i - 1].at, along = curve[i].at - from;
        const int32_t steps = MathCeilToInt(MathLength(along) / XY_DIST);
        for (int32_t step = 1; step <= steps; ++step)
            course.Add(
                LandGetNearest(curve[i - 1], curve[i], from + along * (static_cast<float>(step) / steps)));
    }
    return course;
}

// Smooths the land's heights along the course, and limits the slope. Heights on plots and other roads stay
// unchanged.
void Grade(LandCurve& course, const Land& land, const LandGrid& heights) {
    std::vector<bool> isFixed;
    for (LandKnot& knot : course) {
        knot.height = std::max(land.Sample(heights, knot.at), ROAD_HEIGHT_MIN);
        isFixed.push_back(land.Sample(land.plotDistance, knot.at) < LEVEL_MARGIN ||
                          land.Sample(land.roadDistance, knot.at) < LEVEL_MARGIN);
    }
    const auto smooth = [&](int32_t passes) {
        for (int32_t pass = 0; pass < passes; ++pass)
            for (size_t i = 1; i + 1 < course.Count(); ++i)
                if (!isFixed[i])
                    course[i].height =
                        (course[i - 1].height + 2 * course[i].height + course[i + 1].height) / 4;
    };
    smooth(SMOOTHING_PASSES);

    // First lowers knots that are too high for any other, then raises those that are too low for the fixed
    // ones.
    TArray<float> way = {0};
    for (size_t i = 1; i < course.Count(); ++i)
        way.Add(way.Top() + MathLength(course[i].at - course[i - 1].at));
    for (size_t i = 0; i < course.Count(); ++i) {
        if (isFixed[i]) continue;
        float& height = course[i].height;
        const auto getRise = [&](size_t other) { return GRADE_MAX * std::abs(way[i] - way[other]); };
        for (size_t other = 0; other < course.Count(); ++other)
            height = std::min(height, course[other].height + getRise(other));
        for (size_t other = 0; other < course.Count(); ++other)
            if (isFixed[other]) height = std::max(height, course[other].height - getRise(other));
    }
    smooth(SMOOTHING_PASSES / 4);
}

void BuildRoad(const LandCurve& course, Land& land, LandGrid& heights) {
    // A sample's height is a mean of the knots near it, with far higher weights for near ones. So there are
    // no steps between two stretches of a road.
    LandGrid sums(land.ground.dims), weights = sums, distances = LandCreateGrid(land.ground, LAND_FAR);
    for (size_t i = 1; i < course.Count(); ++i) {
        const LandKnot& knot = course[i];
        LandForEachSample(land.ground, Around(knot.at, knot.radius + ROAD_MARGIN + BANK_WIDTH_MAX),
                          [&](Coord2i sample, Coord2f at) {
                              const LandKnot nearest = LandGetNearest(course[i - 1], knot, at);
                              const float distance = MathLength(at - nearest.at),
                                          nearness = 1 / (1 + distance * distance / (XY_DIST * XY_DIST));
                              const float weight = nearness * nearness * nearness * nearness;
                              sums[sample] += nearest.height * weight;
                              weights[sample] += weight;
                              distances[sample] = std::min(distances[sample], distance - nearest.radius);
                          });
    }
    LandForEachSample(land.ground, [&](Coord2i sample, Coord2f) {
        if (!weights[sample]) return;
        const float level = sums[sample] / weights[sample], distance = distances[sample];
        float& height = heights[sample];
        const float ashore = PaintStep(0, ROAD_HEIGHT_MIN / 2, height);

        const float offRoads = std::max(PaintStep(0, BANK_WIDTH_MIN, land.roadDistance[sample]),
                                        PaintStep(BANK_WIDTH_MIN, 0, distance));
        height = PaintMix(
            height, level,
            ashore * GetFreedom(land, sample) * offRoads * GetHold(distance - ROAD_MARGIN, level - height));
        land.roadDistance[sample] = std::min(land.roadDistance[sample], distance);
    });
}

}  // namespace

void LandLevel(const LandPlan& plan, Land& land, LandGrid& heights) {
    land.plotDistance = land.roadDistance = LandCreateGrid(land.ground, LAND_FAR);
    land.plotHeights.SetCount(plan.plots.Count());
    TArray<LandCurve> courses;
    for (const LandRoad& road : plan.roads) courses.Add(GetCourse(road.curve));
    const auto levelPlots = [&](bool areSquares) {
        for (size_t i = 0; i < plan.plots.Count(); ++i) {
            const auto isOnPlot = [&](const LandKnot& knot) {
                return LandGetDistance(plan.plots[i], knot.at) < knot.radius;
            };
            if (std::ranges::any_of(courses | std::views::join, isOnPlot) == areSquares)
                land.plotHeights[i] = LevelPlot(plan.plots[i], land, heights);
        }
    };

    levelPlots(true);
    for (LandCurve course : courses) {
        Grade(course, land, heights);
        BuildRoad(course, land, heights);
        land.roadCourses.Add(std::move(course));
    }
    levelPlots(false);
}
