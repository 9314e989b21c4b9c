#include "Sandbox/Content/Chart/ChartGround.h"

#include "Sandbox/Content/Land/LandTiles.h"
#include "Sandbox/Content/Paint/NoiseField.h"
#include "Vq/Const/ConstMission.h"

namespace {

constexpr uint32_t TILE_COLORS[LAND_TILES] = {
    0x56803A,  // LAND_TILE_FOREST
    0x7F8148,  // LAND_TILE_HEATH
    0x6F9B40,  // LAND_TILE_LUSH_GRASS
    0x86A94C,  // LAND_TILE_GRASS
    0x97B357,  // LAND_TILE_MEADOW
    0xB3B062,  // LAND_TILE_DRY_GRASS
    0xB9A568,  // LAND_TILE_WORN
    0xD6BC86,  // LAND_TILE_ROAD
    0x9C7448,  // LAND_TILE_EARTH
    0x6F6B69,  // LAND_TILE_DARK_ROCK
    0x8E8679,  // LAND_TILE_ROCK
    0xCDBFA6,  // LAND_TILE_COBBLES
    0xB1A58D,  // LAND_TILE_PALE_ROCK
    0xC0B494,  // LAND_TILE_PEBBLES
    0xA5A77F,  // LAND_TILE_SILT
    0xE4D09A,  // LAND_TILE_SAND
    0xF1F3F3,  // LAND_TILE_SNOW
};

PaintColor GetWaterColor(float depth) {
    constexpr std::pair<float, uint32_t> BANDS[] = {
        {0, 0x9CD0BC}, {25, 0x6DB4B4}, {80, 0x3F8BA6}, {200, 0x2A648F}, {270, 0x23527B}};
    PaintColor color = PaintRgb(BANDS[0].second);
    for (size_t i = 1; i < std::size(BANDS); ++i)
        color =
            PaintMix(color, PaintRgb(BANDS[i].second), PaintStep(BANDS[i - 1].first, BANDS[i].first, depth));
    return color;
}

// Repeats for each chunk of the world map.
float GetSwell(Coord2f at) {
    constexpr uint32_t SIDE = CONST_WORLD_CHUNK_SIZE;
    static const TArray<float> s_swell = [] {
        TArray<float> swell;
        for (uint32_t i = 0; i < SIDE * SIDE; ++i)
            swell.Add(
                NoiseLayered(Coord2f{float(i % SIDE), float(i / SIDE)} * (1.0f / SIDE), {23, 31}, 76, 3) -
                0.5f);
        return swell;
    }();
    return s_swell[uint32_t(at.y) % SIDE * SIDE + uint32_t(at.x) % SIDE];
}

// The crowns of a wood, each a lit dome. Returns the light on the topmost crown, from -1 to 1.
float GetCanopyLight(Coord2f at) {
    constexpr float CELL = 4.2f;
    at *= 1 / CELL;
    const Coord2i cell = {int32_t(std::floor(at.x)), int32_t(std::floor(at.y))};
    float top = 0, light = -1;
    MapForEachCell({cell.x - 1, cell.y - 1, cell.x + 2, cell.y + 2}, [&](Coord2i tree) {
        const float growth = NoiseHash(tree.x, tree.y, 90);
        const Coord2f middle = {float(tree.x) + 0.15f + 0.7f * NoiseHash(tree.x, tree.y, 91),
                                float(tree.y) + 0.15f + 0.7f * NoiseHash(tree.x, tree.y, 92)};
        const Coord2f offset = (at - middle) * (1 / (0.55f + 0.3f * growth));
        const float dome = 1 - MathLengthSq(offset);
        if (dome <= 0 || dome + growth < top) return;
        top = dome + growth;
        light = 0.9f * MathDot(offset, CHART_LIGHT) + 0.5f * growth - 0.25f;
    });
    return light;
}

}  // namespace

CChartGround::CChartGround(const TrnGround& ground, float unitsPerSample)
    : m_samples(ground.dims), m_samplesPerUnit(1 / unitsPerSample) {
    MapForEachCell({0, 0, ground.dims.x + 1, ground.dims.y + 1}, [&](Coord2i sample) {
        const auto rise = [&](Coord2i step) {
            return (ground.heights.GetClamped(sample - step) - ground.heights.GetClamped(sample + step)) /
                   (2 * XY_DIST);
        };
        const uint8_t tile = ground.tileIds[sample];
        m_samples[sample] = {-ground.heights[sample],
                             {rise({1, 0}), rise({0, 1})},
                             PaintRgb(TILE_COLORS[tile]),
                             tile == LAND_TILE_FOREST ? 1.0f : 0.0f};
    });
}

ChartSpot CChartGround::Mix(Coord2f at, float sharpness) const {
    const Coord2i dims = m_samples.GetDims();
    at = {std::clamp(at.x * m_samplesPerUnit, 0.0f, float(dims.x)),
          std::clamp(at.y * m_samplesPerUnit, 0.0f, float(dims.y))};
    const Coord2i first = {std::min(int32_t(at.x), dims.x - 1), std::min(int32_t(at.y), dims.y - 1)};
    const auto share = [&](float t) { return std::clamp(0.5f + (t - 0.5f) * (1 + sharpness), 0.0f, 1.0f); };
    const float u = share(at.x - float(first.x)), v = share(at.y - float(first.y));
    const ChartSpot* const north = &m_samples[first];
    const ChartSpot* const south = north + m_samples.GetStride();
    const auto mix = [&](auto ChartSpot::*field) {
        const auto along = [&](const ChartSpot* row) {
            return row[0].*field + (row[1].*field - row[0].*field) * u;
        };
        const auto upper = along(north);
        return upper + (along(south) - upper) * v;
    };
    return {mix(&ChartSpot::height), mix(&ChartSpot::slope), mix(&ChartSpot::color), mix(&ChartSpot::wood)};
}

ChartSpot CChartGround::Look(Coord2f at) const {
    constexpr float WADING_DEPTH = 10;  // the ground isn't visible below it
    const ChartSpot form = Mix(at, 0);
    if (form.height < -WADING_DEPTH) return form;
    // Noise shifts the borders between kinds of ground, which would otherwise show the grid.
    const Coord2f fray = at * std::max(0.09f, 0.4f * m_samplesPerUnit);
    const Coord2f wander = {NoiseFieldLayered(fray, 71, 2), NoiseFieldLayered(fray, 75, 2)};
    const ChartSpot cover = Mix(at + wander * (0.6f / m_samplesPerUnit), 1.2f);
    return {form.height, form.slope, cover.color, cover.wood};
}

PaintColor ChartShade(const ChartSpot& spot, Coord2f at) {
    const auto getWater = [&] {
        return GetWaterColor(std::max(-spot.height, 0.0f)) * (1 + 0.12f * GetSwell(at));
    };
    if (spot.height < -3) return getWater();
    const float grain = NoiseField(at * 0.7f, 73) + 0.8f * NoiseField(at * 0.11f, 74);
    float light = -1.1f * MathDot(spot.slope, CHART_LIGHT);
    if (spot.wood > 0.4f) light += PaintStep(0.4f, 0.6f, spot.wood) * (0.7f * GetCanopyLight(at) + 0.1f);
    const PaintColor color = PaintLit(spot.color * (1 + 0.04f * grain), light / (0.7f + std::abs(light)));
    return spot.height < 6 ? PaintMix(color, getWater(), PaintStep(6, -3, spot.height)) : color;
}
