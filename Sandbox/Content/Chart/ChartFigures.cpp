#include "Sandbox/Content/Chart/ChartFigures.h"

namespace {

constexpr PaintColor TEAL = PaintRgb(0x4B8588), GREEN = PaintRgb(0x7FA08A), RED = PaintRgb(0xB2533A),
                     GOLD = PaintRgb(0xD3A452), CREAM = PaintRgb(0xF2E5C4), FIGURE_SLATE = PaintRgb(0x7C9299);

// A figure with its own coordinates, from -1 to 1. y points down.
class CFigure {
public:
    CFigure(CInk& ink, const ChartFigure& figure) : m_ink(ink), m_at(figure.at), m_size(figure.size) {
        m_scale = {figure.looksWest ? -m_size : m_size, m_size};
    }

    void Fill(const InkLine& outline, const PaintColor& color, float strength = 1) {
        m_ink.Fill(Place(outline), color, strength);
    }
    // Widths are relative to the figure's size, but never below three quarters of a texel.
    void Draw(const InkLine& line, float width = 0.011f, float strength = 0.85f) {
        m_ink.Stroke(Place(line), std::max(width * m_size, 0.75f * m_ink.GetUnitsPerTexel()), INK_SEPIA,
                     strength);
    }
    void Body(const InkLine& outline, const PaintColor& color) {
        const InkLine round = InkRound(outline, true);
        Fill(round, color);
        Draw(InkClose(round));
    }

    // A limb along a line, with the thickness `getWidth`(position from 0 to 1), darker below and with rings.
    template <class GetWidth>
    void Limb(const InkLine& line, const PaintColor& color, GetWidth&& getWidth) {
        const InkLine middle = InkRound(line);
        InkLine back, belly, both;
        const auto count = float(middle.Count() - 1);
        for (size_t i = 0; i < middle.Count(); ++i) {
            const Coord2f along = MathNormalize(middle[std::min(i + 1, middle.Count() - 1)] -
                                                middle[i ? i - 1 : 0]),
                          across = Coord2f{along.y, -along.x} * getWidth(float(i) / count);
            back.Add(middle[i] + across);
            belly.Add(middle[i] - across);
        }
        both = back;
        for (size_t i = belly.Count(); i-- > 0;) both.Add(Coord2f(belly[i]));
        Fill(both, color);
        InkLine shade = belly;
        for (size_t i = middle.Count(); i-- > 0;) shade.Add(middle[i] + (belly[i] - middle[i]) * 0.2f);
        Fill(shade, CREAM, 0.55f);
        for (size_t i = 1; i + 1 < middle.Count(); ++i)
            Draw({middle[i] + (belly[i] - middle[i]) * 0.2f, belly[i]}, 0.006f, 0.6f);
        Draw(back);
        Draw(belly);
    }

    // Water in front of a figure that rises from it.
    void Waves(float from, float to, float height) {
        constexpr float LENGTH = 0.16f;
        for (int32_t row = 0; row < 3; ++row) {
            const float y = height + 0.075f * float(row), inset = 0.1f * float(row);
            for (float x = from + inset; x + LENGTH <= to - inset; x += 1.35f * LENGTH)
                Draw(InkRound({{x, y + 0.02f},
                               {x + 0.3f * LENGTH, y - 0.03f},
                               {x + 0.7f * LENGTH, y + 0.03f},
                               {x + LENGTH, y}}),
                     0.008f, 0.75f - 0.2f * float(row));
        }
    }

    void Eye(Coord2f at, float radius) {
        InkLine circle;
        for (int32_t i = 0; i < 10; ++i)
            circle.Add(at +
                       Coord2f{std::cos(0.2f * MATH_PI * float(i)), std::sin(0.2f * MATH_PI * float(i))} *
                           radius);
        Fill(circle, CREAM);
        Draw(InkClose(circle), 0.008f);
        Draw({at, at + Coord2f{0.001f, 0}}, 0.9f * radius);
    }

private:
    InkLine Place(const InkLine& line) const { return InkPlace(line, m_at, m_scale); }

    CInk& m_ink;
    Coord2f m_at;
    float m_size;
    Coord2f m_scale;
};

void DrawSerpent(CFigure& figure) {
    const auto hump = [&](float x, float width, float height, float thickness) {
        figure.Limb({{x - width, 0.25f},
                     {x - 0.85f * width, -0.5f * height},
                     {x, -height},
                     {x + 0.85f * width, -0.5f * height},
                     {x + width, 0.25f}},
                    GREEN, [=](float) { return thickness; });
        for (float way = -0.5f; way < 0.6f; way += 0.25f) {
            const Coord2f foot = {x + way * width,
                                  -0.86f * height + 0.35f * height * way * way - 0.4f * thickness};
            figure.Body(
                {foot + Coord2f{-0.035f, 0.01f}, foot + Coord2f{0.02f, -0.09f}, foot + Coord2f{0.04f, 0.01f}},
                RED);
        }
    };
    figure.Limb({{-0.92f, 0.25f}, {-0.95f, -0.02f}, {-0.88f, -0.2f}, {-0.97f, -0.33f}}, GREEN,
                [](float way) { return 0.05f * (1.1f - way); });
    hump(-0.62f, 0.13f, 0.22f, 0.055f);
    hump(-0.22f, 0.18f, 0.36f, 0.075f);
    // The neck, and the head with an open mouth.
    figure.Limb({{0.3f, 0.25f}, {0.26f, -0.15f}, {0.4f, -0.42f}, {0.62f, -0.56f}, {0.68f, -0.75f}}, GREEN,
                [](float way) { return 0.1f - 0.035f * way; });
    figure.Body({{0.6f, -0.7f},
                 {0.58f, -0.86f},
                 {0.72f, -0.97f},
                 {0.9f, -0.93f},
                 {1.02f, -0.84f},
                 {0.98f, -0.79f},
                 {0.82f, -0.79f},
                 {0.96f, -0.7f},
                 {0.9f, -0.65f},
                 {0.72f, -0.64f}},
                GREEN);
    figure.Body({{0.6f, -0.86f}, {0.48f, -1.0f}, {0.68f, -0.93f}}, RED);
    figure.Draw(InkRound({{0.84f, -0.76f}, {0.98f, -0.74f}, {1.06f, -0.79f}}), 0.009f);
    figure.Eye({0.76f, -0.86f}, 0.028f);
    figure.Waves(-1.05f, 0.62f, 0.1f);
}

void DrawWhale(CFigure& figure) {
    figure.Body({{0.78f, -0.1f},
                 {0.72f, -0.42f},
                 {0.42f, -0.6f},
                 {0.02f, -0.5f},
                 {-0.35f, -0.2f},
                 {-0.62f, -0.18f},
                 {-0.78f, -0.42f},
                 {-1, -0.56f},
                 {-0.96f, -0.36f},
                 {-0.84f, -0.22f},
                 {-1.02f, -0.1f},
                 {-0.74f, 0.02f},
                 {-0.4f, 0.2f},
                 {0.3f, 0.26f}},
                FIGURE_SLATE);
    figure.Fill(
        InkRound({{0.76f, -0.06f}, {0.4f, -0.02f}, {0.1f, 0.06f}, {-0.3f, 0.2f}, {0.3f, 0.25f}}, true), CREAM,
        0.75f);
    for (float line = 0; line < 0.13f; line += 0.04f)
        figure.Draw(InkRound({{0.72f - line, 0.01f + line}, {0.36f, 0.06f + line}, {0.02f, 0.13f + line}}),
                    0.007f, 0.6f);
    figure.Draw(InkRound({{0.78f, -0.12f}, {0.5f, -0.07f}, {0.34f, -0.16f}}));
    figure.Body({{0.16f, 0.06f}, {0.02f, 0.3f}, {-0.12f, 0.34f}, {-0.02f, 0.08f}}, FIGURE_SLATE);
    figure.Eye({0.46f, -0.22f}, 0.032f);
    for (const float way : {-1.0f, -0.45f, 0.45f, 1.0f})
        figure.Draw(InkRound({{0.4f, -0.62f},
                              {0.4f + 0.05f * way, -0.9f},
                              {0.4f + 0.2f * way, -1.0f + 0.05f * std::abs(way)},
                              {0.4f + 0.3f * way, -0.84f}}),
                    0.012f, 0.7f);
    figure.Waves(-0.85f, 0.9f, 0.2f);
}

void DrawKraken(CFigure& figure) {
    const auto arm = [&](std::initializer_list<Coord2f> line) {
        figure.Limb(line, RED, [](float way) { return 0.085f * (1.08f - way); });
    };
    arm({{-0.3f, 0.25f}, {-0.62f, 0}, {-0.85f, -0.35f}, {-0.72f, -0.66f}, {-0.52f, -0.55f}, {-0.6f, -0.42f}});
    arm({{0.32f, 0.25f}, {0.66f, 0.02f}, {0.86f, -0.3f}, {0.98f, -0.62f}, {0.8f, -0.8f}, {0.7f, -0.66f}});
    figure.Body({{-0.3f, 0.25f},
                 {-0.32f, -0.15f},
                 {-0.42f, -0.55f},
                 {-0.28f, -0.9f},
                 {0, -1.02f},
                 {0.28f, -0.9f},
                 {0.42f, -0.55f},
                 {0.32f, -0.15f},
                 {0.3f, 0.25f}},
                RED);
    figure.Fill(InkRound({{0.1f, 0.2f}, {0.18f, -0.3f}, {0.2f, -0.85f}, {0.36f, -0.6f}, {0.28f, 0.2f}}, true),
                INK_SHADE, 0.45f);
    for (const Coord2f spot : {Coord2f{-0.12f, -0.8f}, {0.05f, -0.68f}, {-0.2f, -0.62f}})
        figure.Draw({spot, spot + Coord2f{0.01f, 0}}, 0.03f, 0.35f);
    figure.Eye({-0.14f, -0.28f}, 0.06f);
    figure.Eye({0.14f, -0.28f}, 0.06f);
    arm({{-0.12f, 0.28f}, {-0.3f, 0.12f}, {-0.5f, 0.1f}, {-0.58f, -0.12f}, {-0.42f, -0.18f}});
    arm({{0.12f, 0.28f}, {0.32f, 0.14f}, {0.5f, 0.06f}, {0.5f, -0.16f}, {0.36f, -0.14f}});
    figure.Waves(-0.85f, 0.9f, 0.2f);
}

void DrawShip(CFigure& figure) {
    const auto mast = [&](float x, float top) { figure.Draw({{x, 0.1f}, {x, top}}, 0.016f); };
    const auto sail = [&](float x, float half, float top, float bottom) {
        const float bulge = 0.32f * half;
        figure.Body({{x - half, top},
                     {x + half, top},
                     {x + half + bulge, (top + bottom) / 2},
                     {x + half + 0.04f, bottom},
                     {x - half - 0.04f, bottom},
                     {x - half + bulge, (top + bottom) / 2}},
                    CREAM);
        figure.Fill({{x + bulge, top + 0.2f * (bottom - top)},
                     {x + bulge + 0.3f * half, (top + bottom) / 2},
                     {x + bulge, bottom - 0.2f * (bottom - top)},
                     {x + bulge - 0.3f * half, (top + bottom) / 2}},
                    TEAL);
    };
    for (const auto& [x, top] : {std::pair{-0.5f, -0.72f}, {0.0f, -1.0f}, {0.5f, -0.78f}}) {
        mast(x, top);
        figure.Body({{x, top}, {x + 0.2f, top + 0.03f}, {x + 0.14f, top + 0.06f}, {x, top + 0.08f}}, RED);
    }
    sail(-0.5f, 0.16f, -0.58f, -0.12f);
    sail(0, 0.15f, -0.86f, -0.56f);
    sail(0, 0.23f, -0.5f, -0.08f);
    sail(0.5f, 0.17f, -0.64f, -0.14f);
    figure.Draw({{0.78f, -0.02f}, {1.08f, -0.26f}}, 0.014f);
    figure.Body({{-0.94f, -0.2f},
                 {-0.66f, -0.16f},
                 {-0.56f, 0},
                 {0.56f, 0},
                 {0.88f, -0.12f},
                 {0.72f, 0.26f},
                 {-0.72f, 0.28f}},
                PaintRgb(0xA87B4C));
    figure.Draw(InkRound({{-0.84f, 0}, {-0.5f, 0.09f}, {0.5f, 0.09f}, {0.8f, 0}}), 0.008f, 0.7f);
    for (float x = -0.5f; x < 0.6f; x += 0.2f) figure.Draw({{x, 0.14f}, {x + 0.03f, 0.14f}}, 0.016f, 0.7f);
    figure.Waves(-1.05f, 1.05f, 0.24f);
}

// A compass rose with sixteen points in a mosaic ring, and lines that continue them.
void DrawRose(CInk& ink, Coord2f middle, float radius) {
    constexpr int32_t WINDS = 16;
    const float reach = 2.4f * radius;
    ink.Each({middle.x - reach, middle.y - reach, middle.x + reach, middle.y + reach},
             [&](Coord2f at, PaintTexel& texel) {
                 const Coord2f offset = (at - middle) * (1 / radius);
                 const float way = MathLength(offset), turn = std::atan2(offset.x, -offset.y) / (2 * MATH_PI),
                             unit = ink.GetUnitsPerTexel();
                 const float wind = turn * WINDS,
                             aside = std::abs(wind - std::round(wind)) * 2 * MATH_PI / WINDS * way * radius;
                 if (way > 0.99f)
                     return texel.Cover(INK_SEPIA,
                                        0.28f * PaintStep(2.4f, 1, way) * ink.GetCover(aside - 0.6f * unit));
                 if (way > 0.8f && way < 0.92f) {
                     constexpr int32_t STONES = 64;
                     const float stone = (turn + 1) * STONES, inStone = std::abs(stone - std::round(stone)) *
                                                                        2 * MATH_PI / STONES * way * radius;
                     const int32_t index = int32_t(stone + 0.5f);
                     texel.Cover(std::array{TEAL, CREAM, GOLD, CREAM}[size_t(int32_t(stone)) % 4], 0.9f);
                     (void)index;
                     texel.Cover(INK_SEPIA, 0.5f * ink.GetCover(inStone - 0.5f * unit));
                 }
                 for (const float ring : {0.8f, 0.92f, 0.97f})
                     texel.Cover(INK_SEPIA, 0.8f * ink.GetCover(std::abs(way - ring) * radius - 0.7f * unit));
                 // Minor points are drawn below the major ones.
                 for (const auto& [step, length, width] :
                      {std::tuple{1, 0.5f, 0.07f}, {2, 0.66f, 0.11f}, {4, 0.98f, 0.15f}}) {
                     for (int32_t i = step == 4 ? 0 : step; i < WINDS; i += step == 4 ? 4 : 2 * step) {
                         const float radians = 2 * MATH_PI * float(i) / WINDS;
                         const Coord2f out = {std::sin(radians), -std::cos(radians)};
                         const float along = MathDot(offset, out), across = MathCross(out, offset);
                         const float half =
                             std::min(along * 1.1f, width * (length - along) / (length - width));
                         if (along <= 0) continue;
                         const float edge = (std::abs(across) - half) * radius;
                         const PaintColor dark = step == 4 ? RED : step == 2 ? TEAL : INK_SEPIA;
                         texel.Cover(across > 0 ? dark : CREAM, ink.GetCover(edge));
                         texel.Cover(INK_SEPIA, 0.85f * ink.GetCover(std::abs(edge) - 0.6f * unit));
                     }
                 }
             });
    // The mark for north.
    const auto place = [&](InkLine line) {
        return InkPlace(std::move(line), middle - Coord2f{0, 1.12f * radius},
                        {0.11f * radius, 0.11f * radius});
    };
    const InkLine lily = place(InkRound({{0, 1},
                                         {-0.35f, 0.4f},
                                         {-1, 0.45f},
                                         {-1.05f, -0.2f},
                                         {-0.55f, -0.05f},
                                         {-0.3f, 0.15f},
                                         {-0.42f, -0.5f},
                                         {0, -1.3f},
                                         {0.42f, -0.5f},
                                         {0.3f, 0.15f},
                                         {0.55f, -0.05f},
                                         {1.05f, -0.2f},
                                         {1, 0.45f},
                                         {0.35f, 0.4f}},
                                        true));
    ink.Fill(lily, RED);
    ink.Stroke(InkClose(lily), std::max(2.5f, 0.75f * ink.GetUnitsPerTexel()));
}

}  // namespace

void ChartDrawFigure(CInk& ink, const ChartFigure& figure) {
    const float reach = (figure.figure == CHART_ROSE ? 2.5f : 1.3f) * figure.size;
    if (!ink.Reaches({figure.at.x - reach, figure.at.y - reach, figure.at.x + reach, figure.at.y + reach}))
        return;
    if (figure.figure == CHART_ROSE) return DrawRose(ink, figure.at, figure.size);
    constexpr void (*DRAW[])(CFigure&) = {nullptr, DrawSerpent, DrawWhale, DrawShip, DrawKraken};
    CFigure drawn(ink, figure);
    DRAW[figure.figure](drawn);
}
