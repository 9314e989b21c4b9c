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

// The endpoints are colours of the block itself: the darkest and the brightest as the eye sees them.
ImgDxtColor Encode(const CTrnTileCells::BlockPixels& pixels) {
    std::array<uint16_t, std::tuple_size_v<CTrnTileCells::BlockPixels>> colors;
    std::array<uint32_t, colors.size()> keys;
    for (size_t i = 0; i < pixels.size(); ++i) {
        const auto scale = [&](uint32_t shift, uint32_t most) {
            return ((pixels[i] >> shift & 0xFF) * most + 127) / 255;
        };
        const uint32_t red = scale(16, 31), green = scale(8, 63), blue = scale(0, 31);
        colors[i] = static_cast<uint16_t>(red << 11 | green << 5 | blue);
        keys[i] = blue + 5 * green + 3 * red;
    }
    const auto [least, greatest] = std::ranges::minmax_element(keys);
    const uint16_t from = colors[least - keys.begin()], to = colors[greatest - keys.begin()];
    const uint32_t range = *greatest - *least;
    if (!range) return {from, from, 0};
    // By how many thirds the colour is on its way from one endpoint to the other.
    constexpr uint32_t INDICES[] = {0, 2, 3, 1};
    ImgDxtColor block = {std::max(from, to), std::min(from, to), 0};
    for (size_t i = 0; i < keys.size(); ++i) {
        const uint32_t thirds = ((keys[i] - *least) * 3 + range / 2) / range;
        block.indices |= INDICES[from > to ? thirds : 3 - thirds] << (2 * i);
    }
    return block;
}

ImgDxtColor BlendBlock(std::span<const CTrnTileCells::Cell> cells, uint32_t block) {
    size_t base = cells.size() - 1;
    bool isMixed = false;
    for (; base && cells[base].coverages[block] != CTrnTileCells::COVERS_ALL; --base)
        isMixed |= cells[base].coverages[block] == CTrnTileCells::COVERS_PART;
    if (!isMixed) return cells[base].colors[block];

    CTrnTileCells::BlockPixels pixels = cells[base].pixels[block];
    for (const CTrnTileCells::Cell& cell : cells.subspan(base + 1)) MixOver(pixels, cell.pixels[block]);
    return Encode(pixels);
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
    MapForEachCell({0, 0, CHUNK_SIZE, CHUNK_SIZE}, [&](Coord2i tile) {
        std::array<CTrnTileCells::Cell, TRN_LAYERS_MAX> cells;
        size_t count = 0;
        for (const auto [tileId, cell] : layers[tile.y * CHUNK_SIZE + tile.x].Get())
            cells[count++] = tiles[tileId].Get(level, cell);
        ImgDxtColor* row = blocks + (tile.y * stride + tile.x) * side;
        for (uint32_t y = 0; y < side; ++y, row += stride) {
            for (uint32_t x = 0; x < side; ++x) row[x] = BlendBlock({cells.data(), count}, y * side + x);
        }
    });
}

void TrnBlendMips(CImage& image) { ImgMipGenerate(image, TRN_CELL_LEVELS - GetFirstLevel(image)); }
