#include "Sandbox/Content/Sample/TextureMaterials.h"

#include <cmath>

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"
#include "Sandbox/Content/Paint/Noise.h"

constexpr Coord2u DIMS = {TEXTURE_CONTENT_SIDE, TEXTURE_CONTENT_SIDE};

CImage TextureDrawChecker() {
    CCanvas canvas(DIMS);
    canvas.Fill([](Coord2f at) {
        constexpr float SQUARES = 8;
        const Coord2f square = at * SQUARES;
        const bool light = (static_cast<int>(square.x) + static_cast<int>(square.y)) % 2 == 0;
        const auto edge = [](float v) { return 0.5f - std::abs(v - std::floor(v) - 0.5f); };
        const float inside = PaintStep(0.015f, 0.07f, std::min(edge(square.x), edge(square.y)));
        // Veins are contour lines of noise.
        const float vein = std::abs(NoiseLayered(at, {4, 4}, light ? 1 : 9) - 0.5f);
        const float veined = 1 - PaintStep(0, 0.05f, vein);
        const Coord3f marble = light ? PaintMix({0.88f, 0.85f, 0.78f}, {0.70f, 0.64f, 0.56f}, veined * 0.7f)
                                     : PaintMix({0.23f, 0.27f, 0.33f}, {0.45f, 0.50f, 0.56f}, veined * 0.6f);
        return PaintTexel{PaintMix({0.30f, 0.27f, 0.24f}, marble, inside), 1, inside * 0.2f};
    });
    return canvas.Finish();
}

CImage TextureDrawStone() {
    CCanvas canvas(DIMS);
    canvas.Fill([](Coord2f at) {
        const float bend = NoiseLayered(at, {8, 8}, 21) * 0.04f;
        const NoiseStone stone = NoiseStones(at + Coord2f{bend, bend}, {6, 6}, 30);
        const float inside = PaintStep(0.03f, 0.16f, stone.edge);
        const float grain = NoiseLayered(at, {16, 16}, 40);
        const Coord3f kind = PaintMix({0.52f, 0.50f, 0.47f}, {0.62f, 0.56f, 0.47f}, stone.id);
        const Coord3f surface = kind * (0.72f + 0.3f * grain + 0.14f * stone.id);
        const float moss = PaintStep(0.5f, 0.7f, NoiseLayered(at, {4, 4}, 50));
        const Coord3f joint = PaintMix({0.20f, 0.18f, 0.15f}, {0.24f, 0.31f, 0.12f}, moss);
        return PaintTexel{PaintMix(joint, surface, inside), 1,
                          inside * 0.35f + grain * 0.5f + stone.id * 0.1f};
    });
    return canvas.Finish();
}

CImage TextureDrawWood() {
    CCanvas canvas(DIMS);
    canvas.Fill([](Coord2f at) {
        constexpr int32_t PLANKS = 4;
        const float across = at.y * PLANKS;
        const auto plank = static_cast<int32_t>(across);
        const auto seed = static_cast<uint32_t>(60 + plank * 7);
        const float fraction = across - static_cast<float>(plank);
        float along = at.x + NoiseHash(plank, 0, 61);
        along -= std::floor(along);

        // Rings run along the plank, and bend around a knot.
        const Coord2f toKnot = {(along - 0.25f - 0.5f * NoiseHash(plank, 1, 61)) * 5, fraction - 0.5f};
        const float knot = std::exp(-MathDot(toKnot, toKnot) * 9);
        const float bend = NoiseLayered(at, {2, 12}, seed, 3);
        const float rings = 0.5f + 0.5f * std::sin((fraction * 5 + bend * 3 + knot * 2.2f) * 6.2832f);
        const float fibre = NoiseSmooth(at, {10, 160}, seed + 3);

        const float tone = 0.85f + 0.25f * NoiseHash(plank, 2, 61);
        Coord3f color =
            PaintMix({0.43f, 0.27f, 0.14f}, {0.66f, 0.45f, 0.25f}, rings * 0.6f + fibre * 0.4f) * tone;
        color = PaintMix(color, {0.22f, 0.12f, 0.06f}, PaintStep(0.6f, 1, knot));
        const float edge = std::min({fraction, 1 - fraction, along * 4, (1 - along) * 4});
        const float inside = PaintStep(0.01f, 0.05f, edge);
        return PaintTexel{PaintMix({0.12f, 0.07f, 0.04f}, color, inside), 1, inside * 0.25f + fibre * 0.08f};
    });
    return canvas.Finish();
}

CImage TextureDrawGrass() {
    CCanvas canvas(DIMS);
    canvas.Fill([](Coord2f at) {
        const float soil = NoiseLayered(at, {16, 16}, 70);
        return PaintTexel{PaintMix({0.10f, 0.13f, 0.05f}, {0.20f, 0.20f, 0.09f}, soil)};
    });
    // Later blades are higher and lighter.
    constexpr int BLADES = 7000;
    CRandom random(71);
    for (int i = 0; i < BLADES; ++i) {
        const float lit = static_cast<float>(i) / BLADES;
        const Coord2f root = {random.GetFloat() * TEXTURE_CONTENT_SIDE,
                              random.GetFloat() * TEXTURE_CONTENT_SIDE};
        const float dry = NoiseLayered(root * (1.0f / TEXTURE_CONTENT_SIDE), {4, 4}, 72);
        const Coord3f fresh =
            PaintMix({0.20f, 0.36f, 0.08f}, {0.42f, 0.44f, 0.16f}, PaintStep(0.4f, 0.75f, dry));
        const Coord3f color = fresh * (0.45f + 0.65f * lit + 0.3f * random.GetFloat());
        const float length = 9 + 9 * random.GetFloat();
        float angle = random.GetFloat() * 2 * MATH_PI;
        const float curl = (random.GetFloat() - 0.5f) * 0.12f;
        Coord2f tip = root;
        for (float grown = 0; grown < length; ++grown, angle += curl) {
            const float towardsTip = grown / length;
            const float width = 1.3f * (1 - towardsTip);
            for (float side = -width; side <= width; side += 0.7f) {
                const Coord2f at = tip + Coord2f{-std::sin(angle), std::cos(angle)} * side;
                PaintTexel& texel = canvas.At(MathFloorToInt(at.x), MathFloorToInt(at.y));
                texel.color = PaintMix(texel.color, color * (0.75f + 0.45f * towardsTip), 0.8f);
            }
            tip += {std::cos(angle), std::sin(angle)};
        }
    }
    return canvas.Finish();
}

CImage TextureDrawGlass() {
    CCanvas canvas(DIMS);
    canvas.Fill([](Coord2f at) {
        constexpr float PANES = 4;
        const Coord2f diamond = {(at.x + at.y) * PANES, (at.x - at.y) * PANES};
        const Coord2f pane = {std::floor(diamond.x), std::floor(diamond.y)};
        const Coord2f inPane = diamond - pane;
        const auto edge = [](float v) { return std::min(v, 1 - v); };
        const float distance = std::min(edge(inPane.x), edge(inPane.y));
        const float lead = 1 - PaintStep(0.035f, 0.06f, distance);

        // Joins the panes on both sides of the texture's edge.
        const auto column =
            static_cast<int32_t>(pane.x + pane.y + 4 * PANES) % static_cast<int32_t>(2 * PANES);
        const auto row = static_cast<int32_t>(pane.x - pane.y + 4 * PANES) % static_cast<int32_t>(2 * PANES);
        const float tint = NoiseHash(column, row, 80);
        const Coord3f glass = PaintMix({0.55f, 0.78f, 0.80f}, {0.70f, 0.86f, 0.68f}, tint);
        const float wave = NoiseLayered(at, {4, 4}, 81);
        const float shine =
            PaintStep(0.12f, 0.0f, std::abs(inPane.x + inPane.y * 0.2f - 0.35f - 0.2f * wave));
        const Coord3f color = PaintMix(glass * (0.8f + 0.3f * wave), {1, 1, 1}, shine * 0.7f);
        const float alpha = 0.28f + 0.12f * tint + 0.35f * shine;
        const float rounded = lead * (1 - distance * 12);
        return PaintTexel{PaintMix(color, {0.27f, 0.28f, 0.30f}, lead), PaintMix(alpha, 1, lead),
                          rounded * 0.5f};
    });
    return canvas.Finish();
}
