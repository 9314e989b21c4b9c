#include "Sandbox/Content/Skin/Skin.h"

#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Paint/Noise.h"

namespace {

constexpr Coord2f TO_LIGHT = {-0.5f, -0.866f};
constexpr float OUTLINE = 0.9f;

// From 1, where the edge faces the light, to −1.
float GetFacing(const Sdf& shape, Coord2f at) {
    constexpr float step = 0.2f;
    return (shape(at + TO_LIGHT * step) - shape(at - TO_LIGHT * step)) / (2 * step);
}

PaintColor Shine(const SkinMetal& metal, float light) {
    light = std::clamp(light, -1.0f, 1.0f);
    return PaintMix(metal.middle, light < 0 ? metal.dark : metal.light, std::abs(light));
}

float Falloff(float distance, float reach) {
    const float nearness = std::clamp(1 - distance / reach, 0.0f, 1.0f);
    return nearness * nearness;
}

}  // namespace

CSkin::CSkin(CCanvas& canvas, uint32_t cell)
    : m_canvas(canvas), m_texel(1 / static_cast<float>(canvas.GetDensity())) {
    const Coord2u cells = canvas.GetCells(), dims = canvas.GetDims();
    ASSERT(cell < cells.x * cells.y);
    // Cells have whole units at any density.
    const auto side = [&](uint32_t texels, uint32_t count) {
        return static_cast<int32_t>(texels / canvas.GetDensity() / count * canvas.GetDensity());
    };
    const int32_t width = side(dims.x, cells.x), height = side(dims.y, cells.y);
    const auto x = static_cast<int32_t>(cell % cells.x) * width,
               y = static_cast<int32_t>(cell / cells.x) * height;
    m_texels = {x, y, x + width, y + height};
    m_size = Coord2f{static_cast<float>(width), static_cast<float>(height)} * m_texel;
}

Sdf CSkin::BothSides(const Sdf& shape) const {
    return [shape, size = m_size](Coord2f at) { return shape({std::min(at.x, size.x - at.x), at.y}); };
}

Sdf CSkin::AllCorners(const Sdf& shape) const {
    return BothSides([shape, size = m_size](Coord2f at) {
        return shape({at.x, std::min(at.y, size.y - at.y)});
    });
}

template <class Function>
CSkin& CSkin::EachNear(const Sdf& shape, float reach, Function&& function) {
    // Skips texels far from the shape. Cautiously, since not all shapes return exact distances.
    constexpr float CAUTION = 3, STEP_MAX = 24;
    for (int32_t y = 0; y < m_texels.Height(); ++y)
        for (int32_t x = 0; x < m_texels.Width(); ++x) {
            const Coord2f at = Coord2f{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} * m_texel;
            const float distance = shape(at), beyond = (distance - reach) / m_texel - 1;
            if (beyond > 0)
                x += static_cast<int32_t>(std::min(beyond / CAUTION, STEP_MAX));
            else
                function(at, m_canvas.At(m_texels.x0 + x, m_texels.y0 + y), distance);
        }
    return *this;
}

template <class Color>
CSkin& CSkin::Shade(const Sdf& shape, float alpha, Color&& color) {
    return EachNear(shape, 0, [&](Coord2f at, PaintTexel& texel, float distance) {
        if (const float cover = Cover(distance); cover > 0) texel.Cover(color(at, distance), cover * alpha);
    });
}

std::function<float(Coord2f)> CSkin::MeasureDepth(const Sdf& shape) {
    float top = m_size.y, foot = 0;
    EachNear(shape, 0, [&](Coord2f at, PaintTexel&, float distance) {
        if (distance > 0) return;
        top = std::min(top, at.y);
        foot = std::max(foot, at.y);
    });
    return [=](Coord2f at) { return std::clamp((at.y - top) / std::max(foot - top, 1.0f), 0.0f, 1.0f); };
}

CSkin& CSkin::Fill(const Sdf& shape, const PaintColor& color, float alpha) {
    return Shade(shape, alpha, [&](Coord2f, float) { return color; });
}

CSkin& CSkin::Slate(const Sdf& shape, const PaintColor& color, float alpha) {
    const float edge = m_size.y / 7;
    return Shade(shape, alpha, [&](Coord2f at, float distance) {
        const Coord2f place = {at.x / m_size.x, at.y / m_size.y};
        const float clouds = NoiseLayered(place, {7, 7}, 5, 3) - 0.5f;
        return color *
               (1.28f - 0.42f * place.y - 0.16f * place.x + 0.14f * clouds - 0.3f * Falloff(-distance, edge));
    });
}

CSkin& CSkin::Enamel(const Sdf& shape, const PaintColor& color, bool isPressed) {
    const auto depth = MeasureDepth(shape);
    return Shade(shape, 1, [&](Coord2f at, float distance) {
        const float down = depth(at), facing = GetFacing(shape, at);
        if (isPressed)
            return color * (0.5f + 0.32f * down) *
                   (1 - 0.7f * std::max(facing, 0.0f) * Falloff(-distance, 7));
        // Light from above, and some reflected light from below.
        const PaintColor body =
            color * (1.12f - 0.56f * PaintStep(0.1f, 0.8f, down) + 0.2f * PaintStep(0.75f, 1, down));
        const float gloss =
            0.13f * PaintStep(0.55f, 0, down) + 0.5f * std::max(facing, 0.0f) * Falloff(-distance, 4.5f);
        return PaintMix(body, PaintMix(color * 1.6f, PAINT_WHITE, 0.55f), gloss);
    });
}

CSkin& CSkin::Well(const Sdf& shape, float alpha) {
    return Shade(shape, alpha, [&](Coord2f at, float distance) {
        const float shade = (0.6f + 0.4f * GetFacing(shape, at)) * Falloff(-distance, 6);
        return PaintMix(SKIN_SLATE * 0.55f, SKIN_NIGHT * 0.3f, shade);
    });
}

CSkin& CSkin::Mosaic(const Sdf& shape, float tileSize, const std::function<float(Coord2f)>& strength,
                     bool isDiagonal) {
    constexpr PaintColor stones[] = {SKIN_LAPIS,     SKIN_LAPIS,       SKIN_TURQUOISE,   SKIN_LAPIS,
                                     SKIN_TURQUOISE, SKIN_GOLD.middle, SKIN_SLATE_LIGHT, SKIN_TURQUOISE};
    const Coord2f across = isDiagonal ? Coord2f{0.7071f, 0.7071f} : Coord2f{1, 0},
                  down = {-across.y, across.x};
    return Each([&](Coord2f at, PaintTexel& texel) {
        const float cover = Cover(shape(at));
        if (cover <= 0) return;
        const Coord2f grid = Coord2f{MathDot(at, across), MathDot(at, down)} * (1 / tileSize);
        const Coord2f tile = {std::floor(grid.x), std::floor(grid.y)},
                      inside = grid - tile - Coord2f{0.5f, 0.5f};
        const auto random = [&](uint32_t seed) {
            return NoiseHash(static_cast<int32_t>(tile.x), static_cast<int32_t>(tile.y), seed);
        };
        const float shown = strength((across * (tile.x + 0.5f) + down * (tile.y + 0.5f)) * tileSize);
        const float joint = (std::max(std::abs(inside.x), std::abs(inside.y)) - 0.5f) * tileSize + 0.4f;
        const float light =
            0.75f + 0.5f * random(2) + 0.5f * MathDot(across * inside.x + down * inside.y, TO_LIGHT);
        const PaintColor stone = stones[static_cast<size_t>(random(1) * 7.99f)] * light;
        texel.Cover(PaintMix(SKIN_NIGHT, stone, Cover(joint)), cover * std::clamp(shown, 0.0f, 1.0f));
    });
}

CSkin& CSkin::Rim(const Sdf& shape, const SkinMetal& metal, float width) {
    const Sdf wire = SdfOutline(SdfGrown(shape, -width / 2), width / 2);
    Fill(SdfGrown(wire, OUTLINE), SKIN_NIGHT, 0.75f);
    return Shade(wire, 1, [&](Coord2f at, float) {
        // The wire is round: its outer half faces the same way as the edge, and its inner half the opposite
        // way.
        const float outwards = std::clamp(1 + 2 * shape(at) / width, -1.0f, 1.0f);
        const float place = 0.42f - 0.5f * at.y / m_size.y - 0.16f * at.x / m_size.x;
        return Shine(metal, place + GetFacing(shape, at) * (0.12f + 0.75f * outwards));
    });
}

CSkin& CSkin::Emblem(const Sdf& shape, const SkinMetal& metal, float bevel) {
    const auto depth = MeasureDepth(shape);
    Fill(SdfGrown(SdfPlaced(shape, {0.1f, 0.3f}), OUTLINE), SKIN_NIGHT, 0.8f);
    return Shade(shape, 1, [&](Coord2f at, float distance) {
        return Shine(metal, 0.45f - 0.6f * depth(at) +
                                0.7f * GetFacing(shape, at) * PaintStep(-bevel, -bevel / 3, distance));
    });
}

CSkin& CSkin::Gem(Coord2f middle, float radius, const PaintColor& color, const SkinMetal& metal) {
    const float stone = radius - std::max(radius * 0.3f, 1.6f);
    Emblem(SkinLozenge(middle, {radius, radius}), metal);
    Fill(SkinLozenge(middle, {stone + 0.5f, stone + 0.5f}), SKIN_NIGHT, 0.7f);
    return Shade(SkinLozenge(middle, {stone, stone}), 1, [&](Coord2f at, float) {
        const bool isLeft = at.x < middle.x;
        if (at.y < middle.y) return isLeft ? PaintMix(color * 1.5f, PAINT_WHITE, 0.45f) : color * 1.25f;
        return color * (isLeft ? 0.9f : 0.55f);
    });
}

CSkin& CSkin::Shadow(const Sdf& shape, float reach, float strength) {
    const Sdf cast = [&](Coord2f at) { return shape(at + TO_LIGHT * (reach * 0.25f)); };
    return EachNear(cast, reach * 0.85f, [&](Coord2f at, PaintTexel& texel, float distance) {
        texel.Cover(SKIN_NIGHT, strength * Falloff(distance, reach * 0.85f) * Cover(-shape(at) - 1));
    });
}

CSkin& CSkin::Halo(const Sdf& shape, const PaintColor& color, float reach, float strength) {
    return EachNear(shape, reach, [&](Coord2f, PaintTexel& texel, float distance) {
        texel.Cover(color, strength * Falloff(distance, reach) * Cover(-distance));
    });
}

CSkin& CSkin::InnerGlow(const Sdf& shape, const PaintColor& color, float reach, float strength) {
    return EachNear(shape, 0, [&](Coord2f, PaintTexel& texel, float distance) {
        texel.Cover(color, strength * Falloff(-distance, reach) * Cover(distance));
    });
}

CSkin& CSkin::Fade(const std::function<float(Coord2f)>& opacity) {
    return Each([&](Coord2f at, PaintTexel& texel) { texel.alpha *= opacity(at); });
}
