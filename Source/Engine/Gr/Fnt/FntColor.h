// Turns coverage into colour. A ramp has the pixels for each coverage at one colour, and the effects look at
// a pixel's neighbours for the dark that lies under the glyphs.
#pragma once

#include <memory>

#include "Engine/Gr/Fnt/FntLevels.h"

// ARGB 4444
using FntPixel = uint16_t;

struct FntRamp {
    FntRamp(uint32_t color, const FntLevels& levels);

    using Row = std::array<FntPixel, 256>;  // by coverage
    Row plain;
    std::array<Row, 16> shadowed;  // over black that is the denser, the higher the row
};

// Keeps ramps as long as they are used now and then.
class CFntRamps {
public:
    const FntRamp& Get(uint32_t color, const FntLevels& levels);
    void EndFrame();
    void Clear() { m_ramps.Clear(); }
    size_t GetCount() const { return m_ramps.Count(); }

private:
    struct Cached {
        uint32_t color;
        FntLevels levels;
        uint32_t age;  // in frames
        std::unique_ptr<FntRamp> ramp;
    };
    TArray<Cached> m_ramps;
};

// The effects look this far around a pixel, and the source must go on for so long on all sides.
constexpr int32_t FNT_EFFECT_REACH = 2;
constexpr uint32_t FNT_CONVERT_WIDTH_MAX = 256;

struct FntCoverage {
    const uint8_t* bits;
    size_t stride;
};
// `flags` are EGrFontFlags. Two effects at once can't be drawn: that is logged, and there is none.
void FntConvert(FntPixel* dest, size_t destStride, const FntCoverage& source, Coord2u dims, uint32_t flags,
                const FntRamp& ramp);
