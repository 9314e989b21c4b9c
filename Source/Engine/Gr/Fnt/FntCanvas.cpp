#include "Engine/Gr/Fnt/FntCanvas.h"

#include <algorithm>

CFntCanvas::CFntCanvas(const RectI& window)
    : m_bounds{window.x0 - FNT_EFFECT_REACH, window.y0 - FNT_EFFECT_REACH, window.x1 + FNT_EFFECT_REACH,
               window.y1 + FNT_EFFECT_REACH},
      m_stride(static_cast<size_t>(m_bounds.Width())) {
    m_pixels.SetCount(m_stride * static_cast<size_t>(m_bounds.Height()));
}

void CFntCanvas::Draw(const FntGlyph& glyph, int32_t left) {
    if (left >= m_bounds.x1 || left + static_cast<int32_t>(glyph.box.dims.x) <= m_bounds.x0) return;
    const auto top = static_cast<int32_t>(glyph.box.top);
    FntForEachRun(glyph.record, [&](uint32_t column, uint32_t row, uint32_t count, uint8_t coverage) {
        const int32_t y = top + static_cast<int32_t>(row);
        if (!coverage || y < m_bounds.y0 || y >= m_bounds.y1) return;
        const int32_t x = left + static_cast<int32_t>(column);
        const int32_t x0 = std::max(x, m_bounds.x0),
                      x1 = std::min(x + static_cast<int32_t>(count), m_bounds.x1);
        uint8_t* pixels = GetRow(y);
        for (int32_t i = x0 - m_bounds.x0; i < x1 - m_bounds.x0; ++i)
            pixels[i] = std::max(pixels[i], coverage);
    });
}

void CFntCanvas::DrawRule(int32_t y, int32_t x0, int32_t x1) {
    if (y < m_bounds.y0 || y >= m_bounds.y1) return;
    x0 = std::max(x0, m_bounds.x0);
    x1 = std::min(x1, m_bounds.x1);
    if (x0 < x1) std::fill_n(GetRow(y) + x0 - m_bounds.x0, x1 - x0, uint8_t{255});
}

FntCoverage CFntCanvas::GetCoverage(int32_t x, int32_t y) const {
    const size_t at = static_cast<size_t>(y - m_bounds.y0) * m_stride + static_cast<size_t>(x - m_bounds.x0);
    return {&m_pixels[at], m_stride};
}
