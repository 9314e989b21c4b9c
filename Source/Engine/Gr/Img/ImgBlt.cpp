#include "Engine/Gr/Img/ImgBlt.h"

#include <cstring>
#include <optional>

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/ImgBltKernels.h"

namespace {

// Blending a format without alpha means copying it. The alpha blocks of DXTA are replaced too.
constexpr bool IsCopiedWhenBlended(EGrFormat format) {
    switch (format) {
        case GR_FORMAT_RGB888:
        case GR_FORMAT_RGB565:
        case GR_FORMAT_RGB555:
        case GR_FORMAT_VU88:
        case GR_FORMAT_L8:
        case GR_FORMAT_DXTA:
        case GR_FORMAT_DXTL: return true;
        default: return false;
    }
}

// Null when there is no direct way.
ImgBltKernel FindKernel(EGrFormat dest, EGrFormat source, uint32_t flags) {
    if (dest == source && (!flags || (flags == GR_BLT_BLEND && IsCopiedWhenBlended(dest)))) return ImgBltCopy;
    for (const auto& converters :
         {ImgBltGetPixelConverters(), ImgBltGetBlockConverters(), ImgBltGetRepackers()})
        for (const ImgBltConverter& converter : converters)
            if (converter.dest == dest && converter.source == source && converter.flags == flags)
                return converter.kernel;
    return nullptr;
}

}  // namespace

ImgBltWay ImgBltFindWay(EGrFormat dest, EGrFormat source, uint32_t flags, bool samePalette) {
    ImgBltWay way;
    // The same indices mean other colours in another palette.
    if (dest != source || flags & GR_BLT_BLEND || samePalette) way.first = FindKernel(dest, source, flags);
    if (way.first) return way;
    way.first = FindKernel(GR_FORMAT_ARGB8888, source, 0);
    way.second = FindKernel(dest, GR_FORMAT_ARGB8888, flags);
    // Blocks become pixels on every way, so for them this is as direct as it gets.
    if (!((ImgFmtClassify(dest) | ImgFmtClassify(source)) & IMG_FMT_COMPRESSED)) way.passes = 2;
    return way.first && way.second ? way : ImgBltWay();
}

ImgBltWay ImgBltFindWay(const ImgView& dest, const ImgConstView& source, uint32_t flags) {
    const bool samePalette = !(ImgFmtClassify(dest.format) & IMG_FMT_PALETTED) ||
                             dest.palette == source.palette ||
                             (dest.palette && source.palette && *dest.palette == *source.palette);
    const ImgBltWay way = ImgBltFindWay(dest.format, source.format, flags, samePalette);
    ASSERT(way);
    return way;
}

void ImgBltWay::Run(const ImgBltRegion& region) const {
    if (!region.width || !region.height) return;
    if (!second) return first(region);
    // In parts that stay in the first-level cache between the two.
    constexpr uint32_t WIDTH = 512, HEIGHT = 4;
    alignas(64) std::byte buffer[HEIGHT][WIDTH * 4];
    for (uint32_t y = 0; y < region.height; y += HEIGHT) {
        for (uint32_t x = 0; x < region.width; x += WIDTH) {
            ImgBltRegion part = region;
            part.width = std::min(region.width - x, WIDTH);
            part.height = std::min(region.height - y, HEIGHT);
            part.source = region.source.From(x, y);
            part.dest = {GR_FORMAT_ARGB8888, buffer[0], sizeof buffer[0]};
            first(part);
            part.source = {GR_FORMAT_ARGB8888, buffer[0], sizeof buffer[0]};
            part.dest = region.dest.From(x, y);
            second(part);
        }
    }
}

void ImgBltCopy(const ImgBltRegion& region) {
    const uint32_t blockHeight = ImgFmtGetBlockDims(region.dest.format).y;
    const size_t rows = (region.height + blockHeight - 1) / blockHeight;
    const size_t rowBytes = ImgCalcStride(region.dest.format, region.width);
    const auto packed = static_cast<ptrdiff_t>(rowBytes);
    if (region.dest.stride == packed && region.source.stride == packed) {
        std::memcpy(region.dest.bits, region.source.bits, rows * rowBytes);
        return;
    }
    for (size_t row = 0; row < rows; ++row)
        std::memcpy(region.dest.bits + static_cast<ptrdiff_t>(row) * region.dest.stride,
                    region.source.bits + static_cast<ptrdiff_t>(row) * region.source.stride, rowBytes);
}

bool ImgBltIsPossible(EGrFormat destFormat, EGrFormat sourceFormat, uint32_t flags) {
    return static_cast<bool>(ImgBltFindWay(destFormat, sourceFormat, flags));
}

uint32_t ImgBlt(const ImgView& dest, const ImgConstView& source, uint32_t flags) {
    ASSERT(dest.dims == source.dims);
    const ImgBltWay way = ImgBltFindWay(dest, source, flags);
    const ImgBltInverse inverse(dest);
    for (uint32_t level = 0; level < std::min(dest.levels, source.levels); ++level) {
        const Coord2u dims = ImgCalcLevelDims(dest.dims, level);
        way.Run(
            {ImgBltGetSide(dest, level), ImgBltGetSide(source, level), dims.x, dims.y, flags, inverse.Get()});
    }
    return way.passes;
}
