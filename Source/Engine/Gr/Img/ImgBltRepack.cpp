#include <cstring>

#include "Engine/Gr/Img/ImgAlpha.h"
#include "Engine/Gr/Img/ImgBltKernels.h"
#include "Engine/Gr/Img/ImgDxt.h"

namespace {

constexpr uint32_t BLOCK_PIXELS = 16;

uint64_t LoadHalf(const std::byte* half) {
    uint64_t value;
    std::memcpy(&value, half, sizeof value);
    return value;
}
void StoreHalf(std::byte* half, uint64_t value) { std::memcpy(half, &value, sizeof value); }

ImgDxtColor LoadColor(const std::byte* half) {
    ImgDxtColor color;
    std::memcpy(&color, half, sizeof color);
    return color;
}
void StoreColor(std::byte* half, const ImgDxtColor& color) { std::memcpy(half, &color, sizeof color); }

// The low bit of each pixel's two is set where a block without an alpha half shows nothing.
uint32_t GetHoles(const ImgDxtColor& color) {
    return color.HasFourColors() ? 0 : color.indices & color.indices >> 1 & 0x55555555;
}

bool HasExplicitAlpha(EGrFormat format) { return format == GR_FORMAT_DXT2 || format == GR_FORMAT_DXT3; }
bool IsPremultiplied(EGrFormat format) { return format == GR_FORMAT_DXT2 || format == GR_FORMAT_DXT4; }

// Each pixel's alpha, from a block that begins with an alpha half or has holes.
std::array<uint8_t, BLOCK_PIXELS> GetAlphas(EGrFormat format, const std::byte* block) {
    std::array<uint8_t, BLOCK_PIXELS> alphas;
    const uint64_t half = LoadHalf(block);
    if (format == GR_FORMAT_DXT1) {
        const uint32_t holes = GetHoles(LoadColor(block));
        for (uint32_t i = 0; i < BLOCK_PIXELS; ++i) alphas[i] = holes >> 2 * i & 1 ? 0 : 255;
    } else if (HasExplicitAlpha(format)) {
        for (uint32_t i = 0; i < BLOCK_PIXELS; ++i)
            alphas[i] = static_cast<uint8_t>((half >> 4 * i & 15) * 17);
    } else {
        const auto palette = ImgDxtGetAlphas(static_cast<uint8_t>(half), static_cast<uint8_t>(half >> 8));
        for (uint32_t i = 0; i < BLOCK_PIXELS; ++i) alphas[i] = palette[half >> (16 + 3 * i) & 7];
    }
    return alphas;
}

enum ECover { SEE_THROUGH, MIXED, OPAQUE };
ECover GetCover(EGrFormat format, const std::byte* block) {
    if (format == GR_FORMAT_DXT1) {
        const ImgDxtColor color = LoadColor(block);
        return color.HasFourColors() ? OPAQUE : color.indices == ~0u ? SEE_THROUGH : MIXED;
    }
    const uint64_t half = LoadHalf(block);
    uint32_t alpha = 0;
    if (HasExplicitAlpha(format)) {
        alpha = half & 15;
        if (half != alpha * 0x1111111111111111ull) return MIXED;
        return alpha == 0 ? SEE_THROUGH : alpha == 15 ? OPAQUE : MIXED;
    }
    const uint64_t index = half >> 16 & 7;
    if (half >> 16 != index * 0x249249249249ull) return MIXED;
    alpha = ImgDxtGetAlphas(static_cast<uint8_t>(half), static_cast<uint8_t>(half >> 8))[index];
    return alpha == 0 ? SEE_THROUGH : alpha == 255 ? OPAQUE : MIXED;
}

template <class Visit>
void ForEachBlock(const ImgBltRegion& region, Visit&& visit) {
    for (uint32_t y = 0; y < region.height; y += 4)
        for (uint32_t x = 0; x < region.width; x += 4)
            visit(region.dest.From(x, y).bits, region.source.From(x, y).bits);
}

// Collects the blocks that have to become pixels, since many at once are faster, and combines each with its
// source as the region's flags say.
class BlockBatch {
public:
    explicit BlockBatch(const ImgBltRegion& region)
        : m_region(region), m_premultiplied(IsPremultiplied(region.source.format)) {
        // What is premultiplied already is blended as it is stored.
        if (m_premultiplied)
            m_region.source.format = HasExplicitAlpha(region.source.format) ? GR_FORMAT_DXT3 : GR_FORMAT_DXT5;
    }
    ~BlockBatch() { Flush(); }
    BlockBatch(const BlockBatch&) = delete;
    BlockBatch& operator=(const BlockBatch&) = delete;

    void Add(std::byte* dest, const std::byte* source) {
        const uint32_t sourceBytes = ImgDxtGetBlockBytes(m_region.source.format);
        const uint32_t destBytes = ImgDxtGetBlockBytes(m_region.dest.format);
        std::memcpy(m_sources + m_count * sourceBytes, source, sourceBytes);
        std::memcpy(m_results + m_count * destBytes, dest, destBytes);
        m_dests[m_count++] = dest;
        if (m_count == SIZE) Flush();
    }

private:
    static constexpr uint32_t SIZE = 32;

    void Flush() {
        if (!m_count) return;
        const EGrFormat format = m_region.dest.format;
        constexpr ptrdiff_t stride = SIZE * 16;
        uint32_t from[SIZE * BLOCK_PIXELS], to[SIZE * BLOCK_PIXELS];
        ImgDxtDecode(m_region.source.format, from, stride, m_sources, m_count);
        ImgDxtDecode(format, to, stride, m_results, m_count);
        for (uint32_t row = 0; row < 4; ++row)
            ImgBltCombine(to + row * SIZE * 4, reinterpret_cast<const std::byte*>(from + row * SIZE * 4),
                          m_count * 4, m_region.flags, m_premultiplied);
        ImgDxtEncode(format, m_results, to, stride, m_count);
        for (uint32_t i = 0; i < m_count; ++i)
            ImgBltReplaceBlocks(format, m_dests[i], m_results + i * ImgDxtGetBlockBytes(format), 1,
                                m_region.flags);
        m_count = 0;
    }

    ImgBltRegion m_region;
    bool m_premultiplied;
    uint32_t m_count = 0;
    std::byte* m_dests[SIZE];
    std::byte m_sources[SIZE * 16], m_results[SIZE * 16];
};

// A block's colour in a format that has no alpha half beside it: an index that isn't transparent there
// doesn't become a hole.
void StoreWithoutHoles(std::byte* dest, ImgDxtColor color) {
    color.indices &= ~GetHoles(color);
    StoreColor(dest, color);
}

// Blocks that hide or leave everything are copied or skipped, without a loss.
void BlendBlocks(const ImgBltRegion& region) {
    const EGrFormat destFormat = region.dest.format, sourceFormat = region.source.format;
    BlockBatch batch(region);
    ForEachBlock(region, [&](std::byte* dest, const std::byte* source) {
        const ECover cover = GetCover(sourceFormat, source);
        if (cover == SEE_THROUGH) return;
        // Where the colour depends on the alpha beside it, only an opaque destination can take another's.
        const bool standsAlone = !(region.flags & GR_BLT_PRESERVE_DEST_ALPHA) ||
                                 (destFormat != GR_FORMAT_DXT1 && !IsPremultiplied(destFormat)) ||
                                 GetCover(destFormat, dest) == OPAQUE;
        if (cover == MIXED || !standsAlone)
            batch.Add(dest, source);
        else if (destFormat == GR_FORMAT_DXT1 && sourceFormat != GR_FORMAT_DXT1)
            StoreWithoutHoles(dest, LoadColor(source + 8));
        else
            ImgBltReplaceBlocks(destFormat, dest, source, 1, region.flags);
    });
}

// Into DXT1, from formats with a half for alpha or brightness.
void MergeHalves(const ImgBltRegion& region) {
    const bool isBrightness = region.source.format == GR_FORMAT_DXTL;
    BlockBatch batch(region);
    ForEachBlock(region, [&](std::byte* dest, const std::byte* source) {
        const ImgDxtColor color = LoadColor(source + 8);
        switch (GetCover(region.source.format, source)) {
            case MIXED: return batch.Add(dest, source);
            case OPAQUE: return StoreWithoutHoles(dest, color);
            case SEE_THROUGH:
                if (isBrightness) return StoreColor(dest, {1, 0, 0x55555555});  // black
                return StoreColor(dest, {color.endpoint0, color.endpoint0, ~0u});
        }
    });
}

void ReplaceHoles(const ImgBltRegion& region) {
    BlockBatch batch(region);
    ForEachBlock(region, [&](std::byte* dest, const std::byte* source) {
        if (GetHoles(LoadColor(dest)) != GetHoles(LoadColor(source))) batch.Add(dest, source);
    });
}

uint64_t MakeAlphaHalf(EGrFormat destFormat, EGrFormat sourceFormat, const std::byte* source) {
    const bool toExplicit = HasExplicitAlpha(destFormat);
    if (sourceFormat != GR_FORMAT_DXT1 && toExplicit == HasExplicitAlpha(sourceFormat))
        return LoadHalf(source);
    const auto alphas = GetAlphas(sourceFormat, source);
    uint64_t half = 0;
    if (toExplicit) {
        for (uint64_t i = 0; i < BLOCK_PIXELS; ++i) half |= (alphas[i] * 15ull + 128) / 255 << 4 * i;
        return half;
    }
    // From holes: the mode with six values has 0 at index 6 and 255 at 7.
    if (GetCover(sourceFormat, source) == OPAQUE) return ~0ull;
    for (uint64_t i = 0; i < BLOCK_PIXELS; ++i) half |= (alphas[i] ? 7ull : 6ull) << (16 + 3 * i);
    return half | 254 | 255 << 8;
}

// The alpha half from whatever the source has for it, and the colours as they are, where they are wanted.
void ReplaceAlpha(const ImgBltRegion& region) {
    const EGrFormat sourceFormat = region.source.format;
    ForEachBlock(region, [&](std::byte* dest, const std::byte* source) {
        StoreHalf(dest, MakeAlphaHalf(region.dest.format, sourceFormat, source));
        if (region.flags & GR_BLT_PRESERVE_DEST_RGB) return;
        if (sourceFormat == GR_FORMAT_DXTA)
            StoreColor(dest + 8, {0xFFFF, 0xFFFE, 0});
        else
            StoreColor(dest + 8, LoadColor(source + ImgDxtGetBlockBytes(sourceFormat) - 8));
    });
}

constexpr ImgBltConverter s_repackConverters[] = {
    {GR_FORMAT_DXT3, GR_FORMAT_DXT1, 0, ReplaceAlpha},
    {GR_FORMAT_DXT5, GR_FORMAT_DXT1, 0, ReplaceAlpha},
    {GR_FORMAT_DXT3, GR_FORMAT_DXT5, 0, ReplaceAlpha},
    {GR_FORMAT_DXT5, GR_FORMAT_DXTA, 0, ReplaceAlpha},
    {GR_FORMAT_DXT1, GR_FORMAT_DXT3, 0, MergeHalves},
    {GR_FORMAT_DXT1, GR_FORMAT_DXTL, 0, MergeHalves},

    {GR_FORMAT_DXT1, GR_FORMAT_DXT1, GR_BLT_PRESERVE_DEST_RGB, ReplaceHoles},
    {GR_FORMAT_DXT3, GR_FORMAT_DXT3, GR_BLT_PRESERVE_DEST_RGB, ReplaceAlpha},
    {GR_FORMAT_DXT5, GR_FORMAT_DXT5, GR_BLT_PRESERVE_DEST_RGB, ReplaceAlpha},
    {GR_FORMAT_DXT3, GR_FORMAT_DXTA, GR_BLT_PRESERVE_DEST_RGB, ReplaceAlpha},
    {GR_FORMAT_DXT5, GR_FORMAT_DXTA, GR_BLT_PRESERVE_DEST_RGB, ReplaceAlpha},

    {GR_FORMAT_DXT1, GR_FORMAT_DXT1, GR_BLT_BLEND, BlendBlocks},
    {GR_FORMAT_DXT2, GR_FORMAT_DXT2, GR_BLT_BLEND, BlendBlocks},
    {GR_FORMAT_DXT3, GR_FORMAT_DXT3, GR_BLT_BLEND, BlendBlocks},
    {GR_FORMAT_DXT4, GR_FORMAT_DXT4, GR_BLT_BLEND, BlendBlocks},
    {GR_FORMAT_DXT5, GR_FORMAT_DXT5, GR_BLT_BLEND, BlendBlocks},
    {GR_FORMAT_DXT3, GR_FORMAT_DXT2, GR_BLT_BLEND, BlendBlocks},
    {GR_FORMAT_DXT1, GR_FORMAT_DXT2, GR_BLT_BLEND, BlendBlocks},
    {GR_FORMAT_DXT1, GR_FORMAT_DXT3, GR_BLT_BLEND, BlendBlocks},

    {GR_FORMAT_DXT1, GR_FORMAT_DXT1, IMG_BLT_BLEND_COLOR, BlendBlocks},
    {GR_FORMAT_DXT2, GR_FORMAT_DXT2, IMG_BLT_BLEND_COLOR, BlendBlocks},
    {GR_FORMAT_DXT3, GR_FORMAT_DXT3, IMG_BLT_BLEND_COLOR, BlendBlocks},
    {GR_FORMAT_DXT4, GR_FORMAT_DXT4, IMG_BLT_BLEND_COLOR, BlendBlocks},
    {GR_FORMAT_DXT5, GR_FORMAT_DXT5, IMG_BLT_BLEND_COLOR, BlendBlocks},
    {GR_FORMAT_DXT3, GR_FORMAT_DXT2, IMG_BLT_BLEND_COLOR, BlendBlocks},
    {GR_FORMAT_DXT1, GR_FORMAT_DXT5, IMG_BLT_BLEND_COLOR, BlendBlocks},

    {GR_FORMAT_DXT5, GR_FORMAT_DXT5, IMG_BLT_BLEND_ALPHA, BlendBlocks},
};

}  // namespace

std::span<const ImgBltConverter> ImgBltGetRepackers() { return s_repackConverters; }
