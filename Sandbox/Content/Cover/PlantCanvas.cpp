#include "Sandbox/Content/Cover/PlantCanvas.h"

#include "Engine/Map/Base/CellWindow.h"
#include "Sandbox/Content/Paint/TextureFile.h"

CPlantCanvas::CPlantCanvas(Coord2u dims, const PaintColor& ground, uint32_t seed)
    : m_canvas(dims), m_random(seed * 7919) {
    m_canvas.Fill([&](Coord2f) { return PaintTexel{ground, 0}; });
}

void CPlantCanvas::Dot(Coord2f at, float radius, const PaintColor& color) {
    const Coord2f middle = {GetSize().x / 2 + at.x, GetSize().y - at.y};
    const RectI box = {MathFloorToInt(middle.x - radius), MathFloorToInt(middle.y - radius),
                       MathCeilToInt(middle.x + radius), MathCeilToInt(middle.y + radius)};
    const Coord2u dims = m_canvas.GetDims();
    MapForEachCell(MathRectIntersect(box, {0, 0, int32_t(dims.x), int32_t(dims.y)}), [&](Coord2i pixel) {
        const float distance = MathLength(Coord2f{float(pixel.x) + 0.5f, float(pixel.y) + 0.5f} - middle);
        m_canvas.At(pixel.x, pixel.y).Cover(color, std::min(radius + 0.3f - distance, 1.0f));
    });
}

void CPlantCanvas::Draw(const PlantStroke& stroke) {
    const int32_t steps =
        1 +
        MathCeilToInt(1.3f * (MathLength(stroke.over - stroke.from) + MathLength(stroke.to - stroke.over)));
    for (int32_t step = 0; step <= steps; ++step) {
        const float t = float(step) / float(steps), fromMiddle = 2 * t - 1;
        const float radius = PaintMix(stroke.middleRadius, t < 0.5f ? stroke.fromRadius : stroke.toRadius,
                                      fromMiddle * fromMiddle);
        Dot(stroke.At(t), radius, PaintMix(stroke.fromColor, stroke.toColor, t));
    }
}

void CPlantCanvas::Leaf(Coord2f from, Coord2f to, float radius, const PaintColor& fromColor,
                        const PaintColor& toColor) {
    Draw({from, (from + to) * 0.5f, to, 0.4f * radius, radius, 0.4f, fromColor, toColor});
}

void CPlantCanvas::Flower(Coord2f at, float radius, uint32_t petals, const PaintColor& color,
                          const PaintColor& heart, float flatness) {
    const float first = Pick(0, 1), slant = Pick(-0.3f, 0.3f),
                width = std::min(2.1f * radius / float(petals), radius / 2);
    for (uint32_t petal = 0; petal < petals; ++petal) {
        const float radians = first + 2 * MATH_PI * float(petal) / float(petals);
        const Coord2f way =
            Coord2f{std::cos(radians), flatness * std::sin(radians) + slant * std::cos(radians)} *
            (radius - width / 2);
        Draw({at, at + way * 0.5f, at + way, width / 2, width, 0.8f * width, PaintLit(color, -0.2f),
              PaintLit(color, 0.1f * std::sin(radians))});
    }
    Dot(at, 0.28f * radius, heart);
}

void CPlantCanvas::FadeFeet(float height) {
    const Coord2u dims = m_canvas.GetDims();
    const uint32_t rows = uint32_t(height * float(dims.y));
    for (uint32_t row = 0; row < rows; ++row)
        for (uint32_t x = 0; x < dims.x; ++x)
            m_canvas.At(x, dims.y - 1 - row).alpha *= PaintStep(0, 1, float(row) / float(rows));
}

ByteArray CPlantCanvas::Finish(EGrFormat format) const {
    return TextureFileMakeCutOut(m_canvas.Finish(), format);
}
