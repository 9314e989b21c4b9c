// The large forms of a landscape. Each is looked up at a place that noise has pushed aside, so that no
// outline shows the circles and lines of the plan.
#include "Sandbox/Content/Land/LandSteps.h"

namespace {

constexpr float BEACH_SLOPE = 0.055f;
constexpr float WEST_RIM_SHARE = 0.6f;

enum ESeed : uint32_t {
    SEED_WARP = 0,
    SEED_SWELL = 20,
    SEED_CRAGS = 30,
    SEED_PEAKS = 40,
    SEED_BANKS = 50,
    SEED_BUMPS = 60,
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

private:
    float Noise(Coord2f at, float size, uint32_t seed, int layers) const {
        return NoiseFieldLayered(at * (1 / size), m_plan.seed * SEEDS + seed, layers);
    }

    float GetLand(Coord2f at, Coord2f warp) const {
        const float crags =
            NoiseFieldRidged((at + warp * 350) * (1.0f / 3300), m_plan.seed * SEEDS + SEED_CRAGS, 5);
        float relief = GetRim(at, warp, crags);
        for (const LandRidge& ridge : m_plan.ridges) {
            const float height = GetRidge(ridge, at, warp, crags);
            relief = SmoothMax(relief, height, std::min({relief, height, 300.0f}) + 1);
        }
        const float swell = Noise(at + warp * 500, 3400, SEED_SWELL, 3) * m_plan.swellHeight;
        const float bumps = Noise(at, 520, SEED_BUMPS, 2) * (m_plan.swellHeight * 0.05f + relief * 0.012f);
        // Only the plan's waters reach below the water's level.
        return SmoothMax(m_plan.floorHeight + swell + relief + bumps, 45, 80);
    }

    float GetRidge(const LandRidge& ridge, Coord2f at, Coord2f warp, float crags) const {
        float height = 0;
        for (size_t i = 1; i < ridge.curve.Count(); ++i) {
            const Coord2f warped = at + warp * (ridge.curve[i].radius * 0.2f);
            const LandKnot crest = LandGetNearest(ridge.curve[i - 1], ridge.curve[i], warped);
            const float inside = std::max(1 - MathLength(warped - crest.at) / crest.radius, 0.0f);
            const float profile =
                PaintMix(PaintStep(0, 1, inside), inside * (0.35f + 0.65f * inside), ridge.ruggedness);
            height = std::max(height, crest.height * profile);
        }
        return height * PaintMix(1, 0.5f + 0.9f * crags, ridge.ruggedness);
    }

    // Foothills, then a wall, then peaks behind it.
    float GetRim(Coord2f at, Coord2f warp, float crags) const {
        if (m_plan.rimWidth <= 0) return 0;
        const RectF& map = m_plan.rect;
        const float corner = m_plan.rimWidth;
        const float distance = -SmoothMax(std::max(map.x0 - at.x, at.x - map.x1),
                                          std::max(map.y0 - at.y, at.y - map.y1), corner);
        const float inside = 1 - distance / (m_plan.rimWidth * (1 + 0.16f * warp.x + 0.5f * (crags - 0.5f)));
        if (inside <= 0) return 0;
        const float profile = 0.16f * PaintStep(0, 0.5f, inside) + 0.5f * PaintStep(0.28f, 0.68f, inside) +
                              0.34f * PaintStep(0.5f, 0.95f, inside) * (0.2f + 1.6f * crags);
        const float peaks = 1 + 0.3f * Noise(at, 5200, SEED_PEAKS, 2);
        const float share = PaintMix(WEST_RIM_SHARE, 1, PaintStep(0, 2.5f * m_plan.rimWidth, at.x - map.x0));
        return m_plan.rimHeight * profile * peaks * share;
    }

    void AddWater(const LandWater& water, Coord2f at, Coord2f warp, Point& point) const {
        const float width = std::ranges::max(water.curve, {}, &LandKnot::radius).radius;
        const float distance = LandGetDistance(water.curve, at + warp * (0.2f * width));
        point.waterDistance = std::min(point.waterDistance, distance);
        if (distance > 2 * water.bank) return;
        // Shallow beaches take turns with steep banks.
        const float steepness = PaintStep(0.0f, 0.5f, Noise(at, 3600, SEED_BANKS, 2));
        const float bank = water.bank * PaintMix(1, 0.4f, steepness);
        const float slope = std::max(BEACH_SLOPE, 110 / bank) * PaintMix(1, 1.6f, steepness);
        if (distance < 0) {
            const float shelf = -distance * slope / water.depth;
            point.height = std::min(point.height, -water.depth * std::tanh(shelf + 2 * shelf * shelf));
        } else {
            const float beach = std::min(distance * slope, point.height);
            point.height = PaintMix(beach, point.height, PaintStep(0.1f * bank, bank, distance));
        }
    }

    void AddIsland(const LandKnot& island, Coord2f at, Coord2f warp, Point& point) const {
        const float inland = island.radius - MathLength(at + warp * (0.45f * island.radius) - island.at);
        point.waterDistance = std::max(point.waterDistance, inland);
        if (inland < -2 * island.radius) return;
        const float knoll =
            PaintStep(0.12f, 0.9f, inland / island.radius) * (1 + 0.35f * Noise(at, 700, SEED_BUMPS + 5, 3));
        const float shore = inland * 2 * BEACH_SLOPE * (1 + std::max(-inland, 0.0f) / 250);
        point.height =
            std::max(point.height, std::min(shore, 0.2f * island.height) + 0.8f * island.height * knoll);
    }

    LandPlan m_plan;
};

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
