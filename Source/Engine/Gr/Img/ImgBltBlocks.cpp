#include <cstring>

#include "Engine/Gr/Img/ImgAlpha.h"
#include "Engine/Gr/Img/ImgBltKernels.h"
#include "Engine/Gr/Img/ImgDxt.h"

namespace {

// Four rows of pixels, of which a part of some blocks is wanted.
struct Strip {
    static constexpr uint32_t WIDTH = 256;
    static constexpr ptrdiff_t STRIDE = WIDTH * 4;

    alignas(64) uint32_t pixels[4][WIDTH];
};

uint32_t CountBlocks(uint32_t pixels) { return (pixels + 3) / 4; }

// Calls visit(x, y, width, height) for parts of the region that a strip can hold.
template <class Visit>
void ForEachStrip(uint32_t width, uint32_t height, Visit&& visit) {
    for (uint32_t y = 0; y < height; y += 4)
        for (uint32_t x = 0; x < width; x += Strip::WIDTH)
            visit(x, y, std::min(width - x, Strip::WIDTH), std::min(height - y, 4u));
}

void DecodeBlocks(const ImgBltRegion& region) {
    const auto stride = region.dest.stride;
    ForEachStrip(region.width, region.height, [&](uint32_t x, uint32_t y, uint32_t width, uint32_t height) {
        const std::byte* blocks = region.source.From(x, y).bits;
        std::byte* to = region.dest.From(x, y).bits;
        // Blocks that lie inside go straight to their place.
        if (width % 4 == 0 && height == 4)
            return ImgDxtDecode(region.source.format, reinterpret_cast<uint32_t*>(to), stride, blocks,
                                width / 4);
        Strip strip;
        ImgDxtDecode(region.source.format, strip.pixels[0], Strip::STRIDE, blocks, CountBlocks(width));
        for (uint32_t row = 0; row < height; ++row)
            std::memcpy(to + row * stride, strip.pixels[row], width * 4);
    });
}

// Drivers that take normal maps in this format want the channels as they are stored.
void DecodeStoredNormals(const ImgBltRegion& region) {
    ImgBltRegion asColor = region;
    asColor.source.format = GR_FORMAT_DXT5;
    ImgBltFindWay(region.dest.format, GR_FORMAT_DXT5).Run(asColor);
}

void EncodeTo(std::byte* blocks, EGrFormat format, const ImgBltSide<const std::byte>& source, uint32_t width,
              uint32_t height) {
    if (width % 4 == 0 && height == 4)
        return ImgDxtEncode(format, blocks, reinterpret_cast<const uint32_t*>(source.bits), source.stride,
                            width / 4);
    // What lies outside repeats the pixel before it.
    Strip strip;
    for (uint32_t x = 0; x < width; x += 4) {
        uint32_t last = 0;
        for (uint32_t i = 0; i < 16; ++i) {
            const uint32_t column = x + i % 4, row = i / 4;
            if (column < width && row < height)
                std::memcpy(&last, source.bits + row * source.stride + column * 4, 4);
            strip.pixels[row][column] = last;
        }
    }
    ImgDxtEncode(format, blocks, strip.pixels[0], Strip::STRIDE, CountBlocks(width));
}

void EncodeBlocks(const ImgBltRegion& region) {
    ForEachStrip(region.width, region.height, [&](uint32_t x, uint32_t y, uint32_t width, uint32_t height) {
        EncodeTo(region.dest.From(x, y).bits, region.dest.format, region.source.From(x, y), width, height);
    });
}

template <bool BLEND, bool PREMULTIPLIED>
SIMD_KERNEL void CombineRow(uint32_t* __restrict dest, const std::byte* __restrict source, size_t count,
                            uint32_t kept) {
    for (size_t i = 0; i < count; ++i) {
        uint32_t pixel;
        std::memcpy(&pixel, source + i * 4, 4);
        if constexpr (BLEND) pixel = ImgAlphaBlend<PREMULTIPLIED>(pixel, dest[i]);
        dest[i] = (pixel & ~kept) | (dest[i] & kept);
    }
}

// Blocks that take their old pixels into account.
void EncodeOnto(const ImgBltRegion& region) {
    ForEachStrip(region.width, region.height, [&](uint32_t x, uint32_t y, uint32_t width, uint32_t height) {
        Strip strip;
        std::byte encoded[Strip::WIDTH / 4 * 16];
        std::byte* blocks = region.dest.From(x, y).bits;
        const auto source = region.source.From(x, y);
        ImgDxtDecode(region.dest.format, strip.pixels[0], Strip::STRIDE, blocks, CountBlocks(width));
        for (uint32_t row = 0; row < height; ++row)
            ImgBltCombine(strip.pixels[row], source.bits + row * source.stride, width, region.flags, false);
        // A blend leaves what lies outside as it was.
        if (region.flags & GR_BLT_BLEND)
            ImgDxtEncode(region.dest.format, encoded, strip.pixels[0], Strip::STRIDE, CountBlocks(width));
        else
            EncodeTo(encoded, region.dest.format,
                     {GR_FORMAT_ARGB8888, reinterpret_cast<const std::byte*>(strip.pixels[0]), Strip::STRIDE},
                     width, height);
        ImgBltReplaceBlocks(region.dest.format, blocks, encoded, CountBlocks(width), region.flags);
    });
}

constexpr ImgBltConverter s_blockConverters[] = {
    {GR_FORMAT_ARGB8888, GR_FORMAT_DXT1, 0, DecodeBlocks},
    {GR_FORMAT_ARGB8888, GR_FORMAT_DXT2, 0, DecodeBlocks},
    {GR_FORMAT_ARGB8888, GR_FORMAT_DXT3, 0, DecodeBlocks},
    {GR_FORMAT_ARGB8888, GR_FORMAT_DXT4, 0, DecodeBlocks},
    {GR_FORMAT_ARGB8888, GR_FORMAT_DXT5, 0, DecodeBlocks},
    {GR_FORMAT_ARGB8888, GR_FORMAT_DXTA, 0, DecodeBlocks},
    {GR_FORMAT_ARGB8888, GR_FORMAT_DXTL, 0, DecodeBlocks},
    {GR_FORMAT_ARGB8888, GR_FORMAT_DXTN, 0, DecodeBlocks},
    {GR_FORMAT_ABGR8888, GR_FORMAT_DXTN, 0, DecodeStoredNormals},

    {GR_FORMAT_DXT1, GR_FORMAT_ARGB8888, 0, EncodeBlocks},
    {GR_FORMAT_DXT2, GR_FORMAT_ARGB8888, 0, EncodeBlocks},
    {GR_FORMAT_DXT3, GR_FORMAT_ARGB8888, 0, EncodeBlocks},
    {GR_FORMAT_DXT4, GR_FORMAT_ARGB8888, 0, EncodeBlocks},
    {GR_FORMAT_DXT5, GR_FORMAT_ARGB8888, 0, EncodeBlocks},
    {GR_FORMAT_DXTA, GR_FORMAT_ARGB8888, 0, EncodeBlocks},
    {GR_FORMAT_DXTL, GR_FORMAT_ARGB8888, 0, EncodeBlocks},
    {GR_FORMAT_DXTN, GR_FORMAT_ARGB8888, 0, EncodeBlocks},

    {GR_FORMAT_DXT1, GR_FORMAT_ARGB8888, GR_BLT_PRESERVE_DEST_ALPHA, EncodeOnto},
    {GR_FORMAT_DXT1, GR_FORMAT_ARGB8888, GR_BLT_PRESERVE_DEST_RGB, EncodeOnto},
    {GR_FORMAT_DXT3, GR_FORMAT_ARGB8888, GR_BLT_PRESERVE_DEST_RGB, EncodeOnto},
    {GR_FORMAT_DXT5, GR_FORMAT_ARGB8888, GR_BLT_PRESERVE_DEST_RGB, EncodeOnto},

    {GR_FORMAT_DXT1, GR_FORMAT_ARGB8888, GR_BLT_BLEND, EncodeOnto},
    {GR_FORMAT_DXT2, GR_FORMAT_ARGB8888, GR_BLT_BLEND, EncodeOnto},
    {GR_FORMAT_DXT3, GR_FORMAT_ARGB8888, GR_BLT_BLEND, EncodeOnto},
    {GR_FORMAT_DXT4, GR_FORMAT_ARGB8888, GR_BLT_BLEND, EncodeOnto},
    {GR_FORMAT_DXT5, GR_FORMAT_ARGB8888, GR_BLT_BLEND, EncodeOnto},
    {GR_FORMAT_DXTA, GR_FORMAT_ARGB8888, GR_BLT_BLEND, EncodeOnto},
    {GR_FORMAT_DXTL, GR_FORMAT_ARGB8888, GR_BLT_BLEND, EncodeOnto},

    {GR_FORMAT_DXT1, GR_FORMAT_ARGB8888, IMG_BLT_BLEND_COLOR, EncodeOnto},
    {GR_FORMAT_DXT2, GR_FORMAT_ARGB8888, IMG_BLT_BLEND_COLOR, EncodeOnto},
    {GR_FORMAT_DXT3, GR_FORMAT_ARGB8888, IMG_BLT_BLEND_COLOR, EncodeOnto},
    {GR_FORMAT_DXT4, GR_FORMAT_ARGB8888, IMG_BLT_BLEND_COLOR, EncodeOnto},
    {GR_FORMAT_DXT5, GR_FORMAT_ARGB8888, IMG_BLT_BLEND_COLOR, EncodeOnto},
    {GR_FORMAT_DXTA, GR_FORMAT_ARGB8888, IMG_BLT_BLEND_COLOR, EncodeOnto},
    {GR_FORMAT_DXTL, GR_FORMAT_ARGB8888, IMG_BLT_BLEND_COLOR, EncodeOnto},
};

}  // namespace

void ImgBltCombine(uint32_t* dest, const std::byte* source, uint32_t count, uint32_t flags,
                   bool premultiplied) {
    uint32_t kept = 0;
    if (flags & GR_BLT_PRESERVE_DEST_ALPHA) kept = 0xFF000000;
    if (flags & GR_BLT_PRESERVE_DEST_RGB) kept = 0xFFFFFF;
    if (!(flags & GR_BLT_BLEND)) return CombineRow<false, false>(dest, source, count, kept);
    (premultiplied ? CombineRow<true, true> : CombineRow<true, false>)(dest, source, count, kept);
}

void ImgBltReplaceBlocks(EGrFormat format, std::byte* dest, const std::byte* source, uint32_t count,
                         uint32_t flags) {
    const uint32_t blockBytes = ImgDxtGetBlockBytes(format);
    uint32_t start = 0, end = blockBytes;
    // In these a half is all colour or all alpha.
    if (format == GR_FORMAT_DXTA || (blockBytes == 16 && format != GR_FORMAT_DXTL)) {
        if (flags & GR_BLT_PRESERVE_DEST_ALPHA) start = 8;
        if (flags & GR_BLT_PRESERVE_DEST_RGB) end = 8;
    }
    for (uint32_t i = 0; i < count; ++i)
        std::memcpy(dest + i * blockBytes + start, source + i * blockBytes + start, end - start);
}

std::span<const ImgBltConverter> ImgBltGetBlockConverters() { return s_blockConverters; }
