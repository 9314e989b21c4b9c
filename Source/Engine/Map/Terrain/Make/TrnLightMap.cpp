#include "Engine/Map/Terrain/Make/TrnLightMap.h"

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Img/ImgDxt.h"

namespace {

// How much of each texel of a tile lies in shadow. The two finest levels are smoothed, which takes the texels
// around the tile as well.
template <int32_t LEVEL>
class TTileShadow {
public:
    static constexpr int32_t TEXELS = TRN_SHADOW_BITS_PER_TILE >> LEVEL;
    static constexpr int32_t BITS = 1 << LEVEL;  // a texel's side
    static constexpr int32_t RIM = LEVEL < 2;
    static constexpr int32_t FULL = BITS * BITS * (RIM ? 16 : 1);

    TTileShadow(const TrnShadowBits& bits, Coord2i tile) {
        for (int32_t row = 0; row < SIDE * BITS; ++row) {
            const uint8_t* west = &bits[(tile.y + 1) * TRN_SHADOW_BITS_PER_TILE - RIM * BITS + row][tile.x];
            const uint32_t window =
                (west[0] << 16 | west[1] << 8 | west[2]) >> (8 - RIM * BITS) & MathBitMaskCreate(SIDE * BITS);
            if (!window) continue;
            m_isEmpty = false;
            for (int32_t x = 0; x < SIDE; ++x)
                m_counts[row / BITS][x] +=
                    MathBitCount(window >> (SIDE - 1 - x) * BITS & MathBitMaskCreate(BITS));
        }
    }

    bool IsEmpty() const { return m_isEmpty; }
    int32_t GetWeight(int32_t x, int32_t y) const {
        if constexpr (!RIM) return m_counts[y][x];
        const auto across = [&](int32_t row) {
            return m_counts[row][x] + 2 * m_counts[row][x + 1] + m_counts[row][x + 2];
        };
        return across(y) + 2 * across(y + 1) + across(y + 2);
    }

private:
    static constexpr int32_t SIDE = TEXELS + 2 * RIM;

    uint8_t m_counts[SIDE][SIDE]{};
    bool m_isEmpty = true;
};

struct Dxt5Block {
    uint64_t alpha;
    ImgDxtColor color;
};

uint64_t EncodeDarkness(const uint8_t (&light)[16]) {
    constexpr uint64_t CODES[] = {0, 2, 3, 4, 5, 6, 7, 1};  // of the eight steps, from dark to light
    uint8_t low = 255, high = 0;
    for (const uint8_t value : light) {
        low = std::min(low, value);
        high = std::max(high, value);
    }
    uint64_t block = (255 - low) | (255 - high) << 8;
    if (low == high) return block;
    const uint32_t stepsPerUnit = 0x70000 / (high - low);
#pragma GCC unroll 16
    for (uint32_t i = 0; i < 16; ++i)
        block |= CODES[(stepsPerUnit * (light[i] - low) + 0x8000) >> 16] << (16 + 3 * i);
    return block;
}

}  // namespace

void CTrnLightMapBuilder::Begin(const TrnChunkShadow& shadow, uint32_t level) {
    m_shadow = &shadow;
    m_level = level;
    if (TrnCodecShadowDecompress(shadow.stream, m_shadowBits)) return;
    LogWrite(LOG_ERROR, "Shadow decompression failure");
    m_shadowBits = {};
}

template <int32_t LEVEL>
void CTrnLightMapBuilder::RenderTile(const TTrnGrid<uint8_t>& intensity, Coord2i chunk, Coord2i tile) {
    using Shadow = TTileShadow<LEVEL>;
    constexpr int32_t N = Shadow::TEXELS;
    const auto forEachTexel = [&](auto&& change) {
        for (int32_t y = 0; y < N; ++y)
#pragma GCC unroll 8
            for (int32_t x = 0; x < N; ++x) {
                uint8_t& light = m_light[tile.y * N + y][tile.x * N + x];
                light = static_cast<uint8_t>(change(x, y, light));
            }
    };
    if (m_shadow->IsDark(tile)) return forEachTexel([](int32_t, int32_t, uint32_t) { return 0; });

    const uint8_t *north = &intensity[chunk * CHUNK_SIZE + tile], *south = north + intensity.GetStride();
    const int32_t nw = north[0], ne = north[1], sw = south[0], se = south[1];
    forEachTexel([&](int32_t x, int32_t y, uint32_t) {
        const uint32_t sum = x + y <= N ? N * nw + x * (ne - nw) + y * (sw - nw)
                                        : N * se + (N - x) * (sw - se) + (N - y) * (ne - se);
        return (sum + N / 2) / N;
    });
    const Shadow shadow(m_shadowBits, tile);
    if (shadow.IsEmpty()) return;
    forEachTexel([&](int32_t x, int32_t y, uint32_t light) {
        return (Shadow::FULL - shadow.GetWeight(x, y)) * light / Shadow::FULL;
    });
}

void CTrnLightMapBuilder::Render(const TTrnGrid<uint8_t>& intensity, Coord2i chunk, int32_t firstRow,
                                 int32_t endRow) {
    MapForEachCell({0, firstRow, CHUNK_SIZE, endRow}, [&](Coord2i tile) {
        switch (m_level) {
            case 0: return RenderTile<0>(intensity, chunk, tile);
            case 1: return RenderTile<1>(intensity, chunk, tile);
            case 2: return RenderTile<2>(intensity, chunk, tile);
            case 3: return RenderTile<3>(intensity, chunk, tile);
            default: ASSERT_NO_CASE(m_level);
        }
    });
}

CImage CTrnLightMapBuilder::Compress(uint16_t tintColor) {
    CImage image(GR_FORMAT_DXT5, Coord2u{1, 1} * (TRN_LIGHT_MAP_SIDE >> m_level));
    for (uint32_t level = 0; level < image.GetLevels(); ++level) {
        const uint32_t side = image.GetDims(level).x;
        std::byte* next = image.GetBits(level).data();
        for (uint32_t y = 0; y < side; y += 4) {
            for (uint32_t x = 0; x < side; x += 4, next += sizeof(Dxt5Block)) {
                uint8_t light[16];
                for (uint32_t row = 0; row < 4; ++row) std::memcpy(&light[4 * row], &m_light[y + row][x], 4);
                // Levels that are smaller than a block repeat their texels.
                for (uint32_t i = 0; side < 4 && i < 16; ++i) light[i] = m_light[i / 4 % side][i % side];
                const Dxt5Block block = {EncodeDarkness(light), {tintColor, tintColor, 0}};
                std::memcpy(next, &block, sizeof(block));

                // The next level takes the place of texels that have been read.
                for (const uint32_t i : {0, 2, 8, 10})
                    m_light[y / 2 + i / 8][x / 2 + i % 4 / 2] =
                        (light[i] + light[i + 1] + light[i + 4] + light[i + 5]) / 4;
            }
        }
    }
    return image;
}
