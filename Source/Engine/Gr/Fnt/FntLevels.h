// Where a font draws the line between ink and paper. Glyphs come at different contrasts, so a font can derive
// its levels from how often each coverage occurs in them.
#pragma once

#include <array>
#include <span>

#include "Engine/Gr/Fnt/FntRle.h"

struct FntLevels {
    uint8_t black = 0;     // up to here nothing is drawn
    uint8_t opaque = 255;  // from here on nothing shines through
    uint8_t base = 255;    // has the text's colour; below it is dimmer …
    uint8_t bright = 255;  // … and above it brighter, up to here

    // What counts as ink when glyphs are moved together.
    uint32_t GetThreshold() const { return (uint32_t{black} + opaque) / 2; }
    bool operator==(const FntLevels&) const = default;
};

// How many pixels have each coverage.
struct FntHistogram {
    std::array<uint32_t, 256> counts{};

    void Add(std::span<const std::byte> record);
    // Looks at the values from first to last. Without any pixels there, the result is the first.
    uint32_t GetPercentile(uint32_t first, uint32_t last, uint32_t percent) const;
    uint32_t GetMode(uint32_t first, uint32_t last) const;
};

// The levels for a font with these glyphs in its ranges.
FntLevels FntLevelsFit(std::span<const FntHistogram* const> ranges);
