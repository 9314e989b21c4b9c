// How each packed format stores a pixel, seen as ARGB 8888: what isn't there reads as opaque and white. Rows
// of these become vector code.
#pragma once

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Simd.h"
#include "Engine/Gr/Img/ImgPalette.h"
#include "Engine/Gr/Img/ImgPrec.h"

// The weights sum up so that a grey gives itself.
SIMD_INLINE uint32_t ImgPixelGetLuminance(uint32_t argb) {
    return ((argb >> 16 & 0xFF) * 14443 + (argb >> 8 & 0xFF) * 46649 + (argb & 0xFF) * 4701) >> 16;
}
SIMD_INLINE uint32_t ImgPixelExchangeRedBlue(uint32_t argb) {
    return (argb & 0xFF00FF00) | (argb >> 16 & 0xFF) | (argb & 0xFF) << 16;
}

template <EGrFormat FORMAT>
struct ImgPixel {
    static constexpr uint32_t BYTES = ImgFmtGetBits(FORMAT) / 8;

    // The bits as a number; pixels may lie anywhere.
    SIMD_INLINE static uint32_t Load(const std::byte* from) {
        if constexpr (BYTES == 3) {
            return static_cast<uint32_t>(from[0]) | static_cast<uint32_t>(from[1]) << 8 |
                   static_cast<uint32_t>(from[2]) << 16;
        } else {
            std::conditional_t<BYTES == 4, uint32_t, std::conditional_t<BYTES == 2, uint16_t, uint8_t>> value;
            std::memcpy(&value, from, BYTES);
            return value;
        }
    }
    SIMD_INLINE static void Store(std::byte* to, uint32_t value) {
        if constexpr (BYTES == 3) {
            to[0] = static_cast<std::byte>(value);
            to[1] = static_cast<std::byte>(value >> 8);
            to[2] = static_cast<std::byte>(value >> 16);
        } else {
            std::conditional_t<BYTES == 4, uint32_t, std::conditional_t<BYTES == 2, uint16_t, uint8_t>>
                stored;
            stored = static_cast<decltype(stored)>(value);
            std::memcpy(to, &stored, BYTES);
        }
    }

    SIMD_INLINE static uint32_t Read(const std::byte* from, const ImgPalette* palette) {
        const uint32_t v = Load(from);
        constexpr uint32_t opaque = 0xFF000000;
        constexpr uint32_t grey = 0x010101;
        const auto widen5 = [](uint32_t field) { return ImgPrecWiden(8, 5, field & 31); };
        if constexpr (FORMAT == GR_FORMAT_ARGB8888) return v;
        if constexpr (FORMAT == GR_FORMAT_XRGB8888 || FORMAT == GR_FORMAT_RGB888) return opaque | v;
        if constexpr (FORMAT == GR_FORMAT_ABGR8888) return ImgPixelExchangeRedBlue(v);
        if constexpr (FORMAT == GR_FORMAT_ARGB4444)
            return ((v & 0xF000) << 12 | (v & 0xF00) << 8 | (v & 0xF0) << 4 | (v & 0xF)) * 17;
        if constexpr (FORMAT == GR_FORMAT_ARGB1555 || FORMAT == GR_FORMAT_RGB555) {
            const uint32_t alpha = FORMAT == GR_FORMAT_RGB555 ? 255 : (v >> 15) * 255;
            return alpha << 24 | widen5(v >> 10) << 16 | widen5(v >> 5) << 8 | widen5(v);
        }
        if constexpr (FORMAT == GR_FORMAT_RGB565)
            return opaque | widen5(v >> 11) << 16 | ImgPrecWiden(8, 6, v >> 5 & 63) << 8 | widen5(v);
        if constexpr (FORMAT == GR_FORMAT_R32F) {
            const float level = std::bit_cast<float>(v) * 255;
            return opaque | (level > 0 ? MathFloorToUnsigned(level) & 0xFF : 0) * grey;
        }
        if constexpr (FORMAT == GR_FORMAT_AL88) return (v & 0xFF00) << 16 | (v & 0xFF) * grey;
        if constexpr (FORMAT == GR_FORMAT_AL44) return ((v & 0xF0) << 20 | (v & 0xF) * grey) * 17;
        if constexpr (FORMAT == GR_FORMAT_AL8) return v << 24 | v * grey;
        if constexpr (FORMAT == GR_FORMAT_L8) return opaque | v * grey;
        if constexpr (FORMAT == GR_FORMAT_A8) return v << 24 | 0xFFFFFF;
        if constexpr (FORMAT == GR_FORMAT_P8) return (*palette)[v];
        // The signed bytes move into 0 to 255, the first into red.
        if constexpr (FORMAT == GR_FORMAT_VU88)
            return opaque | (((v & 0xFF) << 16 | (v & 0xFF00) | 0xFF) ^ 0x808000);
    }

    SIMD_INLINE static void Write(std::byte* to, uint32_t argb, const ImgPalInverse* inverse) {
        const uint32_t alpha = argb >> 24, red = argb >> 16 & 0xFF, green = argb >> 8 & 0xFF,
                       blue = argb & 0xFF;
        const auto narrow = [](uint32_t bits, uint32_t channel) { return ImgPrecNarrow(bits, 8, channel); };
        uint32_t v = argb;
        if constexpr (FORMAT == GR_FORMAT_ABGR8888 || FORMAT == GR_FORMAT_BGR888)
            v = ImgPixelExchangeRedBlue(argb);
        if constexpr (FORMAT == GR_FORMAT_ARGB4444)
            v = narrow(4, alpha) << 12 | narrow(4, red) << 8 | narrow(4, green) << 4 | narrow(4, blue);
        if constexpr (FORMAT == GR_FORMAT_ARGB1555 || FORMAT == GR_FORMAT_RGB555) {
            v = narrow(5, red) << 10 | narrow(5, green) << 5 | narrow(5, blue);
            if constexpr (FORMAT == GR_FORMAT_ARGB1555) v |= alpha >> 7 << 15;
        }
        if constexpr (FORMAT == GR_FORMAT_RGB565)
            v = narrow(5, red) << 11 | narrow(6, green) << 5 | narrow(5, blue);
        if constexpr (FORMAT == GR_FORMAT_AL88) v = alpha << 8 | ImgPixelGetLuminance(argb);
        if constexpr (FORMAT == GR_FORMAT_AL44)
            v = narrow(4, alpha) << 4 | narrow(4, ImgPixelGetLuminance(argb));
        if constexpr (FORMAT == GR_FORMAT_AL8 || FORMAT == GR_FORMAT_L8) v = ImgPixelGetLuminance(argb);
        if constexpr (FORMAT == GR_FORMAT_A8) v = alpha;
        if constexpr (FORMAT == GR_FORMAT_P8) v = inverse->Find(argb);
        if constexpr (FORMAT == GR_FORMAT_VU88) v = (red | green << 8) ^ 0x8080;
        Store(to, v);
    }
};
