#include "Engine/Gr/Img/ImgFormat.h"

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/ImgPrec.h"

namespace {

constexpr uint32_t PACKED = IMG_FMT_PACKED_COLOR | IMG_FMT_PACKED_LUMINANCE;

uint32_t WidenTo8(uint32_t bits, uint32_t value) {
    switch (bits) {
        case 0: return 0xFF;
        case 1: return value ? 0xFF : 0;
        case 8: return value;
        default: return ImgPrecWiden(8, bits, value);
    }
}

uint32_t NarrowFrom8(uint32_t bits, uint32_t value) {
    switch (bits) {
        case 0: return 0;
        case 1: return value >> 7;
        case 8: return value;
        default: return ImgPrecNarrow(bits, 8, value);
    }
}

// Where the field with the channel of this mask starts; an absent channel has no mask.
uint32_t ReadField(uint32_t mask, uint32_t pixel) {
    return WidenTo8(MathBitCount(mask), mask ? (pixel & mask) >> MathLowBitPos(mask) : 0);
}
uint32_t WriteField(uint32_t mask, uint32_t value) {
    return mask ? NarrowFrom8(MathBitCount(mask), value) << MathLowBitPos(mask) : 0;
}

}  // namespace

ImgFmtMasks ImgFmtGetMasks(EGrFormat format) {
    if (format == GR_FORMAT_AL8) return {0, 0, 0xFF, 0xFF};
    if (format == GR_FORMAT_VU88) return {0, 0xFF00, 0xFF, 0};
    const ImgFormatInfo& info = ImgFmtGetInfo(format);
    std::array<uint32_t, 4> masks{};
    uint32_t at = 0;
    for (size_t field = 0; field < masks.size(); ++field) {
        const uint32_t width = info.widths[field];
        if (width) masks[field] = MathBitMaskCreate(width) << at;
        at += width;
    }
    if (info.flags & IMG_FMT_REVERSED) std::swap(masks[0], masks[2]);
    return {masks[0], masks[1], masks[2], masks[3]};
}

EGrFormat ImgFmtFindByMasks(const ImgFmtMasks& masks, bool luminance, uint32_t bits) {
    const uint32_t wanted = luminance ? IMG_FMT_PACKED_LUMINANCE : IMG_FMT_PACKED_COLOR;
    for (uint8_t id = 0; id < GR_FORMATS; ++id) {
        const auto format = static_cast<EGrFormat>(id);
        // Nothing converts from BGR 888.
        if (format == GR_FORMAT_BGR888 || !(ImgFmtClassify(format) & wanted)) continue;
        if (bits && bits != ImgFmtGetBits(format)) continue;
        if (ImgFmtGetMasks(format) == masks) return format;
    }
    return GR_FORMATS;
}

uint32_t ImgFmtConvertPixel(EGrFormat destFormat, EGrFormat sourceFormat, uint32_t pixel) {
    const uint32_t destFlags = ImgFmtClassify(destFormat);
    const uint32_t sourceFlags = ImgFmtClassify(sourceFormat);
    ASSERT(destFlags & PACKED);
    ASSERT(sourceFlags & PACKED);

    const ImgFmtMasks from = ImgFmtGetMasks(sourceFormat);
    uint32_t blue = ReadField(from.blue, pixel);
    uint32_t green = ReadField(from.green, pixel);
    uint32_t red = ReadField(from.red, pixel);
    const uint32_t alpha = ReadField(from.alpha, pixel);
    const bool fromLuminance = sourceFlags & IMG_FMT_PACKED_LUMINANCE;
    const bool toLuminance = destFlags & IMG_FMT_PACKED_LUMINANCE;
    if (fromLuminance && !toLuminance) green = blue = red;
    if (toLuminance && !fromLuminance) red = (red + green + blue) / 3;

    ImgFmtMasks to = ImgFmtGetMasks(destFormat);
    // The one byte of AL 8 takes the luminance.
    if (destFormat == GR_FORMAT_AL8) to.alpha = 0;
    return WriteField(to.blue, blue) | WriteField(to.green, green) | WriteField(to.red, red) |
           WriteField(to.alpha, alpha);
}
