// Palettes of 256 ARGB 8888 colours.
#pragma once

#include <memory>

#include "Engine/Gr/Img/Image.h"
#include "Engine/Gr/Img/ImgPrec.h"

// Finds the palette entry for a colour at once. Building it takes as long as converting a small image, so
// make it once for many pixels.
class ImgPalInverse {
public:
    explicit ImgPalInverse(const ImgPalette& palette);

    // Colours with less than half of the full alpha are transparent.
    uint8_t Find(uint32_t argb) const { return m_indices[argb >> 31 ? GetKey(argb) : TRANSPARENT]; }

private:
    static constexpr uint32_t TRANSPARENT = 0x10000;

    // RGB 565.
    static constexpr uint32_t GetKey(uint32_t argb) {
        return ImgPrecNarrow(5, 8, argb >> 16 & 0xFF) << 11 | ImgPrecNarrow(6, 8, argb >> 8 & 0xFF) << 5 |
               ImgPrecNarrow(5, 8, argb & 0xFF);
    }

    std::unique_ptr<uint8_t[]> m_indices;
};

// Whether any entry is less than fully opaque.
bool ImgPalHasAlpha(const ImgPalette& palette);
