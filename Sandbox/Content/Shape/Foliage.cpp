#include "Sandbox/Content/Shape/Foliage.h"

#include "Sandbox/Content/Paint/Noise.h"

namespace {

// A position on a card. Its corners are cut off, since they have no leaves, but would cost time to draw.
Coord2f GetPlaceOnCard(Coord2f at) {
    constexpr float CUT = 0.25f;
    const Coord2f fromMiddle = at - Coord2f{0.5f, 0.5f};
    return at - fromMiddle * (CUT * std::abs(4 * fromMiddle.x * fromMiddle.y));
}

}  // namespace

Mesh FoliageCard(float size, float ballRadius) {
    return ShapeSurface({2, 2},
                        [&](Coord2f cell) {
                            const Coord2f at = (Coord2f{0.5f, 0.5f} - GetPlaceOnCard(cell)) * size;
                            const float radians = MathLength(at) / ballRadius,
                                        aside = radians > 0 ? std::sin(radians) / radians : 1;
                            return At(at.x * aside, ballRadius * (std::cos(radians) - 1), at.y * aside);
                        })
        .Mapped()
        .Changed([](MeshVertex& vertex) { vertex.uv = GetPlaceOnCard(vertex.uv); });
}

Mesh FoliageCrown(std::span<const FoliageClump> clumps, const Coord3f& crownMiddle, int32_t cardsPerClump) {
    Mesh crown;
    for (int32_t seed = 0; const auto& [middle, radius] : clumps)
        for (int32_t card = 0; card < cardsPerClump; ++card, ++seed) {
            const auto chance = [&](int32_t what) { return 2 * NoiseHash(seed, what, 9) - 1; };
            const float height = 1 - float(card) / (float(cardsPerClump + 1) / 2),
                        radians = 2.4f * float(seed);
            const Coord3f out = AXIS_UP * height + Coord3f{std::cos(radians), std::sin(radians), 0} *
                                                       std::sqrt(1 - height * height);
            const Turn turn =
                TurnBetween(AXIS_FORWARD, out + Coord3f{chance(0), chance(1), chance(2)} * 0.4f) *
                TurnAbout(AXIS_FORWARD, 3 * chance(3));
            // With fewer cards, each is larger.
            crown += FoliageCard(1.2f * radius * std::sqrt(20 / float(cardsPerClump)), radius)
                         .Turned(turn)
                         .Moved(middle + out * ((0.8f + 0.28f * chance(4)) * radius))
                         .Changed([&, middle = middle](MeshVertex& vertex) {
                             vertex.normal =
                                 MathNormalize(MathNormalize(vertex.position - middle) +
                                               MathNormalize(vertex.position - crownMiddle) * 0.7f);
                             vertex.uv.x = (vertex.uv.x + (height < -0.1f ? 1 : 0)) / 2;
                         });
        }
    return crown;
}

// Leaves on top are lighter.
CCanvas FoliagePaintSprays(const PaintColor& sunny, const PaintColor& shady, float leafSize, uint32_t side) {
    const int32_t leaves = MathRoundToInt(70 / (leafSize * leafSize));
    const Sdf leaf = SdfCircle({0.13f, 0}, 0.22f) & SdfCircle({-0.13f, 0}, 0.22f);
    CCanvas canvas({2 * side, side}, {2, 1});
    for (const auto& [cell, green] : {std::pair(0u, sunny), {1u, shady}}) {
        CBrush brush = canvas.Brush(cell);
        brush.Each([&, green = green](Coord2f, PaintTexel& texel) { texel.color = PaintLit(green, -0.3f); });
        for (int32_t i = 0; i < leaves; ++i) {
            const float inwards = float(i) / float(leaves), radians = 2.4f * float(i),
                        chance = NoiseHash(i, 0, cell);
            // Deep lobes stay visible in small mipmaps. A round outline would look like a ball.
            const float lobe = PaintMix(0.5f, 1.05f, 0.5f + 0.5f * std::cos(5 * radians + 3 * float(cell)));
            const Coord2f at = Coord2f{std::cos(radians), std::sin(radians)} *
                               ((0.65f + 0.15f * chance) * lobe * std::sqrt(1 - inwards));
            const Sdf placed = SdfPlaced(leaf, at, leafSize, radians + 1 + chance);
            // Most texels are far from the leaf, and needn't evaluate its shape.
            const auto near = [&](float grown) -> Sdf {
                return [&, grown](Coord2f point) {
                    return MathLengthSq(point - at) > 0.06f ? 1 : placed(point) - grown;
                };
            };
            brush.Mark(near(0.015f * leafSize), PaintLit(green, -0.45f))
                .Mark(near(0), PaintLit(green, 0.45f * inwards + 0.35f * NoiseHash(i, 1, cell) - 0.35f));
        }
    }
    return canvas;
}
