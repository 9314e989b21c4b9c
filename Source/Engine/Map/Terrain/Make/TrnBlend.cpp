#include "Engine/Map/Terrain/Make/TrnBlend.h"

#include "Engine/Gr/Img/ImgMip.h"

namespace {

constexpr uint32_t BLOCK_SIDE = 4;
constexpr uint32_t IMAGE_SIDE = CHUNK_SIZE * TRN_CELL_TEXELS;

// A cell's side.
constexpr uint32_t GetBlocks(uint32_t level) { return TRN_CELL_TEXELS / BLOCK_SIDE >> level; }

// In DXT1 the order of the endpoints decides whether a block has four colours, or three and a hole.
ImgDxtColor ToOpaqueDxt1(const ImgDxtColor& block) {
    if (block.HasFourColors()) return block;
    if (block.endpoint0 == block.endpoint1) return {block.endpoint0, block.endpoint1, 0};
    return {block.endpoint1, block.endpoint0, block.indices ^ 0x55555555};
}

// The result is opaque. `above` is a copy, so that the loop can become vector code.
void MixOver(CTrnTileCells::BlockPixels& below, const CTrnTileCells::BlockPixels above) {
    for (size_t i = 0; i < below.size(); ++i) {
        // Red and blue have room to be multiplied side by side.
        const uint32_t weight = (above[i] >> 24) + (above[i] >> 31);
        const auto mix = [&](uint32_t mask) {
            return ((above[i] & mask) * weight + (below[i] & mask) * (256 - weight) + (0x808080 & mask)) >>
                       8 &
                   mask;
        };
        below[i] = 0xFF000000 | mix(0xFF00FF) | mix(0x00FF00);
    }
}

// Collects mixed blocks, since the encoder is much faster with many at once.
class CBlockEncoder {
public:
    void Add(const CTrnTileCells::BlockPixels& pixels, ImgDxtColor& dest) {
        for (uint32_t row = 0; row < BLOCK_SIDE; ++row)
            std::memcpy(&m_pixels[row][m_count * BLOCK_SIDE], &pixels[row * BLOCK_SIDE],
                        BLOCK_SIDE * sizeof(uint32_t));
        m_dests[m_count] = &dest;
        if (++m_count == CAPACITY) Flush();
    }
    void Flush() {
        ImgDxtColor blocks[CAPACITY];
        if (m_count)
            ImgDxtEncode(GR_FORMAT_DXT1, reinterpret_cast<std::byte*>(blocks), m_pixels[0],
                         sizeof(m_pixels[0]), m_count);
        for (uint32_t i = 0; i < m_count; ++i) *m_dests[i] = blocks[i];
        m_count = 0;
    }

private:
    static constexpr uint32_t CAPACITY = 64;

    uint32_t m_pixels[BLOCK_SIDE][CAPACITY * BLOCK_SIDE];
    ImgDxtColor* m_dests[CAPACITY];
    uint32_t m_count = 0;
};

void BlendBlock(std::span<const CTrnTileCells::Cell> cells, uint32_t block, ImgDxtColor& dest,
                CBlockEncoder& encoder) {
    size_t base = cells.size() - 1;
    bool isMixed = false;
    for (; base && cells[base].coverages[block] != CTrnTileCells::COVERS_ALL; --base)
        isMixed |= cells[base].coverages[block] == CTrnTileCells::COVERS_PART;
    dest = cells[base].colors[block];
    if (!isMixed) return;

    CTrnTileCells::BlockPixels pixels = cells[base].pixels[block];
    for (const CTrnTileCells::Cell& cell : cells.subspan(base + 1)) MixOver(pixels, cell.pixels[block]);
    encoder.Add(pixels, dest);
}

uint32_t GetFirstLevel(const CImage& image) { return MathHighBitPos(IMAGE_SIDE / image.GetDims().x); }

}  // namespace

void CTrnTileCells::Level::Add(const std::byte* dxt3Block) {
    TrnDxt3Block block;
    std::memcpy(&block, dxt3Block, sizeof(block));
    block.color = ToOpaqueDxt1(block.color);
    colors.Add(block.color);
    coverages.Add(!block.alpha ? COVERS_NOTHING : ~block.alpha ? COVERS_PART : COVERS_ALL);
    ImgDxtDecode(GR_FORMAT_DXT3, pixels.Emplace().data(), BLOCK_SIDE * sizeof(uint32_t),
                 reinterpret_cast<const std::byte*>(&block), 1);
}

CTrnTileCells::CTrnTileCells(const CImage& cells) {
    const ImgConstView view = cells.GetView();
    for (uint32_t level = 0; level < TRN_CELL_LEVELS; ++level) {
        const int32_t side = GetBlocks(level);
        MapForEachCell({0, 0, 4, 4}, [&](Coord2i cell) {
            MapForEachCell({0, 0, side, side}, [&](Coord2i inCell) {
                const Coord2i block = cell * side + inCell;
                m_levels[level].Add(view.bits[level] + block.y * view.strides[level] +
                                    block.x * ImgDxtGetBlockBytes(GR_FORMAT_DXT3));
            });
        });
    }
}

CTrnTileCells::Cell CTrnTileCells::Get(uint32_t level, uint32_t cell) const {
    const size_t first = cell * GetBlocks(level) * GetBlocks(level);
    const Level& blocks = m_levels[level];
    return {&blocks.colors[first], &blocks.coverages[first], &blocks.pixels[first]};
}

CImage TrnBlendCreateImage(uint32_t firstLevel) {
    return CImage(GR_FORMAT_DXT1, Coord2u{1, 1} * (IMAGE_SIDE >> firstLevel));
}

void TrnBlendLevel(std::span<const CTrnTileCells> tiles, const TrnChunkLayers& layers, uint32_t level,
                   CImage& image) {
    ASSERT(level < TRN_CELL_LEVELS);
    const uint32_t side = GetBlocks(level), stride = CHUNK_SIZE * side;
    auto* const blocks = reinterpret_cast<ImgDxtColor*>(image.GetBits(level - GetFirstLevel(image)).data());
    CBlockEncoder encoder;
    MapForEachCell({0, 0, CHUNK_SIZE, CHUNK_SIZE}, [&](Coord2i tile) {
        std::array<CTrnTileCells::Cell, TRN_LAYERS_MAX> cells;
        size_t count = 0;
        for (const auto [tileId, cell] : layers[tile.y * CHUNK_SIZE + tile.x].Get())
            cells[count++] = tiles[tileId].Get(level, cell);
        ImgDxtColor* row = blocks + (tile.y * stride + tile.x) * side;
        for (uint32_t y = 0; y < side; ++y, row += stride) {
            for (uint32_t x = 0; x < side; ++x) {
                if (count == 1)
                    row[x] = cells[0].colors[y * side + x];
                else
                    BlendBlock({cells.data(), count}, y * side + x, row[x], encoder);
            }
        }
    });
    encoder.Flush();
}

void TrnBlendMips(CImage& image) { ImgMipGenerate(image, TRN_CELL_LEVELS - GetFirstLevel(image)); }
