#include "Platform/Direct3d/D3dFormat.h"

namespace {

constexpr uint32_t BLOCK_SIZE = 4;
constexpr uint32_t OPAQUE = 0xFF000000;

// The position of a channel in a pixel. A channel without bits is 0, or 1 for alpha.
struct Channel {
    uint8_t shift = 0, bits = 0;
};
using Channels = std::array<Channel, 4>;  // blue, green, red, alpha

struct Format {
    uint32_t bits;
    ESoftTexel texel;
    ED3dUsage highestUsage;
    Channels channels = {};
};

constexpr Channels BYTES = {{{0, 8}, {8, 8}, {16, 8}, {24, 8}}}, THREE_BYTES = {{{0, 8}, {8, 8}, {16, 8}}};
constexpr Channels RGB_565 = {{{0, 5}, {5, 6}, {11, 5}}};

// Indexed by ED3dFormat.
constexpr Format FORMATS[D3D_FORMATS] = {
    {0, SOFT_TEXEL_COLOR, D3D_USAGE_PLAIN},
    {32, SOFT_TEXEL_COLOR, D3D_USAGE_RENDER_TARGET, BYTES},
    {32, SOFT_TEXEL_OPAQUE, D3D_USAGE_RENDER_TARGET, THREE_BYTES},
    {16, SOFT_TEXEL_COLOR, D3D_USAGE_RENDER_TARGET, {{{0, 4}, {4, 4}, {8, 4}, {12, 4}}}},
    {16, SOFT_TEXEL_COLOR, D3D_USAGE_RENDER_TARGET, {{{0, 5}, {5, 5}, {10, 5}, {15, 1}}}},
    {24, SOFT_TEXEL_OPAQUE, D3D_USAGE_RENDER_TARGET, THREE_BYTES},
    {16, SOFT_TEXEL_OPAQUE, D3D_USAGE_RENDER_TARGET, RGB_565},
    {16, SOFT_TEXEL_OPAQUE, D3D_USAGE_RENDER_TARGET, {{{0, 5}, {5, 5}, {10, 5}}}},
    {32, SOFT_TEXEL_FLOAT, D3D_USAGE_RENDER_TARGET, BYTES},
    {16, SOFT_TEXEL_COLOR, D3D_USAGE_PLAIN, {{{0, 8}, {0, 8}, {0, 8}, {8, 8}}}},
    {8, SOFT_TEXEL_COLOR, D3D_USAGE_PLAIN, {{{0, 4}, {0, 4}, {0, 4}, {4, 4}}}},
    {8, SOFT_TEXEL_OPAQUE, D3D_USAGE_PLAIN, {{{0, 8}, {0, 8}, {0, 8}}}},
    {8, SOFT_TEXEL_COLOR, D3D_USAGE_PLAIN, {{{}, {}, {}, {0, 8}}}},
    {16, SOFT_TEXEL_SIGNED, D3D_USAGE_PLAIN, {{{}, {8, 8}, {0, 8}}}},
    {4, SOFT_TEXEL_COLOR, D3D_USAGE_PLAIN},
    {8, SOFT_TEXEL_COLOR, D3D_USAGE_PLAIN},
    {8, SOFT_TEXEL_COLOR, D3D_USAGE_PLAIN},
    {8, SOFT_TEXEL_COLOR, D3D_USAGE_PLAIN},
    {8, SOFT_TEXEL_COLOR, D3D_USAGE_PLAIN},
    {32, SOFT_TEXEL_DEPTH_24, D3D_USAGE_DEPTH_STENCIL},
    {32, SOFT_TEXEL_DEPTH_24, D3D_USAGE_DEPTH_STENCIL},
    {16, SOFT_TEXEL_DEPTH_16, D3D_USAGE_DEPTH_STENCIL},
};

bool HasBlocks(ED3dFormat format) { return format >= D3D_FORMAT_DXT1 && format <= D3D_FORMAT_DXT5; }
uint32_t CountBlocks(uint32_t pixels) { return (pixels + BLOCK_SIZE - 1) / BLOCK_SIZE; }

// Expands each channel to eight bits by repeating its bits.
[[gnu::always_inline]] inline uint32_t Widen(const Channels& channels, uint32_t pixel) {
    uint32_t color = channels[3].bits ? 0 : OPAQUE;
#pragma GCC unroll 4
    for (uint32_t i = 0; i < 4; ++i) {
        const auto [shift, bits] = channels[i];
        if (!bits) continue;
        const uint32_t top = (pixel >> shift & ((1u << bits) - 1)) << (8 - bits);
        color |= (bits == 1 ? (top ? 0xFF : 0) : top | top >> bits) << 8 * i;
    }
    return color;
}

uint32_t Narrow(const Channels& channels, uint32_t color) {
    uint32_t pixel = 0;
    for (uint32_t i = 0; i < 4; ++i)
        pixel |= ((color >> 8 * i & 0xFF) * ((1u << channels[i].bits) - 1) + 127) / 255 << channels[i].shift;
    return pixel;
}

template <uint32_t BYTE_COUNT>
void DecodeRow(const Channels channels, const std::byte* pixels, std::span<uint32_t> texels) {
    for (uint32_t& texel : texels) {
        uint32_t pixel = 0;
        std::memcpy(&pixel, pixels, BYTE_COUNT);
        texel = Widen(channels, pixel);
        pixels += BYTE_COUNT;
    }
}

void DecodeRow(const Format& format, const std::byte* pixels, std::span<uint32_t> texels) {
    switch (format.bits) {
        case 8: DecodeRow<1>(format.channels, pixels, texels); break;
        case 16: DecodeRow<2>(format.channels, pixels, texels); break;
        case 24: DecodeRow<3>(THREE_BYTES, pixels, texels); break;
        default: std::memcpy(texels.data(), pixels, texels.size_bytes());
    }
    if (format.texel == SOFT_TEXEL_OPAQUE)
        for (uint32_t& texel : texels) texel |= OPAQUE;
    // Converts signed red and green so that 128 stands for zero, and sets blue to 1.
    if (format.texel == SOFT_TEXEL_SIGNED)
        for (uint32_t& texel : texels) texel ^= 0x8080FF;
}

// Mixes the three lower bytes separately.
uint32_t MixColors(uint32_t a, uint32_t ofA, uint32_t b, uint32_t ofB) {
    uint32_t mixed = OPAQUE;
    for (uint32_t shift = 0; shift < 24; shift += 8)
        mixed |= ((a >> shift & 0xFF) * ofA + (b >> shift & 0xFF) * ofB) / (ofA + ofB) << shift;
    return mixed;
}

using Block = std::array<uint32_t, BLOCK_SIZE * BLOCK_SIZE>;

Block DecodeColors(uint64_t half, bool mayBeTransparent) {
    const uint32_t first = half & 0xFFFF, second = half >> 16 & 0xFFFF;
    const uint32_t a = Widen(RGB_565, first), b = Widen(RGB_565, second);
    const bool hasFour = first > second || !mayBeTransparent;
    const uint32_t palette[] = {a, b, hasFour ? MixColors(a, 2, b, 1) : MixColors(a, 1, b, 1),
                                hasFour ? MixColors(a, 1, b, 2) : 0};
    Block block;
    for (uint32_t i = 0; i < block.size(); ++i) block[i] = palette[half >> (32 + 2 * i) & 3];
    return block;
}

void SetAlpha(uint32_t& texel, uint32_t alpha) { texel = (texel & ~OPAQUE) | alpha << 24; }

void DecodeInterpolatedAlphas(uint64_t half, Block& block) {
    const uint32_t a = half & 0xFF, b = half >> 8 & 0xFF;
    uint32_t palette[8] = {a, b, 0, 0, 0, 0, 0, 0xFF};
    for (uint32_t i = 1; i < (a > b ? 7 : 5); ++i)
        palette[i + 1] = a > b ? (a * (7 - i) + b * i) / 7 : (a * (5 - i) + b * i) / 5;
    for (uint32_t i = 0; i < block.size(); ++i) SetAlpha(block[i], palette[half >> (16 + 3 * i) & 7]);
}

Block DecodeBlock(ED3dFormat format, const std::byte* bytes) {
    uint64_t halves[2];
    std::memcpy(halves, bytes, sizeof(uint64_t));
    if (format == D3D_FORMAT_DXT1) return DecodeColors(halves[0], true);
    std::memcpy(halves, bytes, sizeof(halves));
    Block block = DecodeColors(halves[1], false);
    if (format >= D3D_FORMAT_DXT4)
        DecodeInterpolatedAlphas(halves[0], block);
    else
        for (uint32_t i = 0; i < block.size(); ++i) SetAlpha(block[i], (halves[0] >> 4 * i & 0xF) * 0x11);
    return block;
}

void DecodeBlocks(ED3dFormat format, const std::byte* picture, const TRect<uint32_t>& rect,
                  const SoftPlane& plane) {
    const size_t pitch = D3dFormatGetPitch(format, plane.size.x), blockBytes = D3dFormatGetPitch(format, 1);
    for (uint32_t y = rect.y0 & -BLOCK_SIZE; y < rect.y1; y += BLOCK_SIZE) {
        for (uint32_t x = rect.x0 & -BLOCK_SIZE; x < rect.x1; x += BLOCK_SIZE) {
            const Block block =
                DecodeBlock(format, picture + y / BLOCK_SIZE * pitch + x / BLOCK_SIZE * blockBytes);
            for (uint32_t row = 0; row < std::min(BLOCK_SIZE, plane.size.y - y); ++row)
                std::copy_n(&block[row * BLOCK_SIZE], BLOCK_SIZE, plane.GetRow(y + row) + x);
        }
    }
}

}  // namespace

bool D3dFormatServes(ED3dFormat format, ED3dUsage usage) {
    if (format == D3D_FORMAT_NONE || format >= D3D_FORMATS) return false;
    const ED3dUsage highest = FORMATS[format].highestUsage;
    return usage == highest || (usage == D3D_USAGE_PLAIN && highest == D3D_USAGE_RENDER_TARGET);
}

ESoftTexel D3dFormatGetTexel(ED3dFormat format) { return FORMATS[format].texel; }

uint32_t D3dFormatGetPitch(ED3dFormat format, uint32_t width) {
    return (HasBlocks(format) ? CountBlocks(width) * BLOCK_SIZE * BLOCK_SIZE : width) * FORMATS[format].bits /
           8;
}

size_t D3dFormatGetBytes(ED3dFormat format, Coord2u size) {
    return size_t{D3dFormatGetPitch(format, size.x)} * (HasBlocks(format) ? CountBlocks(size.y) : size.y);
}

void D3dFormatDecode(ED3dFormat format, const std::byte* picture, const TRect<uint32_t>& rect,
                     const SoftPlane& plane) {
    const size_t pitch = D3dFormatGetPitch(format, plane.size.x);
    if (HasBlocks(format))
        DecodeBlocks(format, picture, rect, plane);
    else
        for (uint32_t y = rect.y0; y < rect.y1; ++y)
            DecodeRow(FORMATS[format], picture + y * pitch + D3dFormatGetPitch(format, rect.x0),
                      {plane.GetRow(y) + rect.x0, rect.Width()});
}

void D3dFormatEncode(ED3dFormat format, const SoftPlane& plane, std::byte* picture) {
    const uint32_t bytes = FORMATS[format].bits / 8;
    for (uint32_t y = 0; y < plane.size.y; ++y) {
        const std::span<const uint32_t> row(plane.GetRow(y), plane.size.x);
        if (bytes == sizeof(uint32_t)) {
            picture = std::ranges::copy(std::as_bytes(row), picture).out;
            continue;
        }
        for (const uint32_t color : row) {
            const uint32_t pixel = Narrow(FORMATS[format].channels, color);
            std::memcpy(picture, &pixel, bytes);
            picture += bytes;
        }
    }
}
