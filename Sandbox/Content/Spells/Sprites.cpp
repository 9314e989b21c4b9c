// The textures of rings, flashes and motes.
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Spells/Effect.h"

namespace {

float GetTurns(Coord2f at) { return std::atan2(at.y, at.x) / (2 * MATH_PI) + 0.5f; }

// A shock wave: sharp on the outside, and ragged on the inside.
float Ring(Coord2f at) {
    const float radius = MathLength(at), ragged = NoiseLayered({GetTurns(at), 0}, {26, 1}, 3, 2);
    return PaintStep(0.98f, 0.93f, radius) *
           (0.6f * PaintStep(0.82f, 0.91f, radius) + 0.5f * PaintStep(0.85f - 0.55f * ragged, 0.95f, radius));
}

float Star(Coord2f at) {
    constexpr float RAYS = 11;
    const float rays = RAYS * GetTurns(at), aside = 2 * std::abs(rays - std::floor(rays) - 0.5f);
    const float reach = PaintMix(0.5f + 0.5f * NoiseHash(int32_t(rays), 0, 5), 0.24f, std::sqrt(aside));
    return PaintStep(reach, 0.45f * reach, MathLength(at));
}

ByteArray MakeWhite(float (*alphaAt)(Coord2f)) {
    CCanvas canvas({128, 128});
    canvas.Brush().Each([&](Coord2f at, PaintTexel& texel) {
        texel = {PAINT_WHITE, std::min(alphaAt(at), 1.0f)};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

// White in the centre and darker at the edge, which makes it visible against both sky and sand.
ByteArray MakeMote(const Sdf& shape) {
    CCanvas canvas({32, 32});
    canvas.Brush().Each([&](Coord2f at, PaintTexel& texel) {
        const float distance = shape(at);
        texel = {
            PAINT_WHITE * PaintMix(0.68f, 1, PaintStep(0.02f, -0.14f, distance)),
            std::max(PaintStep(0.07f, -0.02f, distance), 0.25f * PaintStep(0.95f, 0.2f, MathLength(at)))};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

Sdf Lens(float width) {
    const float radius = (0.72f + width * width) / (2 * width);
    return SdfCircle({radius - width, 0}, radius) & SdfCircle({width - radius, 0}, radius);
}
Sdf Drop() {
    return SdfCircle({0, 0.3f}, 0.45f) | SdfPolygon({{0, -0.85f}, {0.41f, 0.12f}, {-0.41f, 0.12f}});
}

Sdf DescribeMote(FileId sprite) {
    switch (sprite) {
        case EFFECT_SPRITE_TILE: return SdfPlaced(SdfBox({-0.5f, -0.42f, 0.5f, 0.42f}, 0.08f), {}, 1, 0.5f);
        case EFFECT_SPRITE_LEAF: return SdfPlaced(Lens(0.4f), {}, 1, 0.7f);
        case EFFECT_SPRITE_SHARD:
            return SdfPolygon({{0.3f, -0.85f}, {0.38f, 0.2f}, {-0.3f, 0.85f}, {-0.3f, -0.1f}});
        case EFFECT_SPRITE_FLAME:
            return (Drop() | SdfPlaced(Lens(0.3f), {-0.34f, -0.05f}, 0.55f, -0.2f)) -
                   SdfCircle({0.62f, -0.5f}, 0.5f);
        case EFFECT_SPRITE_KNOT:
            return SdfRing({0, -0.3f}, 0.3f, 0.08f) | SdfRing({-0.27f, 0.17f}, 0.3f, 0.08f) |
                   SdfRing({0.27f, 0.17f}, 0.3f, 0.08f);
        case EFFECT_SPRITE_FEATHER:
            return SdfPlaced(Lens(0.26f) - SdfLine({0.05f, 0.15f}, {0.4f, -0.1f}, 0.04f), {}, 1.1f, -0.8f);
        case EFFECT_SPRITE_DROP: return Drop();
        case EFFECT_SPRITE_BELL:
            return SdfCircle({0, -0.25f}, 0.36f) |
                   SdfPolygon({{-0.35f, -0.2f}, {0.35f, -0.2f}, {0.62f, 0.45f}, {-0.62f, 0.45f}}) |
                   SdfCircle({0, 0.56f}, 0.15f);
        default: return SdfStar(4, 0.92f, 0.27f);
    }
}

}  // namespace

void EffectListSprites(CCatalog& catalog) {
    catalog.Add(EFFECT_SPRITE_RING, "Spells/Ring", [] { return MakeWhite(Ring); });
    catalog.Add(EFFECT_SPRITE_STAR, "Spells/Star", [] { return MakeWhite(Star); });
    for (FileId sprite = EFFECT_SPRITE_TILE; sprite <= EFFECT_SPRITE_TWINKLE; ++sprite)
        catalog.Add(sprite, StrPrintf("Spells/Mote%u", sprite - EFFECT_SPRITE_TILE),
                    [=] { return MakeMote(DescribeMote(sprite)); });
}
