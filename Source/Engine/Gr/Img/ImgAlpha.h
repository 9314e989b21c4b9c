// Premultiplied alpha, for one ARGB 8888 pixel. Plain arithmetic without branches, so that loops over
// rows become vector code.
#pragma once

#include "Base/Rtl/Simd.h"

SIMD_INLINE uint32_t ImgAlphaPremultiply(uint32_t pixel) {
    const uint32_t alpha = pixel >> 24;
    const auto scale = [&](uint32_t shift) {
        // x / 255 for all that two bytes multiplied can give.
        const uint32_t product = (pixel >> shift & 0xFF) * alpha + 128;
        return (product + 1 + (product >> 8)) >> 8 << shift;
    };
    return alpha << 24 | scale(16) | scale(8) | scale(0);
}

// Divides the colour by the alpha. A transparent pixel keeps its colour.
SIMD_INLINE uint32_t ImgAlphaUnpremultiply(uint32_t pixel) {
    const uint32_t alpha = pixel >> 24;
    const uint32_t divisor = alpha + 255 * (alpha == 0);
    const auto divide = [&](uint32_t shift) {
        const uint32_t dividend = (pixel >> shift & 0xFF) * 255 + alpha / 2;
        // Half a step above the dividend, a float quotient never falls on the wrong side of a whole number.
        const auto quotient =
            static_cast<int32_t>((static_cast<float>(static_cast<int32_t>(dividend)) + 0.5f) /
                                 static_cast<float>(static_cast<int32_t>(divisor)));
        return static_cast<uint32_t>(quotient < 255 ? quotient : 255) << shift;
    };
    return alpha << 24 | divide(16) | divide(8) | divide(0);
}

// The source over the destination in sixteen levels of the source's alpha. The larger alpha stays. Fully
// opaque and fully transparent pixels leave one of the colours exactly as it was. A premultiplied source is
// added whole.
template <bool PREMULTIPLIED = false>
SIMD_INLINE uint32_t ImgAlphaBlend(uint32_t source, uint32_t dest) {
    const uint32_t sourceAlpha = source >> 24, destAlpha = dest >> 24;
    const uint32_t level = ((sourceAlpha * 15 + 128) * 32897) >> 23;  // / 255
    // The smaller part is measured out, and the larger one is what that leaves.
    const bool sourceIsSmall = level < 8;
    const uint32_t part = sourceIsSmall ? level : 15 - level;
    const auto share = [&](uint32_t value) { return ((value * part + 8) * 4370) >> 16; };  // / 15
    const auto blend = [&](uint32_t shift) {
        const uint32_t s = source >> shift & 0xFF, d = dest >> shift & 0xFF;
        const uint32_t sourceShare = share(s), destShare = share(d);
        if constexpr (PREMULTIPLIED) {
            const uint32_t sum = s + (sourceIsSmall ? d - destShare : destShare);
            return (sum < 255 ? sum : 255) << shift;
        }
        return (sourceIsSmall ? sourceShare + d - destShare : s - sourceShare + destShare) << shift;
    };
    return (sourceAlpha > destAlpha ? sourceAlpha : destAlpha) << 24 | blend(16) | blend(8) | blend(0);
}
