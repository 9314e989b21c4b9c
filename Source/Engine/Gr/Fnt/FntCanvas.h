// Where the glyphs of a line are drawn before they get their colour: how much of each pixel they cover.
#pragma once

#include "Engine/Gr/Fnt/FntColor.h"
#include "Engine/Gr/Fnt/FntRange.h"

class CFntCanvas {
public:
    // Shows this part of the line, and the pixels around it that effects look at.
    explicit CFntCanvas(const RectI& window);

    void Draw(const FntGlyph& glyph, int32_t x);
    void DrawRule(int32_t y, int32_t x0, int32_t x1);
    // From a pixel of the window on.
    FntCoverage GetCoverage(int32_t x, int32_t y) const;

private:
    uint8_t* GetRow(int32_t y) { return &m_pixels[static_cast<size_t>(y - m_bounds.y0) * m_stride]; }

    RectI m_bounds;
    size_t m_stride;
    TArray<uint8_t> m_pixels;
};
