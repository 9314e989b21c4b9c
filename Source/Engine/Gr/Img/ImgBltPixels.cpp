#include "Engine/Gr/Img/ImgAlpha.h"
#include "Engine/Gr/Img/ImgBltKernels.h"
#include "Engine/Gr/Img/ImgPixel.h"

namespace {

// Calls convert(to, from) for every pixel. What the loop reads is kept apart from the pixels that it writes,
// else the compiler would have to look at it anew each time.
template <EGrFormat DEST, EGrFormat SOURCE, class Convert>
SIMD_INLINE void ForEachPixel(const ImgBltRegion& region, Convert&& convert) {
    const size_t width = region.width;
    for (uint32_t y = 0; y < region.height; ++y) {
        std::byte* __restrict to = region.dest.bits + y * region.dest.stride;
        const std::byte* __restrict from = region.source.bits + y * region.source.stride;
        for (size_t x = 0; x < width; ++x)
            convert(to + x * ImgPixel<DEST>::BYTES, from + x * ImgPixel<SOURCE>::BYTES);
    }
}

template <EGrFormat DEST, EGrFormat SOURCE>
SIMD_KERNEL void Convert(const ImgBltRegion& region) {
    const ImgPalette* palette = region.source.palette;
    const ImgPalInverse* inverse = region.inverse;
    ForEachPixel<DEST, SOURCE>(region, [=](std::byte* to, const std::byte* from) {
        ImgPixel<DEST>::Write(to, ImgPixel<SOURCE>::Read(from, palette), inverse);
    });
}

template <EGrFormat DEST, EGrFormat SOURCE>
SIMD_KERNEL void Blend(const ImgBltRegion& region) {
    const ImgPalette *sourcePalette = region.source.palette, *destPalette = region.dest.palette;
    const ImgPalInverse* inverse = region.inverse;
    ForEachPixel<DEST, SOURCE>(region, [=](std::byte* to, const std::byte* from) {
        const uint32_t source = ImgPixel<SOURCE>::Read(from, sourcePalette);
        const uint32_t dest = ImgPixel<DEST>::Read(to, destPalette);
        ImgPixel<DEST>::Write(to, ImgAlphaBlend(source, dest), inverse);
    });
}

// A palette has no levels between its entries: each pixel is the one or the other.
void ChoosePaletted(const ImgBltRegion& region) {
    for (uint32_t y = 0; y < region.height; ++y) {
        std::byte* to = region.dest.bits + y * region.dest.stride;
        const std::byte* from = region.source.bits + y * region.source.stride;
        for (size_t x = 0; x < region.width; ++x) {
            const uint32_t source = (*region.source.palette)[static_cast<uint8_t>(from[x])];
            const uint32_t dest = (*region.dest.palette)[static_cast<uint8_t>(to[x])];
            to[x] = static_cast<std::byte>(region.inverse->Find(source >> 31 ? source : dest));
        }
    }
}

void ExchangeBytes(const ImgBltRegion& region) {
    for (uint32_t y = 0; y < region.height; ++y) {
        std::byte* to = region.dest.bits + y * region.dest.stride;
        const std::byte* from = region.source.bits + y * region.source.stride;
        for (uint32_t x = 0; x < region.width * 2; x += 2) {
            to[x] = from[x + 1];
            to[x + 1] = from[x];
        }
    }
}

template <EGrFormat DEST, EGrFormat SOURCE>
constexpr ImgBltConverter CONVERT{DEST, SOURCE, 0, Convert<DEST, SOURCE>};
template <EGrFormat DEST, EGrFormat SOURCE>
constexpr ImgBltConverter BLEND{DEST, SOURCE, GR_BLT_BLEND, Blend<DEST, SOURCE>};

// Every format that can be read converts into ARGB 8888, and every one that can be written out of it; the
// others are short cuts.
constexpr ImgBltConverter s_converters[] = {
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_XRGB8888>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_ARGB4444>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_ARGB1555>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_RGB888>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_RGB565>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_RGB555>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_R32F>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_AL88>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_AL44>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_AL8>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_L8>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_A8>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_P8>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_VU88>,
    CONVERT<GR_FORMAT_ARGB8888, GR_FORMAT_ABGR8888>,

    {GR_FORMAT_XRGB8888, GR_FORMAT_ARGB8888, 0, ImgBltCopy},
    CONVERT<GR_FORMAT_ARGB4444, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_ARGB1555, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_RGB888, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_RGB565, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_RGB555, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_AL88, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_AL44, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_AL8, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_L8, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_A8, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_P8, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_VU88, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_ABGR8888, GR_FORMAT_ARGB8888>,
    CONVERT<GR_FORMAT_BGR888, GR_FORMAT_ARGB8888>,

    CONVERT<GR_FORMAT_RGB888, GR_FORMAT_P8>,
    CONVERT<GR_FORMAT_ARGB4444, GR_FORMAT_A8>,
    CONVERT<GR_FORMAT_RGB565, GR_FORMAT_L8>,
    CONVERT<GR_FORMAT_ABGR8888, GR_FORMAT_P8>,
    CONVERT<GR_FORMAT_ABGR8888, GR_FORMAT_ARGB4444>,
    CONVERT<GR_FORMAT_BGR888, GR_FORMAT_RGB888>,
    {GR_FORMAT_UV88, GR_FORMAT_VU88, 0, ExchangeBytes},

    BLEND<GR_FORMAT_ARGB8888, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_ARGB4444, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_ARGB1555, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_RGB888, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_RGB565, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_RGB555, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_AL88, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_AL44, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_AL8, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_L8, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_A8, GR_FORMAT_ARGB8888>,
    BLEND<GR_FORMAT_P8, GR_FORMAT_ARGB8888>,
    // The byte that XRGB 8888 doesn't use takes part as if it were alpha.
    {GR_FORMAT_XRGB8888, GR_FORMAT_ARGB8888, GR_BLT_BLEND, Blend<GR_FORMAT_ARGB8888, GR_FORMAT_ARGB8888>},
    {GR_FORMAT_XRGB8888, GR_FORMAT_XRGB8888, GR_BLT_BLEND, Blend<GR_FORMAT_ARGB8888, GR_FORMAT_ARGB8888>},

    BLEND<GR_FORMAT_ARGB4444, GR_FORMAT_ARGB4444>,
    BLEND<GR_FORMAT_ARGB1555, GR_FORMAT_ARGB1555>,
    BLEND<GR_FORMAT_AL88, GR_FORMAT_AL88>,
    BLEND<GR_FORMAT_AL44, GR_FORMAT_AL44>,
    BLEND<GR_FORMAT_AL8, GR_FORMAT_AL8>,
    BLEND<GR_FORMAT_A8, GR_FORMAT_A8>,
    {GR_FORMAT_P8, GR_FORMAT_P8, GR_BLT_BLEND, ChoosePaletted},
};

}  // namespace

std::span<const ImgBltConverter> ImgBltGetPixelConverters() { return s_converters; }
