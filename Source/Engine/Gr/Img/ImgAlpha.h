// What alpha does to the colour of one ARGB 8888 pixel. Plain arithmetic without branches, so that loops over
// rows become vector code.
#pragma once

#include "Engine/Gr/Img/ImgSimd.h"

IMG_INLINE uint32_t ImgAlphaPremultiply(uint32_t pixel) {
    const uint32_t alpha = pixel >> 24;
    const auto scale = [&](uint32_t shift) {
        // x / 255 for all that two bytes multiplied can give.
        const uint32_t product = (pixel >> shift & 0xFF) * alpha + 128;
        return (product + 1 + (product >> 8)) >> 8 << shift;
    };
    return alpha << 24 | scale(16) | scale(8) | scale(0);
}

// The colour divided by the alpha, with `alpha / half` added before: 2 rounds, and a large number cuts off.
// A transparent pixel keeps its colour.
template <uint32_t HALF>
IMG_INLINE uint32_t ImgAlphaDivide(uint32_t pixel) {
    const uint32_t alpha = pixel >> 24;
    const uint32_t divisor = alpha + 255 * (alpha == 0);
    const auto divide = [&](uint32_t shift) {
        const uint32_t dividend = (pixel >> shift & 0xFF) * 255 + alpha / HALF;
        // Half a step above the dividend, a float quotient never falls on the wrong side of a whole number.
        const auto quotient =
            static_cast<int32_t>((static_cast<float>(static_cast<int32_t>(dividend)) + 0.5f) /
                                 static_cast<float>(static_cast<int32_t>(divisor)));
        return static_cast<uint32_t>(quotient < 255 ? quotient : 255) << shift;
    };
    return alpha << 24 | divide(16) | divide(8) | divide(0);
}
