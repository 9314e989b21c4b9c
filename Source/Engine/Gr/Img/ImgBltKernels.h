// The routines behind ImgBlt. Each converts a rectangle; together they form constant tables that ImgBlt
// searches.
#pragma once

#include <optional>

#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgPalette.h"

// One side of a conversion: a rectangle's first pixel or block.
template <class Byte>
struct ImgBltSide {
    EGrFormat format;
    Byte* bits;
    ptrdiff_t stride;
    const ImgPalette* palette = nullptr;

    // The side's part from a pixel on that begins a block.
    ImgBltSide From(uint32_t x, uint32_t y) const {
        ImgBltSide part = *this;
        const uint32_t blockHeight = ImgFmtGetBlockDims(format).y;
        part.bits +=
            static_cast<ptrdiff_t>(y / blockHeight) * stride + x * blockHeight * ImgFmtGetBits(format) / 8;
        return part;
    }
};

struct ImgBltRegion {
    ImgBltSide<std::byte> dest;
    ImgBltSide<const std::byte> source;
    uint32_t width, height;                  // in pixels
    uint32_t flags;                          // EGrBltFlags
    const ImgPalInverse* inverse = nullptr;  // of a paletted destination
};
using ImgBltKernel = void (*)(const ImgBltRegion& region);

// What of the destination a blend changes.
constexpr uint32_t IMG_BLT_BLEND_COLOR = GR_BLT_BLEND | GR_BLT_PRESERVE_DEST_ALPHA;
constexpr uint32_t IMG_BLT_BLEND_ALPHA = GR_BLT_BLEND | GR_BLT_PRESERVE_DEST_RGB;

struct ImgBltConverter {
    EGrFormat dest, source;
    uint32_t flags;  // EGrBltFlags, to the bit
    ImgBltKernel kernel;
};

// Between pixel formats.
std::span<const ImgBltConverter> ImgBltGetPixelConverters();
// To and from block formats.
std::span<const ImgBltConverter> ImgBltGetBlockConverters();
// From one block format into another, mostly without a look at the pixels.
std::span<const ImgBltConverter> ImgBltGetRepackers();

// Rows as they are, between equal formats.
void ImgBltCopy(const ImgBltRegion& region);

// Combines ARGB 8888 pixels as the flags say. A premultiplied source has its colour times its alpha already.
void ImgBltCombine(uint32_t* dest, const std::byte* source, uint32_t count, uint32_t flags,
                   bool premultiplied);

// Copies blocks except for what the flags preserve.
void ImgBltReplaceBlocks(EGrFormat format, std::byte* dest, const std::byte* source, uint32_t count,
                         uint32_t flags);

// How to get from one format to another: directly, or through ARGB 8888 with a second kernel.
struct ImgBltWay {
    ImgBltKernel first = nullptr, second = nullptr;
    uint32_t passes = 1;

    explicit operator bool() const { return first != nullptr; }
    void Run(const ImgBltRegion& region) const;
};
ImgBltWay ImgBltFindWay(EGrFormat dest, EGrFormat source, uint32_t flags = 0, bool samePalette = true);
// Asserts that there is one.
ImgBltWay ImgBltFindWay(const ImgView& dest, const ImgConstView& source, uint32_t flags);

// For a paletted destination; nothing for others.
class ImgBltInverse {
public:
    explicit ImgBltInverse(const ImgView& dest) {
        if (!(ImgFmtClassify(dest.format) & IMG_FMT_PALETTED)) return;
        ASSERT(dest.palette);
        m_inverse.emplace(*dest.palette);
    }
    const ImgPalInverse* Get() const { return m_inverse ? &*m_inverse : nullptr; }

private:
    std::optional<ImgPalInverse> m_inverse;
};

template <class Byte>
ImgBltSide<Byte> ImgBltGetSide(const TImgView<Byte>& view, uint32_t level) {
    ASSERT(view.bits[level] && (view.palette || !(ImgFmtClassify(view.format) & IMG_FMT_PALETTED)));
    return {view.format, view.bits[level], view.strides[level], view.palette};
}
