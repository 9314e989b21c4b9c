// Hydraulic erosion by drops of rain. A drop runs downhill, takes soil along where it is fast, and leaves it
// where it slows down.
#include "Sandbox/Content/Land/LandSteps.h"

namespace {

constexpr float DROPS_PER_SAMPLE = 1.1f;
constexpr int32_t STEPS_MAX = 48;  // of one tile each
constexpr float INERTIA = 0.25f;
constexpr float CAPACITY = 0.55f;  // soil that a drop can carry, for each unit that it falls in a step
constexpr float DIGGING = 0.16f, SETTLING = 0.12f, DRYING = 0.025f;
constexpr float SLOPE_MIN = 14;     // units a tile; rain soaks into flatter ground
constexpr float SHORE_HEIGHT = 30;  // beaches keep their shape

class CRain {
public:
    CRain(LandGrid& heights, LandGrid& flow)
        : m_heights(heights), m_flow(flow), m_stride(heights.GetStride()) {}

    void Drop(Coord2f at) {
        Coord2f direction{};
        float soil = 0, water = 1;
        Spot here = Look(at);
        if (MathLength(here.gradient) < SLOPE_MIN) return;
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

    // Over three by three samples, so that gullies are wider than a tile and don't follow the grid.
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

}  // namespace

LandGrid LandErode(LandGrid& heights, uint32_t seed) {
    const Coord2i dims = heights.GetDims();
    LandGrid flow(dims);
    CRain rain(heights, flow);
    for (int32_t drop = 0; drop < DROPS_PER_SAMPLE * dims.x * dims.y; ++drop) {
        const Coord2f at = {NoiseHash(drop, 0, seed) * dims.x, NoiseHash(drop, 1, seed) * dims.y};
        if (rain.IsInside(at)) rain.Drop(at);
    }
    return flow;
}
