#include "Sandbox/Content/Paint/Canvas.h"

#include <algorithm>
#include <cstring>

void PaintTexel::Cover(const PaintColor& over, float overAlpha) {
    if (overAlpha <= 0) return;
    alpha = overAlpha + alpha * (1 - overAlpha);
    color = PaintMix(color, over, overAlpha / alpha);
}

CCanvas::CCanvas(Coord2u dims, Coord2u cells, uint32_t density)
    : m_dims(dims), m_cells(cells), m_density(density) {
    m_texels.SetCount(size_t{dims.x} * dims.y);
    std::ranges::fill(m_texels, PaintTexel{PAINT_INK, 0});
}

CBrush CCanvas::Brush(uint32_t cell) {
    ASSERT(cell < m_cells.x * m_cells.y);
    const auto width = static_cast<int32_t>(m_dims.x / m_cells.x),
               height = static_cast<int32_t>(m_dims.y / m_cells.y);
    const auto x = static_cast<int32_t>(cell % m_cells.x) * width,
               y = static_cast<int32_t>(cell / m_cells.x) * height;
    return Brush({x, y, x + width, y + height});
}

CBrush CCanvas::Brush(const RectI& pixels) { return {*this, pixels}; }

CImage CCanvas::Finish() const {
    CImage image(GR_FORMAT_ARGB8888, m_dims, 1);
    std::byte* pixel = image.GetBits().data();
    for (int32_t y = 0; y < static_cast<int32_t>(m_dims.y); ++y) {
        for (int32_t x = 0; x < static_cast<int32_t>(m_dims.x); ++x, pixel += sizeof(uint32_t)) {
            const float slope =
                At(x + 1, y).height + At(x, y + 1).height - At(x - 1, y).height - At(x, y - 1).height;
            const float light = std::clamp(1 + slope * 1.5f, 0.45f, 1.6f);
            const uint32_t color = PaintPackColor(At(x, y).color * light, At(x, y).alpha);
            std::memcpy(pixel, &color, sizeof(color));
        }
    }
    return image;
}

CBrush::CBrush(CCanvas& canvas, const RectI& pixels)
    : m_canvas(canvas),
      m_pixels(pixels),
      m_pixel(2.0f / static_cast<float>(std::min(pixels.Width(), pixels.Height()))),
      m_middle(Coord2f{static_cast<float>(pixels.x0 + pixels.x1), static_cast<float>(pixels.y0 + pixels.y1)} *
               (m_pixel / 2)) {}

CBrush& CBrush::Draw(const Sdf& shape, const PaintColor& color, float outline, float bevel) {
    return Each([&](Coord2f at, PaintTexel& texel) {
        const float distance = shape(at);
        if (distance > outline + m_pixel) return;
        const float towardsShade =
            (shape(at + Coord2f{m_pixel, 0}) + shape(at + Coord2f{0, m_pixel}) - 2 * distance) / m_pixel;
        const float light = 1.08f - 0.22f * at.y - towardsShade * PaintStep(-bevel, 0, distance) * 0.35f;
        const float inside = outline > 0 ? PaintStep(m_pixel, -m_pixel, distance) : 1;
        texel.Cover(PaintMix(PAINT_INK, color * light, inside),
                    PaintStep(outline + m_pixel, outline - m_pixel, distance));
    });
}

CBrush& CBrush::Mark(const Sdf& shape, const PaintColor& color, float strength) {
    return Each([&](Coord2f at, PaintTexel& texel) {
        texel.Cover(color, strength * PaintStep(m_pixel, -m_pixel, shape(at)));
    });
}

CBrush& CBrush::Glow(const Sdf& shape, const PaintColor& color, float reach, float strength) {
    return Each([&](Coord2f at, PaintTexel& texel) {
        const float nearness = std::clamp(1 - shape(at) / reach, 0.0f, 1.0f);
        texel.Cover(color, strength * nearness * nearness);
    });
}
