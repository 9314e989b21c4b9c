// The large forms of a landscape. Noise shifts the position at which each is evaluated, so that no outline
// shows the circles and lines of the plan.
#include "Sandbox/Content/Land/LandSteps.h"

namespace {

constexpr float BEACH_SLOPE = 0.055f;
constexpr float WEST_RIM_SHARE = 0.5f;
constexpr float CLIFF_WIDTH = 3.6f * XY_DIST, CLIFF_SLOPE = 1.3f, CLIFF_STEP_MIN = 1.1f * XY_DIST;
constexpr float OUTCROP_HEIGHT = 170;
constexpr float GORGE_BANK = 420;  // where water crosses the rim, there is no shore to walk on

enum ESeed : uint32_t {
    SEED_WARP = 0,
    SEED_SWELL = 20,
    SEED_CRAGS = 30,
    SEED_PEAKS = 40,
    SEED_BANKS = 50,
    SEED_BUMPS = 60,
    SEED_OUTCROPS = 70,
    SEEDS = 100
};

float SmoothMax(float a, float b, float reach) {
    const float overlap = std::max(reach - std::abs(a - b), 0.0f);
    return std::max(a, b) + overlap * overlap / (4 * reach);
}

class CShaper {
public:
    explicit CShaper(const LandPlan& plan) : m_plan(plan) {
        for (LandRidge& ridge : m_plan.ridges) ridge.curve = LandRoundCurve(ridge.curve);
        for (LandWater& water : m_plan.waters) water.curve = LandRoundCurve(water.curve);
        for (LandCurve& wood : m_plan.woods) wood = LandRoundCurve(wood);
    }

    struct Point {
        float height, waterDistance, woodDistance;
    };

    Point Get(Coord2f at) const {
        const Coord2f warp = {Noise(at, 2600, SEED_WARP, 4), Noise(at, 2600, SEED_WARP + 10, 4)};
        Point point = {GetLand(at, warp), LAND_FAR, LAND_FAR};
        for (const LandWater& water : m_plan.waters) AddWater(water, at, warp, point);
        for (const LandKnot& island : m_plan.islands) AddIsland(island, at, warp, point);
        for (const LandCurve& wood : m_plan.woods)
            point.woodDistance = std::min(point.woodDistance, LandGetDistance(wood, at + warp * 350));
        return point;
    }

    // The distance beyond the line along which the rim must be a cliff.
    float GetCliffDistance(Coord2f at) const {
        return m_plan.rimWidth * (0.46f + 0.05f * Noise(at, 1900, SEED_PEAKS + 5, 2)) - GetEdgeDistance(at);
    }

private:
    float Noise(Coord2f at, float size, uint32_t seed, int layers) const {
        return NoiseFieldLayered(at * (1 / size), m_plan.seed * SEEDS + seed, layers);
    }

    float GetLand(Coord2f at, Coord2f warp) const {
        const float crags =
            NoiseFieldRidged((at + warp * 250) * (1.0f / 4300), m_plan.seed * SEEDS + SEED_CRAGS, 5);
        float relief = GetRim(at, warp, crags);
        for (const LandRidge& ridge : m_plan.ridges) {
            const float height = GetRidge(ridge, at, warp, crags);
            relief = SmoothMax(relief, height, std::min({relief, height, 300.0f}) + 1);
        }
        // Rounded hills with creases between them.
        const float backs = std::hypot(Noise(at + warp * 400, 4200, SEED_SWELL, 2), 0.1f) * 2.2f - 0.8f;
        const float swell = (backs + 0.4f * Noise(at, 1700, SEED_SWELL + 5, 2)) * m_plan.swellHeight;
        const float bumps =
            Noise(at, 700, SEED_BUMPS, 2) * (m_plan.swellHeight * 0.07f + std::min(relief * 0.04f, 45.0f));
        // Only the plan's waters are lower than the water level.
        return SmoothMax(
            m_plan.floorHeight + swell + relief + bumps + GetOutcrop(at, warp, backs + relief / 500), 60,
            120);
    }

    // Rock protrudes where the land is raised: a step with grass on top, which slopes down on the other side.
    float GetOutcrop(Coord2f at, Coord2f warp, float raised) const {
        const float chance = Noise(at + warp * 300, 2100, SEED_OUTCROPS, 2) + 0.25f * std::min(raised, 1.0f);
        const float threshold = PaintMix(1.3f, 0.25f, std::sqrt(m_plan.outcrops));
        if (chance < threshold) return 0;
        const float face = PaintStep(-0.35f, 0.25f, Noise(at, 1100, SEED_OUTCROPS + 5, 1));
        // Leaves out very small outcrops.
        const float size =
            PaintStep(-0.05f, 0.3f, Noise(at + warp * 300, 2100, SEED_OUTCROPS, 1) - threshold + 0.25f);
        return PaintStep(0, PaintMix(0.45f, 0.08f, face), chance - threshold) * size * OUTCROP_HEIGHT *
               (1 + 0.4f * Noise(at, 300, SEED_OUTCROPS + 7, 1));
    }

    float GetEdgeDistance(Coord2f at) const {
        const RectF& map = m_plan.rect;
        return -SmoothMax(std::max(map.x0 - at.x, at.x - map.x1), std::max(map.y0 - at.y, at.y - map.y1),
                          m_plan.rimWidth + 1);
    }

    float GetRidge(const LandRidge& ridge, Coord2f at, Coord2f warp, float crags) const {
        float height = 0;
        for (size_t i = 1; i < ridge.curve.Count(); ++i) {
            const Coord2f warped = at + warp * (ridge.curve[i].radius * 0.2f);
            const LandKnot crest = LandGetNearest(ridge.curve[i - 1], ridge.curve[i], warped);
            const float inside = std::max(1 - MathLength(warped - crest.at) / crest.radius, 0.0f);
            const float profile = PaintMix(PaintStep(0, 1, inside), inside * (0.45f + 0.55f * inside),
                                           ridge.ruggedness * PaintStep(500, 1500, crest.height));
            height = std::max(height, crest.height * profile);
        }
        return height * PaintMix(1, 0.66f + 0.55f * crags, ridge.ruggedness);
    }

    // Foothills, then a wall, then peaks behind it.
    float GetRim(Coord2f at, Coord2f warp, float crags) const {
        if (m_plan.rimWidth <= 0) return 0;
        const float inside =
            1 - GetEdgeDistance(at) / (m_plan.rimWidth * (1 + 0.16f * warp.x + 0.5f * (crags - 0.5f)));
        if (inside <= 0) return 0;
        const float profile = 0.16f * PaintStep(0, 0.5f, inside) + 0.5f * PaintStep(0.28f, 0.68f, inside) +
                              0.34f * PaintStep(0.5f, 0.95f, inside) * (0.2f + 1.6f * crags);
        const float peaks = 1 + 0.42f * Noise(at, 4600, SEED_PEAKS, 2);
        const float share =
            PaintMix(WEST_RIM_SHARE, 1, PaintStep(0, 2.5f * m_plan.rimWidth, at.x - m_plan.rect.x0));
        return m_plan.rimHeight * profile * peaks * share;
    }

    void AddWater(const LandWater& water, Coord2f at, Coord2f warp, Point& point) const {
        const float width = std::ranges::max(water.curve, {}, &LandKnot::radius).radius;
        const float coves = 0.13f * width * Noise(at, 0.6f * width, SEED_BANKS + 3, 2);
        const float distance = LandGetDistance(water.curve, at + warp * (0.2f * width)) + coves;
        point.waterDistance = std::min(point.waterDistance, distance);
        if (distance > 2 * water.bank) return;
        // Alternates shallow beaches and steep banks.
        const float steepness = PaintStep(0.0f, 0.5f, Noise(at, 3600, SEED_BANKS, 2));
        const float gorge =
            PaintStep(0.75f * m_plan.rimWidth + 1, 0.4f * m_plan.rimWidth, GetEdgeDistance(at));
        const float bank = PaintMix(water.bank * PaintMix(1, 0.35f, steepness), GORGE_BANK, gorge);
        const float slope =
            std::max(BEACH_SLOPE, 110 / bank) * PaintMix(1, 1.6f, steepness) + 1.6f * gorge * gorge;
        if (distance < 0) {
            const float shelf = -distance * slope / water.depth;
            point.height = std::min(point.height, -water.depth * std::tanh(shelf + 2 * shelf * shelf));
        } else {
            const float beach = std::min(distance * slope, point.height);
            point.height = PaintMix(beach, point.height,
                                    PaintStep(PaintMix(0.24f, 0.04f, steepness) * bank, bank, distance));
        }
    }

    void AddIsland(const LandKnot& island, Coord2f at, Coord2f warp, Point& point) const {
        const float coves = 0.22f * Noise(at, 0.9f * island.radius, SEED_BANKS + 5, 2);
        const float inland =
            island.radius * (1 + coves) - MathLength(at + warp * (0.4f * island.radius) - island.at);
        point.waterDistance = std::max(point.waterDistance, inland);
        if (inland < -2 * island.radius) return;
        // The island's hill is on one side, above a cliff. The beach is on the other side.
        const Coord2f summit = island.at + Coord2f{-0.3f, -0.4f} * island.radius;
        const float knoll =
            PaintStep(0.95f, 0.1f, MathLength(at - summit) / island.radius) *
            PaintStep(0, 0.25f * island.radius, inland) *
            (0.55f + 0.45f * PaintStep(-0.1f, 0.1f, Noise(at, 0.6f * island.radius, SEED_OUTCROPS, 2)));
        const float shore = inland * 1.8f * BEACH_SLOPE * (1 + std::max(-inland, 0.0f) / 350);
        point.height =
            std::max(point.height, std::min(shore, 0.25f * island.height) + 0.75f * island.height * knoll);
    }

    LandPlan m_plan;
};

// From the inside outwards, raises each sample of the cliff well above its inner neighbours. The ground
// behind it is rounded, as otherwise the cliff's top would look like a row of teeth.
void SteepenCliff(const LandGrid& beyond, LandGrid& heights) {
    TArray<Coord2i> cliff;
    MapForEachCell({1, 1, heights.GetDims().x, heights.GetDims().y}, [&](Coord2i sample) {
        if (beyond[sample] > -CLIFF_WIDTH / 2 && beyond[sample] < 3 * CLIFF_WIDTH && heights[sample] > 0)
            cliff.Add(sample);
    });
    std::ranges::stable_sort(cliff, {}, [&](Coord2i sample) { return beyond[sample]; });
    for (const Coord2i sample : cliff) {
        const Coord2f outward = MathNormalize(LandGetGradient(beyond, sample));
        const Coord2i step = {MathRoundToInt(outward.x), MathRoundToInt(outward.y)};
        const float rise =
            CLIFF_STEP_MIN * PaintMix(1, -0.4f, PaintStep(0.3f, 1.3f, beyond[sample] / CLIFF_WIDTH));
        for (const Coord2i inner : {sample - Coord2i{step.x, 0}, sample - Coord2i{0, step.y}})
            if (inner != sample) heights[sample] = std::max(heights[sample], heights[inner] + rise);
    }
}

}  // namespace

LandGrid LandShape(const LandPlan& plan, Land& land) {
    const CShaper shaper(plan);
    LandGrid heights = land.waterDistance = land.woodDistance = LandGrid(land.ground.dims);
    LandForEachSample(land.ground, [&](Coord2i sample, Coord2f at) {
        const CShaper::Point point = shaper.Get(at);
        heights[sample] = point.height;
        land.waterDistance[sample] = point.waterDistance;
        land.woodDistance[sample] = point.woodDistance;
    });
    return heights;
}

// Raises everything beyond one line by the height that the slope lacks there.
void LandCloseRim(const LandPlan& plan, const Land& land, LandGrid& heights) {
    if (plan.rimWidth <= 0) return;
    const CShaper shaper(plan);
    const LandGrid smoothed = LandBlur(heights, 5);
    LandGrid beyond(land.ground.dims), lack(land.ground.dims);
    LandForEachSample(land.ground,
                      [&](Coord2i sample, Coord2f at) { beyond[sample] = shaper.GetCliffDistance(at); });
    LandForEachSample(land.ground, [&](Coord2i sample, Coord2f) {
        const float slope =
            MathDot(LandGetGradient(smoothed, sample), MathNormalize(LandGetGradient(beyond, sample)));
        lack[sample] = std::clamp(CLIFF_SLOPE - slope, 0.0f, 2 * CLIFF_SLOPE);
    });
    lack = LandBlur(lack, 20);
    LandForEachSample(land.ground, [&](Coord2i sample, Coord2f) {
        if (heights[sample] > 0)
            heights[sample] += lack[sample] * std::clamp(beyond[sample] + CLIFF_WIDTH / 2, 0.0f, CLIFF_WIDTH);
    });
    SteepenCliff(beyond, heights);
}
