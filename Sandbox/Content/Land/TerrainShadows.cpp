// A sun ray is identified by its height at x = 0. A point of the ground is in shadow if something to the west
// of it reaches its ray.
#include "Sandbox/Content/Land/TerrainShadows.h"

#include "Engine/Map/Terrain/Ground/TrnQuery.h"
#include "Sandbox/Content/Paint/NoiseField.h"

namespace {

constexpr float BIT_SIZE = XY_DIST / TRN_SHADOW_BITS_PER_TILE;
constexpr float BIAS = 3;  // prevents speckles behind small bumps
constexpr float LEAF_CLUMP = 46;

// The part of a caster that blocks light in one row.
struct Slice {
    float west;             // its beginning, relative to the caster's centre
    float lowest, highest;  // the rays that it blocks, by their height above the foot of its centre
};

std::optional<Slice> SliceBox(const TerrainCaster& caster, float y, float fall) {
    const Coord2f along = {std::cos(caster.turnRadians), std::sin(caster.turnRadians)},
                  across = {-along.y, along.x};
    std::optional<Slice> slice;
    const float reach = MathLength(caster.halfSize);
    for (float x = -reach; x <= reach; x += BIT_SIZE / 2) {
        const float aside = std::abs(MathDot({x, y}, across)) / caster.halfSize.y;
        if (aside > 1 || std::abs(MathDot({x, y}, along)) > caster.halfSize.x) continue;
        const float top =
            caster.shape == TERRAIN_CASTER_ROOF ? PaintMix(caster.top, caster.bottom, aside) : caster.top;
        if (!slice) slice = {x, caster.bottom + x * fall, top + x * fall};
        slice->highest = std::max(slice->highest, top + x * fall);
    }
    return slice;
}

std::optional<Slice> SliceCaster(const TerrainCaster& caster, float y, float fall) {
    if (caster.shape == TERRAIN_CASTER_BOX || caster.shape == TERRAIN_CASTER_ROOF)
        return SliceBox(caster, y, fall);
    const float radius = caster.halfSize.x, height = caster.top - caster.bottom;
    if (std::abs(y) >= radius) return {};
    const float half = std::sqrt(radius * radius - y * y), slant = half * fall;
    if (caster.shape == TERRAIN_CASTER_POST) return Slice{-half, caster.bottom - slant, caster.top + slant};
    if (caster.shape == TERRAIN_CASTER_CONE)
        return Slice{-half, caster.bottom - slant,
                     caster.bottom + std::max(slant, height * (1 - std::abs(y) / radius))};
    const float middle = caster.bottom + height / 2, reach = std::hypot(slant, height / 2 * half / radius);
    return Slice{-half, middle - reach, middle + reach};
}

// There are fewer leaves near the outline.
bool IsBlocked(const TerrainCaster& caster, const Slice& slice, float y, float ray) {
    if (ray < slice.lowest || ray > slice.highest) return false;
    if (caster.shape != TERRAIN_CASTER_CROWN && caster.shape != TERRAIN_CASTER_CONE) return true;
    const float depth = std::min({ray - slice.lowest, slice.highest - ray, caster.halfSize.x - std::abs(y)});
    const float leaves = NoiseField((caster.at + Coord2f{ray * 1.7f, y}) * (1 / LEAF_CLUMP), 7);
    if (caster.shape == TERRAIN_CASTER_CONE) return depth > leaves * LEAF_CLUMP / 2;
    return leaves < std::min(depth / LEAF_CLUMP - 0.4f, 0.38f);
}

class CShadowRows {
public:
    CShadowRows(const TrnGround& ground, std::span<const TerrainCaster> casters)
        : m_ground(ground), m_casters(casters), m_fall(std::tan(ground.shading.lightElevation)) {
        m_rays.SetCount(ground.dims.x * TRN_SHADOW_BITS_PER_TILE);
        for (const TerrainCaster& caster : casters)
            m_feet.Add(-TrnQueryAltitude(ground, {caster.at}).value_or(0));
    }

    // Writes a byte for each tile. Rows are numbered from the north.
    void Cast(int32_t row, std::span<uint8_t> bytes) {
        const auto darken = [&](size_t bit) { bytes[bit / 8] |= 0x80 >> bit % 8; };
        FindRays(row);
        float horizon = m_rays[0];
        for (size_t bit = 0; const float ray : m_rays) {
            if (ray + BIAS < horizon) darken(bit);
            horizon = std::max(horizon, ray);
            ++bit;
        }

        for (size_t i = 0; i < m_casters.size(); ++i) {
            const TerrainCaster& caster = m_casters[i];
            const float y = m_ground.mapRect.y1 - (row + 0.5f) * BIT_SIZE - caster.at.y;
            if (std::abs(y) > caster.halfSize.x + caster.halfSize.y) continue;
            const std::optional<Slice> slice = SliceCaster(caster, y, m_fall);
            if (!slice) continue;
            const float x = caster.at.x - m_ground.mapRect.x0, foot = m_feet[i] + x * m_fall;
            for (size_t bit = std::max(MathRoundToInt((x + slice->west) / BIT_SIZE), 0);
                 bit < m_rays.Count() && m_rays[bit] - foot <= slice->highest; ++bit)
                if (IsBlocked(caster, *slice, y, m_rays[bit] - foot)) darken(bit);
        }
    }

private:
    void FindRays(int32_t row) {
        const auto north = m_ground.heights.GetRow(row / TRN_SHADOW_BITS_PER_TILE);
        const auto south = m_ground.heights.GetRow(row / TRN_SHADOW_BITS_PER_TILE + 1);
        const auto getFraction = [](int32_t bit) {
            return (bit % TRN_SHADOW_BITS_PER_TILE + 0.5f) / TRN_SHADOW_BITS_PER_TILE;
        };
        const auto getRay = [&](int32_t tile) {
            return tile * XY_DIST * m_fall - PaintMix(north[tile], south[tile], getFraction(row));
        };
        float* ray = m_rays.data();
        for (int32_t tile = 0; tile < m_ground.dims.x; ++tile) {
            const float west = getRay(tile), east = getRay(tile + 1);
            for (int32_t bit = 0; bit < TRN_SHADOW_BITS_PER_TILE; ++bit)
                *ray++ = PaintMix(west, east, getFraction(bit));
        }
    }

    const TrnGround& m_ground;
    const std::span<const TerrainCaster> m_casters;
    const float m_fall;  // descent of a ray per unit towards the east
    TArray<float> m_feet;
    TArray<float> m_rays;  // for the current row
};

}  // namespace

void TerrainCastShadows(TrnGround& ground, std::span<const TerrainCaster> casters) {
    const int32_t width = ground.dims.x, rowCount = ground.dims.y * TRN_SHADOW_BITS_PER_TILE;
    TArray<uint8_t> bitmap;
    bitmap.SetCount(width * rowCount);
    CShadowRows rows(ground, casters);
    for (int32_t row = 0; row < rowCount; ++row)
        rows.Cast(row, std::span(bitmap).subspan(row * width, width));

    MapForEachCell(ground.GetChunkRect(), [&](Coord2i chunk) {
        const Coord2i border = chunk * CHUNK_SIZE - Coord2i{1, 1};
        TrnShadowBits bits;
        MapForEachCell({0, 0, TRN_SHADOW_ROW_BYTES, TRN_SHADOW_SIDE}, [&](Coord2i at) {
            const int32_t row = std::clamp(border.y * TRN_SHADOW_BITS_PER_TILE + at.y, 0, rowCount - 1);
            bits[at.y][at.x] = bitmap[row * width + std::clamp(border.x + at.x, 0, width - 1)];
        });
        ground.shadows[ground.GetChunkIndex(chunk)] = TrnShadowCreate(bits);
    });
}
