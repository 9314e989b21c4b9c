#include <cmath>
#include <functional>

#include "Base/Rtl/Math.h"
#include "Sandbox/TextureMaterials.h"
#include "Sandbox/TextureNoise.h"

namespace {

// The distance from a point to a shape's edge, negative inside. An icon reaches from −1 to 1; y points down.
using Shape = std::function<float(Coord2f)>;

constexpr Coord3f STEEL = {0.72f, 0.76f, 0.82f};
constexpr Coord3f GOLD = {0.95f, 0.72f, 0.22f};
constexpr Coord3f LEATHER = {0.48f, 0.29f, 0.15f};
constexpr Coord3f PAPER = {0.90f, 0.82f, 0.62f};
constexpr Coord3f INK = {0.10f, 0.07f, 0.06f};
constexpr Coord3f RED = {0.80f, 0.14f, 0.13f};
constexpr Coord3f GREEN = {0.25f, 0.60f, 0.22f};
constexpr Coord3f BLUE = {0.20f, 0.42f, 0.85f};
constexpr Coord3f BONE = {0.90f, 0.88f, 0.78f};

Shape Circle(Coord2f middle, float radius) {
    return [=](Coord2f at) { return MathLength(at - middle) - radius; };
}
Shape Ring(Coord2f middle, float radius, float width) {
    return [=](Coord2f at) { return std::abs(MathLength(at - middle) - radius) - width; };
}
Shape Line(Coord2f from, Coord2f to, float width) {
    return [=](Coord2f at) { return std::sqrt(MathSegmentDistSq2d(at, from, to)) - width; };
}
Shape Polygon(std::vector<Coord2f> corners) {
    return [corners = std::move(corners)](Coord2f at) {
        float distance = 1e9f;
        bool inside = false;
        for (size_t i = 0, before = corners.size() - 1; i < corners.size(); before = i++) {
            const Coord2f a = corners[i];
            const Coord2f b = corners[before];
            distance = std::min(distance, MathSegmentDistSq2d(at, a, b));
            if ((a.y > at.y) != (b.y > at.y) && at.x < a.x + (b.x - a.x) * (at.y - a.y) / (b.y - a.y))
                inside = !inside;
        }
        return inside ? -std::sqrt(distance) : std::sqrt(distance);
    };
}
Shape Rounded(Shape shape, float by) {
    return [=](Coord2f at) { return shape(at) - by; };
}
Shape operator|(Shape a, Shape b) {
    return [=](Coord2f at) { return std::min(a(at), b(at)); };
}
Shape operator-(Shape a, Shape b) {
    return [=](Coord2f at) { return std::max(a(at), -b(at)); };
}

class CIcon {
public:
    CIcon(CTextureCanvas& canvas, uint32_t number) : m_canvas(canvas) {
        constexpr uint32_t columns = TEXTURE_CONTENT_ICON_COLUMNS;
        m_left = static_cast<int32_t>(number % columns) * SIDE;
        m_top = static_cast<int32_t>(number / columns) * SIDE;
    }

    // Rounded like metal or fruit, lit from above, with a dark outline.
    CIcon& Draw(const Shape& shape, const Coord3f& color) {
        constexpr float OUTLINE = 0.07f;
        constexpr float BEVEL = 0.16f;
        for (int32_t y = 0; y < SIDE; ++y) {
            for (int32_t x = 0; x < SIDE; ++x) {
                const Coord2f at = {GetCoord(x), GetCoord(y)};
                const float distance = shape(at);
                if (distance > OUTLINE + PIXEL) continue;
                const Coord2f slope = {shape(at + Coord2f{PIXEL, 0}) - distance,
                                       shape(at + Coord2f{0, PIXEL}) - distance};
                const float edge = TextureStep(-BEVEL, 0, distance);
                const float light = 1.08f - 0.22f * at.y - (slope.x + slope.y) / PIXEL * edge * 0.35f;
                const float inside = TextureStep(PIXEL, -PIXEL, distance);
                Paint(x, y, TextureMix(INK, color * light, inside),
                      TextureStep(OUTLINE + PIXEL, OUTLINE - PIXEL, distance));
            }
        }
        return *this;
    }
    // A flat mark, without outline.
    CIcon& Mark(const Shape& shape, const Coord3f& color, float strength = 1) {
        for (int32_t y = 0; y < SIDE; ++y)
            for (int32_t x = 0; x < SIDE; ++x)
                Paint(x, y, color, strength * TextureStep(PIXEL, -PIXEL, shape({GetCoord(x), GetCoord(y)})));
        return *this;
    }

private:
    static constexpr int32_t SIDE = TEXTURE_CONTENT_SIDE / TEXTURE_CONTENT_ICON_COLUMNS;
    static constexpr float PIXEL = 2.0f / SIDE;

    static float GetCoord(int32_t v) { return (static_cast<float>(v) + 0.5f) * PIXEL - 1; }
    void Paint(int32_t x, int32_t y, const Coord3f& color, float alpha) {
        if (alpha <= 0) return;
        TextureTexel& texel = m_canvas.At(m_left + x, m_top + y);
        const float whole = alpha + texel.alpha * (1 - alpha);
        texel.color = TextureMix(texel.color, color, alpha / whole);
        texel.alpha = whole;
    }

    CTextureCanvas& m_canvas;
    int32_t m_left;
    int32_t m_top;
};

std::vector<Coord2f> MakeStar(uint32_t points, float outer, float inner) {
    std::vector<Coord2f> corners;
    for (uint32_t i = 0; i < points * 2; ++i) {
        const float angle = MATH_PI * static_cast<float>(i) / static_cast<float>(points);
        const float radius = i % 2 ? inner : outer;
        corners.push_back({std::sin(angle) * radius, -std::cos(angle) * radius});
    }
    return corners;
}

}  // namespace

CImage TextureDrawIcons() {
    CTextureCanvas canvas;
    canvas.Fill([](Coord2f) { return TextureTexel{INK, 0}; });
    uint32_t number = 0;
    const auto icon = [&] { return CIcon(canvas, number++); };

    // sword, shield, axe, bow
    icon()
        .Draw(Polygon({{0.72f, -0.78f},
                       {0.78f, -0.72f},
                       {0.70f, -0.42f},
                       {-0.25f, 0.45f},
                       {-0.45f, 0.25f},
                       {0.42f, -0.70f}}),
              STEEL)
        .Mark(Line({-0.25f, 0.25f}, {0.60f, -0.60f}, 0.02f), INK, 0.35f)
        .Draw(Line({-0.62f, 0.08f}, {-0.08f, 0.62f}, 0.07f), GOLD)
        .Draw(Line({-0.42f, 0.42f}, {-0.62f, 0.62f}, 0.07f), LEATHER)
        .Draw(Circle({-0.72f, 0.72f}, 0.10f), GOLD);
    const auto shield = [](float size) {
        return Rounded(Polygon({{-size, -size},
                                {0, -size * 1.12f},
                                {size, -size},
                                {size * 0.95f, size * 0.25f},
                                {size * 0.55f, size * 0.85f},
                                {0, size * 1.2f},
                                {-size * 0.55f, size * 0.85f},
                                {-size * 0.95f, size * 0.25f}}),
                       0.06f);
    };
    icon()
        .Draw(shield(0.66f), STEEL)
        .Draw(shield(0.46f), BLUE)
        .Draw(Polygon(MakeStar(4, 0.34f, 0.12f)), GOLD);
    icon()
        .Draw(Line({-0.55f, 0.80f}, {0.30f, -0.70f}, 0.07f), LEATHER)
        .Draw(Polygon({{0.05f, -0.50f},
                       {0.35f, -0.85f},
                       {0.80f, -0.62f},
                       {0.82f, -0.05f},
                       {0.58f, 0.22f},
                       {0.42f, -0.12f},
                       {-0.02f, -0.28f}}),
              STEEL);
    icon()
        .Mark(Line({-0.62f, -0.72f}, {0.72f, 0.62f}, 0.018f), PAPER)
        .Draw(Ring({-0.55f, 0.55f}, 1.22f, 0.06f) - Polygon({{-2.0f, -2.1f}, {2.1f, 2.0f}, {-2, 2}}), LEATHER)
        .Draw(Line({-0.60f, 0.60f}, {0.50f, -0.50f}, 0.03f), PAPER)
        .Draw(Polygon({{0.76f, -0.76f}, {0.60f, -0.36f}, {0.36f, -0.60f}}), STEEL);

    // potion, apple, scroll, key
    icon()
        .Draw(
            Circle({0, 0.25f}, 0.55f) | Polygon({{-0.17f, -0.62f}, {0.17f, -0.62f}, {0.17f, 0}, {-0.17f, 0}}),
            {0.72f, 0.84f, 0.88f})
        .Mark(Circle({0, 0.25f}, 0.46f) - Polygon({{-1, -1}, {1, -1}, {1, 0.08f}, {-1, 0.14f}}), RED)
        .Mark(Circle({-0.20f, 0.30f}, 0.06f) | Circle({0.12f, 0.44f}, 0.04f), {1, 0.55f, 0.5f})
        .Mark(Line({-0.36f, 0.10f}, {-0.28f, -0.05f}, 0.04f), {1, 1, 1}, 0.8f)
        .Draw(Line({-0.08f, -0.72f}, {0.08f, -0.72f}, 0.12f), LEATHER);
    icon()
        .Draw(Line({0.02f, -0.35f}, {0.14f, -0.78f}, 0.04f), LEATHER)
        .Draw(Circle({-0.22f, 0.12f}, 0.48f) | Circle({0.22f, 0.12f}, 0.48f) | Circle({0, 0.25f}, 0.48f), RED)
        .Draw(Polygon({{0.14f, -0.55f}, {0.36f, -0.80f}, {0.70f, -0.76f}, {0.50f, -0.52f}}), GREEN)
        .Mark(Circle({-0.34f, -0.08f}, 0.10f), {1, 0.9f, 0.85f}, 0.7f);
    icon()
        .Draw(Polygon({{-0.52f, -0.62f}, {0.52f, -0.62f}, {0.52f, 0.62f}, {-0.52f, 0.62f}}), PAPER)
        .Mark(Line({-0.34f, -0.28f}, {0.34f, -0.28f}, 0.025f) |
                  Line({-0.34f, -0.10f}, {0.26f, -0.10f}, 0.025f) |
                  Line({-0.34f, 0.08f}, {0.34f, 0.08f}, 0.025f) |
                  Line({-0.34f, 0.26f}, {0.10f, 0.26f}, 0.025f),
              INK, 0.75f)
        .Draw(Line({-0.60f, -0.64f}, {0.60f, -0.64f}, 0.12f), PAPER)
        .Draw(Line({-0.60f, 0.64f}, {0.60f, 0.64f}, 0.12f), PAPER)
        .Draw(Circle({0.34f, 0.34f}, 0.13f), RED);
    icon().Draw(Line({-0.20f, 0.20f}, {0.62f, -0.62f}, 0.07f) |
                    Line({0.42f, -0.42f}, {0.62f, -0.22f}, 0.06f) |
                    Line({0.60f, -0.60f}, {0.76f, -0.44f}, 0.06f) | Ring({-0.42f, 0.42f}, 0.28f, 0.09f),
                GOLD);

    // coins, gem, ring, star
    icon()
        .Draw(Circle({0.30f, 0.36f}, 0.38f), GOLD)
        .Draw(Circle({-0.34f, 0.26f}, 0.38f), GOLD)
        .Draw(Circle({0.02f, -0.24f}, 0.44f), GOLD)
        .Mark(Ring({0.02f, -0.24f}, 0.33f, 0.02f), INK, 0.5f)
        .Mark(Polygon({{0.02f, -0.46f}, {0.18f, -0.24f}, {0.02f, -0.02f}, {-0.14f, -0.24f}}), INK, 0.5f);
    icon()
        .Draw(Polygon({{-0.45f, -0.55f}, {0.45f, -0.55f}, {0.78f, -0.12f}, {0, 0.75f}, {-0.78f, -0.12f}}),
              {0.20f, 0.75f, 0.62f})
        .Mark(Polygon({{-0.45f, -0.55f}, {0, -0.55f}, {-0.26f, -0.12f}, {-0.78f, -0.12f}}), {1, 1, 1}, 0.45f)
        .Mark(Polygon({{-0.26f, -0.12f}, {0.26f, -0.12f}, {0, 0.75f}}), {1, 1, 1}, 0.25f)
        .Mark(Polygon({{0.45f, -0.55f}, {0.78f, -0.12f}, {0.26f, -0.12f}, {0, -0.55f}}), INK, 0.12f);
    icon()
        .Draw(Ring({0, 0.22f}, 0.46f, 0.09f), GOLD)
        .Draw(Polygon({{-0.20f, -0.66f}, {0.20f, -0.66f}, {0.32f, -0.46f}, {0, -0.14f}, {-0.32f, -0.46f}}),
              RED)
        .Mark(Polygon({{-0.20f, -0.66f}, {0, -0.66f}, {-0.10f, -0.46f}, {-0.32f, -0.46f}}), {1, 1, 1}, 0.45f);
    icon().Draw(Rounded(Polygon(MakeStar(5, 0.78f, 0.36f)), 0.04f), {0.98f, 0.82f, 0.30f});

    // heart, flame, lightning, skull
    icon()
        .Draw(Circle({-0.32f, -0.22f}, 0.36f) | Circle({0.32f, -0.22f}, 0.36f) |
                  Polygon({{-0.64f, -0.05f}, {0, -0.30f}, {0.64f, -0.05f}, {0, 0.72f}}),
              RED)
        .Mark(Circle({-0.40f, -0.34f}, 0.10f), {1, 1, 1}, 0.6f);
    const auto flame = [](Coord2f at, float size) {
        std::vector<Coord2f> corners = {{0.05f, -1},     {0.35f, -0.45f},  {0.55f, -0.55f}, {0.72f, 0.05f},
                                        {0.60f, 0.55f},  {0.28f, 0.80f},   {-0.28f, 0.80f}, {-0.60f, 0.55f},
                                        {-0.70f, 0.05f}, {-0.45f, -0.30f}, {-0.28f, -0.12f}};
        for (Coord2f& corner : corners) corner = at + corner * size;
        return Rounded(Polygon(std::move(corners)), 0.05f * size);
    };
    icon()
        .Draw(flame({0, 0.08f}, 0.82f), {0.92f, 0.30f, 0.08f})
        .Mark(flame({0, 0.30f}, 0.55f), {1.0f, 0.66f, 0.12f})
        .Mark(flame({0, 0.48f}, 0.30f), {1.0f, 0.95f, 0.60f});
    icon().Draw(Polygon({{0.22f, -0.85f},
                         {-0.50f, 0.10f},
                         {-0.06f, 0.10f},
                         {-0.26f, 0.85f},
                         {0.50f, -0.16f},
                         {0.06f, -0.16f}}),
                {0.55f, 0.80f, 1});
    icon()
        .Draw(Circle({0, -0.14f}, 0.60f) |
                  Polygon({{-0.34f, 0.20f}, {0.34f, 0.20f}, {0.30f, 0.70f}, {-0.30f, 0.70f}}),
              BONE)
        .Mark(Circle({-0.25f, -0.06f}, 0.17f) | Circle({0.25f, -0.06f}, 0.17f) |
                  Polygon({{0, 0.14f}, {0.10f, 0.32f}, {-0.10f, 0.32f}}),
              INK)
        .Mark(Line({-0.12f, 0.48f}, {-0.12f, 0.68f}, 0.02f) | Line({0.12f, 0.48f}, {0.12f, 0.68f}, 0.02f) |
                  Line({0, 0.48f}, {0, 0.68f}, 0.02f),
              INK, 0.8f);
    ASSERT(number == TEXTURE_CONTENT_ICON_COLUMNS * TEXTURE_CONTENT_ICON_COLUMNS);
    return canvas.Finish();
}
