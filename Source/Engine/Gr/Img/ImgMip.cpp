#include "Engine/Gr/Img/ImgMip.h"

#include <cstring>

#include "Engine/Gr/Img/ImgAlpha.h"
#include "Engine/Gr/Img/ImgBltKernels.h"
#include "Engine/Gr/Img/ImgDxt.h"
#include "Engine/Gr/Img/ImgPixel.h"

namespace {

enum ERule {
    MEAN,             // every channel by itself
    WEIGHT_BY_ALPHA,  // what is more opaque counts more
    OPAQUE_WINS,      // for alpha of one bit: only the opaque pixels count
};

// Divides whole numbers, of which the dividend has at most 18 bits and the divisor 10, cutting off. Half a
// step above the dividend, the float never falls on the wrong side of a whole number.
SIMD_INLINE uint32_t Divide(uint32_t dividend, uint32_t divisor) {
    const auto quotient = (static_cast<float>(static_cast<int32_t>(dividend)) + 0.5f) /
                          static_cast<float>(static_cast<int32_t>(divisor));
    return static_cast<uint32_t>(static_cast<int32_t>(quotient));
}

// Divides the colour by the alpha, cutting off.
SIMD_INLINE uint32_t DivideByAlpha(uint32_t pixel) {
    const uint32_t alpha = pixel >> 24, divisor = alpha + 255 * (alpha == 0);
    const auto divide = [&](uint32_t shift) {
        const uint32_t quotient = Divide((pixel >> shift & 0xFF) * 255, divisor);
        return (quotient < 255 ? quotient : 255) << shift;
    };
    return alpha << 24 | divide(16) | divide(8) | divide(0);
}

// Two or four pixels become one. Channels keep the bits that they are stored with.
template <ERule RULE, EGrFormat LAYOUT, uint32_t COUNT>
SIMD_INLINE uint32_t Combine(const uint32_t (&pixels)[COUNT]) {
    constexpr uint32_t half = COUNT / 2, log = COUNT / 2;
    constexpr auto widths = ImgFmtGetInfo(LAYOUT).widths;
    constexpr uint32_t alphaShift = widths[0] + widths[1] + widths[2];
    constexpr uint32_t alphaMax = (1u << widths[3]) - 1;
    uint32_t mean = 0;
    if constexpr (LAYOUT == GR_FORMAT_ARGB8888) {
        // Two channels at a time.
        constexpr uint32_t pair = 0xFF00FF;
        uint32_t low = 0x010001 * half, high = low;
        for (const uint32_t pixel : pixels) {
            low += pixel & pair;
            high += pixel >> 8 & pair;
        }
        mean = (low >> log & pair) | (high >> log & pair) << 8;
    } else {
        for (uint32_t c = 0, shift = 0; c < 4; shift += widths[c++]) {
            uint32_t sum = half;
            for (const uint32_t pixel : pixels) sum += pixel >> shift & ((1u << widths[c]) - 1);
            mean |= sum >> log << shift;
        }
    }
    if constexpr (RULE == MEAN) return mean;

    uint32_t alphas[COUNT], alphaSum = 0, differs = 0;
    for (uint32_t i = 0; i < COUNT; ++i) {
        alphas[i] = pixels[i] >> alphaShift & alphaMax;
        alphaSum += alphas[i];
        differs |= alphas[i] ^ alphas[0];
    }
    const uint32_t divisor = alphaSum + (alphaSum == 0);
    uint32_t weighted = 0;
    for (uint32_t c = 0, shift = 0; c < 3; shift += widths[c++]) {
        uint32_t sum = 0;
        for (uint32_t i = 0; i < COUNT; ++i)
            sum += (pixels[i] >> shift & ((1u << widths[c]) - 1)) * alphas[i];
        if (widths[c]) weighted |= Divide(sum, divisor) << shift;
    }
    const uint32_t alpha =
        RULE == WEIGHT_BY_ALPHA ? alphaSum >> log : alphaMax * (alphaSum >= alphaMax * half);
    // A mask and not a branch, so that the loop around this becomes vector code.
    const uint32_t mixed = 0u - (differs != 0);
    return ((weighted | alpha << alphaShift) & mixed) | (mean & ~mixed);
}

// A row whose pixels come from 2 × 2 each.
template <ERule RULE, EGrFormat LAYOUT>
SIMD_KERNEL void ShrinkFour(std::byte* __restrict dest, const std::byte* top, const std::byte* bottom,
                            uint32_t count) {
    using Pixel = ImgPixel<LAYOUT>;
    constexpr size_t PART = 128;
    for (size_t start = 0; start < count; start += PART) {
        const size_t end = std::min<size_t>(count, start + PART);
        const auto shrink = [&]<ERule USED>() {
            for (size_t x = start; x < end; ++x) {
                const std::byte *t = top + x * 2 * Pixel::BYTES, *b = bottom + x * 2 * Pixel::BYTES;
                const uint32_t pixels[4] = {Pixel::Load(t), Pixel::Load(t + Pixel::BYTES), Pixel::Load(b),
                                            Pixel::Load(b + Pixel::BYTES)};
                Pixel::Store(dest + x * Pixel::BYTES, Combine<USED, LAYOUT>(pixels));
            }
        };
        if constexpr (RULE == WEIGHT_BY_ALPHA && LAYOUT == GR_FORMAT_ARGB8888) {
            // Most parts of most images have one alpha all over, which makes the weights equal.
            const uint32_t first = Pixel::Load(top + start * 8);
            uint32_t differs = 0;
            for (size_t x = start * 2; x < end * 2; ++x)
                differs |= (Pixel::Load(top + x * 4) ^ first) | (Pixel::Load(bottom + x * 4) ^ first);
            if (!(differs >> 24)) {
                shrink.template operator()<MEAN>();
                continue;
            }
        }
        shrink.template operator()<RULE>();
    }
}

// Pixels of three bytes don't fit the lanes of a register, so they are widened and narrowed on the way.
SIMD_KERNEL void ShrinkFour24(std::byte* __restrict dest, const std::byte* top, const std::byte* bottom,
                              uint32_t count) {
    using Pixel = ImgPixel<GR_FORMAT_RGB888>;
    constexpr size_t PART = 128;
    uint32_t wide[2][PART * 2], halved[PART];
    for (size_t start = 0; start < count; start += PART) {
        const size_t part = std::min<size_t>(count - start, PART);
        for (size_t x = 0; x < part * 2; ++x) wide[0][x] = Pixel::Load(top + (start * 2 + x) * 3);
        for (size_t x = 0; x < part * 2; ++x) wide[1][x] = Pixel::Load(bottom + (start * 2 + x) * 3);
        for (size_t x = 0; x < part; ++x) {
            const uint32_t pixels[4] = {wide[0][x * 2], wide[0][x * 2 + 1], wide[1][x * 2],
                                        wide[1][x * 2 + 1]};
            halved[x] = Combine<MEAN, GR_FORMAT_ARGB8888>(pixels);
        }
        for (size_t x = 0; x < part; ++x) Pixel::Store(dest + (start + x) * 3, halved[x]);
    }
}

// A row whose pixels come from two each, which lie `step` bytes further every time.
template <ERule RULE, EGrFormat LAYOUT>
void ShrinkTwo(std::byte* dest, const std::byte* first, const std::byte* second, uint32_t step,
               uint32_t count) {
    using Pixel = ImgPixel<LAYOUT>;
    for (size_t x = 0; x < count; ++x) {
        const uint32_t pixels[2] = {Pixel::Load(first + x * step), Pixel::Load(second + x * step)};
        Pixel::Store(dest + x * Pixel::BYTES, Combine<RULE, LAYOUT>(pixels));
    }
}

struct RowFilter {
    uint32_t pixelBytes;
    void (*four)(std::byte* dest, const std::byte* top, const std::byte* bottom, uint32_t count);
    void (*two)(std::byte* dest, const std::byte* first, const std::byte* second, uint32_t step,
                uint32_t count);
};
template <ERule RULE, EGrFormat LAYOUT>
constexpr RowFilter FILTER{ImgPixel<LAYOUT>::BYTES, ShrinkFour<RULE, LAYOUT>, ShrinkTwo<RULE, LAYOUT>};
constexpr RowFilter FILTER_24{3, ShrinkFour24, ShrinkTwo<MEAN, GR_FORMAT_RGB888>};

struct Format {
    EGrFormat format;
    const RowFilter* filter;
    // Blocks are decoded and encoded as this format.
    EGrFormat blocksAs = GR_FORMATS;
};
constexpr Format s_formats[] = {
    {GR_FORMAT_ARGB8888, &FILTER<WEIGHT_BY_ALPHA, GR_FORMAT_ARGB8888>},
    {GR_FORMAT_ABGR8888, &FILTER<WEIGHT_BY_ALPHA, GR_FORMAT_ARGB8888>},
    {GR_FORMAT_XRGB8888, &FILTER<WEIGHT_BY_ALPHA, GR_FORMAT_ARGB8888>},
    {GR_FORMAT_ARGB4444, &FILTER<WEIGHT_BY_ALPHA, GR_FORMAT_ARGB4444>},
    {GR_FORMAT_ARGB1555, &FILTER<OPAQUE_WINS, GR_FORMAT_ARGB1555>},
    {GR_FORMAT_RGB888, &FILTER_24},
    {GR_FORMAT_BGR888, &FILTER_24},
    {GR_FORMAT_RGB565, &FILTER<MEAN, GR_FORMAT_RGB565>},
    {GR_FORMAT_RGB555, &FILTER<MEAN, GR_FORMAT_RGB555>},
    {GR_FORMAT_AL88, &FILTER<WEIGHT_BY_ALPHA, GR_FORMAT_AL88>},
    {GR_FORMAT_AL44, &FILTER<WEIGHT_BY_ALPHA, GR_FORMAT_AL44>},
    {GR_FORMAT_AL8, &FILTER<MEAN, GR_FORMAT_L8>},
    {GR_FORMAT_L8, &FILTER<MEAN, GR_FORMAT_L8>},
    {GR_FORMAT_A8, &FILTER<MEAN, GR_FORMAT_L8>},
    {GR_FORMAT_DXT1, &FILTER<OPAQUE_WINS, GR_FORMAT_ARGB8888>, GR_FORMAT_DXT1},
    {GR_FORMAT_DXT2, &FILTER<WEIGHT_BY_ALPHA, GR_FORMAT_ARGB8888>, GR_FORMAT_DXT2},
    {GR_FORMAT_DXT3, &FILTER<WEIGHT_BY_ALPHA, GR_FORMAT_ARGB8888>, GR_FORMAT_DXT3},
    {GR_FORMAT_DXT4, &FILTER<WEIGHT_BY_ALPHA, GR_FORMAT_ARGB8888>, GR_FORMAT_DXT4},
    {GR_FORMAT_DXT5, &FILTER<WEIGHT_BY_ALPHA, GR_FORMAT_ARGB8888>, GR_FORMAT_DXT5},
    {GR_FORMAT_DXTA, &FILTER<MEAN, GR_FORMAT_ARGB8888>, GR_FORMAT_DXTA},
    // Halved as it is stored, with the brightness as if it were alpha.
    {GR_FORMAT_DXTL, &FILTER<MEAN, GR_FORMAT_ARGB8888>, GR_FORMAT_DXT5},
};

const Format* FindFormat(EGrFormat id) {
    for (const Format& format : s_formats)
        if (format.format == id) return &format;
    return nullptr;
}

// Fills `dims` pixels from a source that has twice as many across, down, or both.
void ShrinkPixels(const RowFilter& filter, std::byte* dest, ptrdiff_t destStride, const std::byte* source,
                  ptrdiff_t sourceStride, Coord2u dims, bool halveX, bool halveY) {
    for (uint32_t y = 0; y < dims.y; ++y) {
        std::byte* to = dest + y * destStride;
        const std::byte* top = source + y * (halveY ? 2 : 1) * sourceStride;
        if (halveX && halveY)
            filter.four(to, top, top + sourceStride, dims.x);
        else if (halveX)
            filter.two(to, top, top + filter.pixelBytes, filter.pixelBytes * 2, dims.x);
        else
            filter.two(to, top, top + sourceStride, filter.pixelBytes, dims.x);
    }
}

void ShrinkBlocks(const Format& format, const ImgBltSide<std::byte>& dest,
                  const ImgBltSide<std::byte>& source, Coord2u dims, bool halveX, bool halveY) {
    constexpr uint32_t WIDTH = 128;
    constexpr ptrdiff_t STRIDE = WIDTH * 4, SOURCE_STRIDE = STRIDE * 2;
    alignas(64) uint32_t large[8][WIDTH * 2], small[4][WIDTH];
    const uint32_t scaleX = halveX ? 2 : 1, scaleY = halveY ? 2 : 1;
    // Premultiplied colours are read as they stand there.
    const EGrFormat storedAs = format.blocksAs == GR_FORMAT_DXT2   ? GR_FORMAT_DXT3
                               : format.blocksAs == GR_FORMAT_DXT4 ? GR_FORMAT_DXT5
                                                                   : format.blocksAs;
    const auto countBlocks = [](uint32_t pixels) { return (pixels + 3) / 4; };
    for (uint32_t y = 0; y < dims.y; y += 4) {
        for (uint32_t x = 0; x < dims.x; x += WIDTH) {
            const Coord2u part{std::min(dims.x - x, WIDTH), std::min(dims.y - y, 4u)};
            const uint32_t columns = countBlocks(part.x * scaleX);
            for (uint32_t row = 0; row < part.y * scaleY; row += 4)
                ImgDxtDecode(storedAs, large[row], SOURCE_STRIDE,
                             source.From(x * scaleX, y * scaleY + row).bits, columns);
            if (storedAs != format.blocksAs)
                for (uint32_t row = 0; row < part.y * scaleY; ++row)
                    for (uint32_t i = 0; i < columns * 4; ++i) large[row][i] = DivideByAlpha(large[row][i]);
            ShrinkPixels(*format.filter, reinterpret_cast<std::byte*>(small), STRIDE,
                         reinterpret_cast<const std::byte*>(large), SOURCE_STRIDE, part, halveX, halveY);
            // Pixels outside the level repeat those inside, so that they don't pull at the colours.
            for (uint32_t row = 0; row < 4; ++row) {
                if (row >= part.y) std::memcpy(small[row], small[row % part.y], part.x * 4);
                for (uint32_t column = part.x; column % 4; ++column)
                    small[row][column] = small[row][column - std::min(part.x, column % 4)];
            }
            ImgDxtEncode(format.blocksAs, dest.From(x, y).bits, small[0], STRIDE, countBlocks(part.x));
        }
    }
}

}  // namespace

bool ImgMipIsPossible(EGrFormat format) { return FindFormat(format) != nullptr; }

void ImgMipGenerate(const ImgView& image, uint32_t levelsProvided) {
    ASSERT(levelsProvided && levelsProvided <= image.levels);
    const Format* format = FindFormat(image.format);
    ASSERT(format);
    Coord2u dims = ImgCalcLevelDims(image.dims, levelsProvided - 1);
    for (uint32_t level = levelsProvided; level < image.levels; ++level) {
        ASSERT((dims.x == 1 || dims.x % 2 == 0) && (dims.y == 1 || dims.y % 2 == 0));
        const bool halveX = dims.x > 1, halveY = dims.y > 1;
        ASSERT(halveX || halveY);
        dims = ImgCalcLevelDims(dims, 1);
        const auto dest = ImgBltGetSide(image, level), source = ImgBltGetSide(image, level - 1);
        if (format->blocksAs == GR_FORMATS)
            ShrinkPixels(*format->filter, dest.bits, dest.stride, source.bits, source.stride, dims, halveX,
                         halveY);
        else
            ShrinkBlocks(*format, dest, source, dims, halveX, halveY);
    }
}
