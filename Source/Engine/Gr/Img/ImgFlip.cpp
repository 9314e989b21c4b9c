#include "Engine/Gr/Img/ImgFlip.h"

#include <cstring>

#include "Base/Rtl/Simd.h"
#include "Engine/Gr/Img/ImgBlt.h"

namespace {

constexpr uint32_t BLOCK = 4;

// A pixel, or a block.
template <uint32_t BYTES>
struct Element {
    std::byte bytes[BYTES];
};
template <uint32_t BYTES>
void ReverseRow(std::byte* row, uint32_t count) {
    auto* elements = reinterpret_cast<Element<BYTES>*>(row);
    std::reverse(elements, elements + count);
}
void ReverseRow(std::byte* row, uint32_t count, uint32_t elementBytes) {
    switch (elementBytes) {
        case 1: return ReverseRow<1>(row, count);
        case 2: return ReverseRow<2>(row, count);
        case 3: return ReverseRow<3>(row, count);
        case 4: return ReverseRow<4>(row, count);
        case 8: return ReverseRow<8>(row, count);
        case 16: return ReverseRow<16>(row, count);
        default: ASSERT_NO_CASE(elementBytes);
    }
}

// Where one half of a block keeps what its pixels have each.
struct PixelBits {
    uint32_t start, count;
};
constexpr PixelBits COLOR{32, 2}, EXPLICIT_ALPHA_BITS{0, 4}, INTERPOLATED_ALPHA_BITS{16, 3};

SIMD_INLINE uint64_t MovePixels(uint64_t half, PixelBits bits, Coord2u dims, uint32_t flags) {
    const uint64_t mask = (1u << bits.count) - 1;
    uint64_t moved = half;
    for (uint32_t y = 0; y < dims.y; ++y) {
        for (uint32_t x = 0; x < dims.x; ++x) {
            const uint32_t toX = flags & IMG_FLIP_HORIZONTAL ? dims.x - 1 - x : x;
            const uint32_t toY = flags & IMG_FLIP_VERTICAL ? dims.y - 1 - y : y;
            const uint32_t from = bits.start + (y * BLOCK + x) * bits.count;
            const uint32_t to = bits.start + (toY * BLOCK + toX) * bits.count;
            moved = (moved & ~(mask << to)) | (half >> from & mask) << to;
        }
    }
    return moved;
}
void FlipHalf(std::byte* half, PixelBits bits, Coord2u dims, uint32_t flags) {
    uint64_t value;
    std::memcpy(&value, half, sizeof value);
    // Nearly all blocks are whole, and for them the loops unroll.
    constexpr Coord2u whole{BLOCK, BLOCK};
    value = dims == whole ? MovePixels(value, bits, whole, flags) : MovePixels(value, bits, dims, flags);
    std::memcpy(half, &value, sizeof value);
}

// Mirrors the corner of `dims` pixels that the level covers.
void FlipBlock(EGrFormat format, std::byte* block, Coord2u dims, uint32_t flags) {
    switch (format) {
        case GR_FORMAT_DXT1: return FlipHalf(block, COLOR, dims, flags);
        case GR_FORMAT_DXTA: return FlipHalf(block, INTERPOLATED_ALPHA_BITS, dims, flags);
        case GR_FORMAT_DXT2:
        case GR_FORMAT_DXT3: FlipHalf(block, EXPLICIT_ALPHA_BITS, dims, flags); break;
        case GR_FORMAT_DXT4:
        case GR_FORMAT_DXT5:
        case GR_FORMAT_DXTL: FlipHalf(block, INTERPOLATED_ALPHA_BITS, dims, flags); break;
        default: ASSERT_NO_CASE(format);
    }
    FlipHalf(block + 8, COLOR, dims, flags);
}

// Whether the axis can be flipped without cutting blocks apart.
bool FitsBlocks(uint32_t size) { return size <= BLOCK || size % BLOCK == 0; }

void FlipElements(const ImgView& level, uint32_t flags) {
    const Coord2u block = ImgFmtGetBlockDims(level.format);
    const uint32_t elementBytes = ImgCalcStride(level.format, 1);
    const uint32_t columns = (level.dims.x + block.x - 1) / block.x,
                   rows = (level.dims.y + block.y - 1) / block.y;
    const auto getRow = [&](uint32_t row) {
        return level.bits[0] + static_cast<ptrdiff_t>(row) * level.strides[0];
    };
    if (flags & IMG_FLIP_VERTICAL)
        for (uint32_t row = 0; row < rows / 2; ++row)
            std::swap_ranges(getRow(row), getRow(row) + columns * elementBytes, getRow(rows - 1 - row));
    for (uint32_t row = 0; row < rows; ++row) {
        if (flags & IMG_FLIP_HORIZONTAL) ReverseRow(getRow(row), columns, elementBytes);
        if (block.x == 1) continue;
        const Coord2u covered{std::min(level.dims.x, BLOCK), std::min(level.dims.y, BLOCK)};
        for (uint32_t column = 0; column < columns; ++column)
            FlipBlock(level.format, getRow(row) + column * elementBytes, covered, flags);
    }
}

}  // namespace

void ImgFlip(const ImgView& image, uint32_t flags) {
    if (!flags) return;
    ASSERT(image.format != GR_FORMAT_DXTN);
    const bool inBlocks = ImgFmtClassify(image.format) & IMG_FMT_COMPRESSED;
    for (uint32_t i = 0; i < image.levels; ++i) {
        const ImgView level = image.Sub(i, 1);
        const bool fits = (!(flags & IMG_FLIP_HORIZONTAL) || FitsBlocks(level.dims.x)) &&
                          (!(flags & IMG_FLIP_VERTICAL) || FitsBlocks(level.dims.y));
        if (!inBlocks || fits) {
            FlipElements(level, flags);
            continue;
        }
        CImage pixels(GR_FORMAT_ARGB8888, level.dims, 1);
        ImgBlt(pixels, level);
        FlipElements(pixels, flags);
        ImgBlt(level, pixels);
    }
}
