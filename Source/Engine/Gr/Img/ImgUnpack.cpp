#include "Engine/Gr/Img/ImgUnpack.h"

#include <cstring>

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/ImgDxt.h"

namespace {

void UnpackPixels(uint32_t* pixels, size_t count, EImgUnpackKey key) {
    for (size_t i = 0; i < count; ++i) {
        const uint32_t alpha = pixels[i] >> 24;
        const uint32_t unpacked =
            key == IMG_UNPACK_UPPER ? (alpha < 128 ? 0 : (alpha - 128) * 2) : (alpha < 128 ? alpha * 2 : 255);
        pixels[i] = (pixels[i] & 0xFFFFFF) | unpacked << 24;
    }
}

void UnpackBlocks(std::byte* blocks, uint32_t count, EImgUnpackKey key) {
    constexpr uint32_t PART = 64;
    std::byte halves[PART][8];
    uint32_t pixels[4][PART * 4];
    for (uint32_t at = 0; at < count; at += PART) {
        const uint32_t part = std::min(count - at, PART);
        for (uint32_t i = 0; i < part; ++i) std::memcpy(halves[i], blocks + (at + i) * 16, 8);
        ImgDxtDecode(GR_FORMAT_DXTA, pixels[0], sizeof pixels[0], halves[0], part);
        for (auto& row : pixels) UnpackPixels(row, part * 4, key);
        ImgDxtEncode(GR_FORMAT_DXTA, halves[0], pixels[0], sizeof pixels[0], part);
        for (uint32_t i = 0; i < part; ++i) {
            // Blocks without any alpha stay as they are.
            std::byte* block = blocks + (at + i) * 16;
            uint32_t start;
            std::memcpy(&start, block, sizeof start);
            if (start) std::memcpy(block, halves[i], 8);
        }
    }
}

}  // namespace

void ImgUnpack(const ImgView& image, EImgUnpackKey key) {
    ASSERT(ImgUnpackIsPossible(image.format));
    for (uint32_t level = 0; level < image.levels; ++level) {
        const Coord2u dims = ImgCalcLevelDims(image.dims, level);
        const uint32_t blockHeight = ImgFmtGetBlockDims(image.format).y;
        for (uint32_t y = 0; y < dims.y; y += blockHeight) {
            std::byte* row =
                image.bits[level] + static_cast<ptrdiff_t>(y / blockHeight) * image.strides[level];
            if (image.format == GR_FORMAT_DXT5)
                UnpackBlocks(row, (dims.x + 3) / 4, key);
            else
                UnpackPixels(reinterpret_cast<uint32_t*>(row), dims.x, key);
        }
    }
}

uint8_t ImgSampleDxt5Alpha(const ImgConstView& image, Coord2f uv) {
    ASSERT(image.format == GR_FORMAT_DXT5 && image.levels && image.dims.x && image.dims.y);
    ASSERT(uv.x >= 0 && uv.x <= 1 && uv.y >= 0 && uv.y <= 1);
    const uint32_t x = MathFloorToUnsigned(uv.x * static_cast<float>(image.dims.x - 1));
    const uint32_t y = MathFloorToUnsigned(uv.y * static_cast<float>(image.dims.y - 1));
    uint64_t half;
    std::memcpy(&half, image.bits[0] + static_cast<ptrdiff_t>(y / 4) * image.strides[0] + x / 4 * 16,
                sizeof half);
    const auto alphas = ImgDxtGetAlphas(static_cast<uint8_t>(half), static_cast<uint8_t>(half >> 8));
    return alphas[half >> (16 + 3 * (y % 4 * 4 + x % 4)) & 7];
}
