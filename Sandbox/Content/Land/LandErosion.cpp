// Hydraulic erosion by raindrops. A drop runs downhill, takes up soil where it is fast, and deposits it where
// it slows down.
#include "Sandbox/Content/Land/LandSteps.h"

namespace {

constexpr float DROPS_PER_SAMPLE = 1.8f;
constexpr int32_t STEPS_MAX = 48;  // of one tile each
constexpr float INERTIA = 0.25f;
constexpr float CAPACITY = 0.55f;  // the amount of soil that a drop can carry, per unit of descent in a step
constexpr float DIGGING = 0.16f, SETTLING = 0.12f, DRYING = 0.025f;
constexpr float SLOPE_MIN = 34;        // units per tile; on flatter ground, rain seeps away
constexpr float LOWLAND_HEIGHT = 900;  // below this height there is less rain
constexpr float SHORE_HEIGHT = 30;     // beaches don't change

constexpr float STEEPEST = 1.45f * XY_DIST;
constexpr int32_t CRUMBLING_PASSES = 30;
constexpr float LAYER_HEIGHT = 520;

class CRain {
public:
    CRain(LandGrid& heights, LandGrid& flow)
        : m_heights(heights), m_flow(flow), m_stride(heights.GetStride()) {}

    void Drop(Coord2f at) {
        Coord2f direction{};
        float soil = 0, water = 1;
        Spot here = Look(at);
        if (MathLength(here.gradient) * std::min(here.height / LOWLAND_HEIGHT, 1.0f) < SLOPE_MIN) return;
        for (int32_t step = 0; step < STEPS_MAX && here.height > SHORE_HEIGHT; ++step, water *= 1 - DRYING) {
            direction = MathNormalize(direction * INERTIA - MathNormalize(here.gradient) * (1 - INERTIA));
            const Coord2f next = at + direction;
            if (!IsInside(next)) return;
            const float fall = here.height - Look(next).height,
                        surplus = soil - std::max(fall, 0.0f) * CAPACITY * water;
            const float left =
                surplus > 0 ? std::max(surplus * SETTLING, std::min(soil, -fall)) : surplus * DIGGING;
            Spread(at, left);
            soil -= left;
            m_flow[{static_cast<int32_t>(at.x + 0.5f), static_cast<int32_t>(at.y + 0.5f)}] += water;
            here = Look(at = next);
        }
    }

    bool IsInside(Coord2f at) const {
        return at.x >= 1 && at.y >= 1 && at.x < m_heights.GetDims().x - 1 && at.y < m_heights.GetDims().y - 1;
    }

private:
    struct Spot {
        float height;
        Coord2f gradient;
    };

    Spot Look(Coord2f at) const {
        const Coord2i tile = {static_cast<int32_t>(at.x), static_cast<int32_t>(at.y)};
        const float u = at.x - tile.x, v = at.y - tile.y;
        const float *north = &m_heights[tile], *south = north + m_stride;
        const float upper = PaintMix(north[0], north[1], u), lower = PaintMix(south[0], south[1], u);
        return {PaintMix(upper, lower, v),
                {PaintMix(north[1] - north[0], south[1] - south[0], v), lower - upper}};
    }

    // Distributes the change over 3 × 3 samples, so that gullies are wider than a tile and don't follow the
    // grid.
    void Spread(Coord2f at, float amount) {
        const Coord2i nearest = {static_cast<int32_t>(at.x + 0.5f), static_cast<int32_t>(at.y + 0.5f)};
        const auto getWeights = [](float offset) {
            return std::array{0.5f * (0.5f - offset) * (0.5f - offset), 0.75f - offset * offset,
                              0.5f * (0.5f + offset) * (0.5f + offset)};
        };
        const auto columns = getWeights(at.x - nearest.x), rows = getWeights(at.y - nearest.y);
        float* row = &m_heights[nearest - Coord2i{1, 1}];
        for (size_t y = 0; y < rows.size(); ++y)
            for (size_t x = 0; x < columns.size(); ++x)
                row[y * m_stride + x] += amount * rows[y] * columns[x];
    }

    LandGrid& m_heights;
    LandGrid& m_flow;
    const size_t m_stride;
};

// Slopes that are too steep for rock collapse. This leaves plane faces with sharp ridges between them, on
// which the tiles aren't stretched much.
void Crumble(LandGrid& heights) {
    const Coord2i last = heights.GetDims();
    const auto stride = static_cast<ptrdiff_t>(heights.GetStride());
    const std::pair<ptrdiff_t, float> neighbors[] = {
        {1, 1}, {stride, 1}, {stride - 1, std::sqrt(2.0f)}, {stride + 1, std::sqrt(2.0f)}};
    for (int32_t pass = 0; pass < CRUMBLING_PASSES; ++pass) {
        MapForEachCell({1, 0, last.x, last.y}, [&](Coord2i sample) {
            float* height = &heights[sample];
            for (const auto& [step, distance] : neighbors) {
                const float most = STEEPEST * distance, fall = *height - height[step];
                // Soil that falls into the water disappears.
                const float excess = (fall - std::clamp(fall, -most, most)) / 2;
                if (*height > 0) *height -= excess;
                if (height[step] > 0) height[step] += excess;
            }
        });
    }
}

// Hard layers of rock form cliffs with ledges between them.
void CarveLedges(LandGrid& heights, uint32_t seed) {
    const LandGrid smoothed = LandBlur(heights, 4);
    MapForEachCell({0, 0, heights.GetDims().x + 1, heights.GetDims().y + 1}, [&](Coord2i sample) {
        const float steepness = PaintStep(0.45f, 0.9f, MathLength(LandGetGradient(smoothed, sample)));
        if (!steepness) return;
        const Coord2f at = Coord2f{static_cast<float>(sample.x), static_cast<float>(sample.y)} * (1.0f / 18);
        const float layers = heights[sample] / LAYER_HEIGHT + 0.7f * NoiseFieldLayered(at, seed, 2);
        // Ribs from north to south, which are visible in the light from the west.
        const float buttress = (0.3f - std::abs(NoiseField({at.x * 2.3f, at.y * 1.1f}, seed + 7))) * 210 *
                               PaintStep(400, 1200, heights[sample]);
        const float strength =
            steepness * PaintStep(-0.5f, 0.3f, NoiseField(at, seed + 5)) * PaintStep(0, 200, heights[sample]);
        heights[sample] += strength * LAYER_HEIGHT * 0.15f * std::sin(2 * MATH_PI * layers) +
                           steepness * (18 * NoiseField(at * 7, seed) + buttress);
    });
}

}  // namespace

LandGrid LandErode(LandGrid& heights, uint32_t seed) {
    const Coord2i dims = heights.GetDims();
    LandGrid flow(dims);
    Crumble(heights);
    CRain rain(heights, flow);
    for (int32_t drop = 0; drop < DROPS_PER_SAMPLE * dims.x * dims.y; ++drop) {
        const Coord2f at = {NoiseHash(drop, 0, seed) * dims.x, NoiseHash(drop, 1, seed) * dims.y};
        if (rain.IsInside(at)) rain.Drop(at);
    }
    CarveLedges(heights, seed);
    return flow;
}
