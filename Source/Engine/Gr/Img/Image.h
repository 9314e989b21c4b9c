// Images in memory: CImage owns a mip chain and knows its layout, and a view borrows levels that lie
// anywhere. Every operation on images takes views, and a CImage turns into one by itself:
//
//     CImage image(GR_FORMAT_ARGB8888, {256, 128});      // the full chain
//     ImgBlt(image, file);                               // ImgBlt.h: converts what both have
//     ImgMipGenerate(image, 1);                          // ImgMip.h: the levels below the first
//     ImgFlip(image.GetView().Crop(tile), IMG_FLIP_VERTICAL);   // ImgFlip.h: a part, in place
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdlib>
#include <memory>
#include <span>
#include <type_traits>
#include <utility>

#include "Engine/Gr/Img/ImgFormat.h"

// The cap on width and height. Readers of files check it with ImgDimsAreValid before they make an image.
constexpr uint32_t IMG_MAX_DIMENSION = 16384;
constexpr uint32_t IMG_MAX_LEVELS = 15;

using ImgPalette = std::array<uint32_t, 256>;  // ARGB 8888

constexpr bool ImgDimsAreValid(Coord2u dims) {
    return dims.x && dims.y && dims.x <= IMG_MAX_DIMENSION && dims.y <= IMG_MAX_DIMENSION;
}
constexpr Coord2u ImgCalcLevelDims(Coord2u dims, uint32_t level) {
    const auto halve = [&](uint32_t v) { return level < 32 && v >> level ? v >> level : 1u; };
    return {halve(dims.x), halve(dims.y)};
}
// Levels of a full chain: the larger side counts as the nearest power of two.
uint32_t ImgCalcLevelCount(Coord2u dims);
// Bytes between rows of pixels (of a block format: between rows of blocks) without padding.
uint32_t ImgCalcStride(EGrFormat format, uint32_t width);
uint64_t ImgCalcLevelSize(EGrFormat format, Coord2u dims, uint32_t level);

// Levels that belong to someone else, with the largest first. `Byte` is std::byte or const std::byte.
template <class Byte>
struct TImgView {
    EGrFormat format = GR_FORMATS;
    uint32_t levels = 0;
    Coord2u dims{};                       // of the first level; each further one is half as large
    const ImgPalette* palette = nullptr;  // of a paletted format
    std::array<Byte*, IMG_MAX_LEVELS> bits{};
    std::array<ptrdiff_t, IMG_MAX_LEVELS>
        strides{};  // as ImgCalcStride; negative for rows from the bottom up

    TImgView() = default;
    // One level; stride 0 means that rows follow each other without padding.
    TImgView(EGrFormat format, Coord2u dims, Byte* bits, ptrdiff_t stride = 0,
             const ImgPalette* palette = nullptr)
        : format(format),
          levels(1),
          dims(dims),
          palette(palette),
          bits{bits},
          strides{stride ? stride : static_cast<ptrdiff_t>(ImgCalcStride(format, dims.x))} {}
    template <class Other>
    requires(!std::is_same_v<Other, Byte> && std::is_convertible_v<Other*, Byte*>)
        TImgView(const TImgView<Other>& other)
        : format(other.format),
          levels(other.levels),
          dims(other.dims),
          palette(other.palette),
          strides(other.strides) {
        std::copy(other.bits.begin(), other.bits.end(), bits.begin());
    }

    // The part of the chain from `first` on; at most `count` levels.
    TImgView Sub(uint32_t first, uint32_t count = IMG_MAX_LEVELS) const {
        ASSERT(first < levels);
        TImgView part;
        part.format = format;
        part.levels = std::min(count, levels - first);
        part.dims = ImgCalcLevelDims(dims, first);
        part.palette = palette;
        std::copy_n(bits.begin() + first, part.levels, part.bits.begin());
        std::copy_n(strides.begin() + first, part.levels, part.strides.begin());
        return part;
    }
    // A rectangle of the first level alone, to read or change in place. It begins between blocks; those that
    // its end cuts are written whole.
    TImgView Crop(const TRect<uint32_t>& rect) const {
        const Coord2u block = ImgFmtGetBlockDims(format);
        ASSERT(rect.x0 < rect.x1 && rect.x1 <= dims.x && rect.x0 % block.x == 0);
        ASSERT(rect.y0 < rect.y1 && rect.y1 <= dims.y && rect.y0 % block.y == 0);
        Byte* const row = bits[0] + static_cast<ptrdiff_t>(rect.y0 / block.y) * strides[0];
        return {format, rect.Size(), row + ImgCalcStride(format, rect.x0), strides[0], palette};
    }
};
using ImgView = TImgView<std::byte>;
using ImgConstView = TImgView<const std::byte>;

// Owns the levels of one image, or of a cube's six faces, in one allocation, and the palette of a paletted
// format. New levels hold anything.
class CImage {
public:
    // Holds nothing.
    CImage() = default;
    // The dimensions must be valid. Levels of 0, or more than a full chain has, make the full chain.
    CImage(EGrFormat format, Coord2u dims, uint32_t levels = 0, uint32_t faces = 1);

    explicit operator bool() const { return m_data != nullptr; }
    EGrFormat GetFormat() const { return m_format; }
    uint32_t GetLevels() const { return m_levels; }
    uint32_t GetFaces() const { return m_faces; }
    Coord2u GetDims(uint32_t level = 0) const { return ImgCalcLevelDims(m_dims, level); }

    // One level's rows, which follow each other without padding.
    std::span<std::byte> GetBits(uint32_t level = 0, uint32_t face = 0);
    std::span<const std::byte> GetBits(uint32_t level = 0, uint32_t face = 0) const;
    // Only of a paletted format.
    ImgPalette& GetPalette() { return ASSERT(m_palette), *m_palette; }
    const ImgPalette& GetPalette() const { return ASSERT(m_palette), *m_palette; }

    ImgView GetView(uint32_t face = 0);
    ImgConstView GetView(uint32_t face = 0) const;
    operator ImgView() { return GetView(); }
    operator ImgConstView() const { return GetView(); }

    // Gives the chain larger levels at its top, or takes them away; the levels that stay keep their contents.
    // `dims` are the new first level's. Not for cubes.
    void SetLevels(Coord2u dims, uint32_t levels = 0);

private:
    struct Free {
        void operator()(std::byte* data) const { std::free(data); }
    };

    void Resize(Coord2u dims, uint32_t levels);
    uint64_t CalcOffset(uint32_t level) const;

    EGrFormat m_format = GR_FORMATS;
    uint32_t m_levels = 0;
    uint32_t m_faces = 0;
    Coord2u m_dims{};
    uint64_t m_faceBytes = 0;
    std::unique_ptr<std::byte, Free> m_data;
    std::unique_ptr<ImgPalette> m_palette;
};
