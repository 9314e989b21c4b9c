// The scenes behind the store's pages: mosaics whose rings of tiles rotate slowly in the air. They add light
// to the store's colour, so they fit any colour. The tiles get sparser towards the edge.
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Skin/Skin.h"
#include "Vq/Ui/Store/Art/Assets.h"

namespace {

enum EGlaze : uint32_t { GOLD, IVORY, TURQUOISE, LAPIS, GARNET, AMETHYST, JADE, AMBER, GLAZES };
constexpr uint32_t SHADES = PICTURE_STORE_SCENE_TILES.cells.y;
constexpr float TURN = 2 * MATH_PI;

// A tile's glaze, by its relative distance from the centre and its angle.
using Pattern = std::function<EGlaze(float out, float radians)>;

// The camera is at x = −60, and looks along +x.
Mesh MakeTile(float depth, float radius, float radians, Coord2f size, EGlaze glaze, uint32_t shade) {
    const Coord3f outwards = {0, std::cos(radians), std::sin(radians)}, along = {0, -outwards.z, outwards.y};
    const Coord2f cell = {1 / float(GLAZES), 1.0f / SHADES};
    const Coord2f corner = {cell.x * float(glaze), cell.y * float(shade)};
    return ShapeSurface({1, 1},
                        [&](Coord2f at) {
                            return AXIS_X * depth + outwards * (radius + (at.y - 0.5f) * size.y) +
                                   along * ((at.x - 0.5f) * size.x);
                        })
        .Mapped(RectF::At(corner, cell));
}

// Rings up to the medallion's edge keep their pattern. The loose ones beyond it rotate at different speeds.
ByteArray MakeScene(const Pattern& pattern) {
    constexpr int32_t RINGS = 40, MEDALLION = 21, LOOSE_BANDS = 3;
    constexpr float TILE = 1.55f, SECONDS = 480;
    ModelDesc scene = {.sequences = {{.seconds = SECONDS}}};
    for (uint32_t bone = 1; bone <= 1 + LOOSE_BANDS; ++bone) {
        const float turns = bone % 2 ? 1 : -1;
        scene.bones.Add({.parent = 0});
        scene.sequences[0].motions.Add({bone, ModelKeysOf(SECONDS, 24, [=](float phase) {
                                            return TurnAbout(AXIS_X, TURN * turns * phase);
                                        })});
    }
    Mesh tiles;
    for (int32_t ring = 1; ring <= RINGS; ++ring) {
        const int32_t count = std::max(ring * 6 / 8, 1) * 8;
        const float radius = TILE * float(ring), loose = float(ring - MEDALLION) / (RINGS - MEDALLION);
        const uint32_t bone = loose <= 0 ? 1 : 2 + uint32_t(loose * (LOOSE_BANDS - 0.01f));
        for (int32_t i = 0; i < count; ++i) {
            if (loose > 0 && NoiseHash(ring, i, 1) > 0.08f + 0.5f * PaintStep(0.6f, 0, loose)) continue;
            const float radians = TURN * float(i) / float(count);
            const auto shade = uint32_t((loose > 0 ? 2 : 0) + 1.99f * NoiseHash(ring, i, 2));
            tiles += MakeTile(0, radius, radians, {TURN * radius / float(count), TILE},
                              pattern(float(ring) / MEDALLION, radians), shade)
                         .OnBones({bone});
        }
    }
    scene.meshes.Add({tiles, LookGlow(PICTURE_STORE_SCENE_TILES.fileId)});
    return ModelWrite(scene);
}

// From 1 on each of `count` spokes to 0 between them.
float Spokes(float radians, float count) {
    return std::abs(std::remainder(radians * count / TURN - 0.5f, 1.0f)) * 2;
}
bool IsBorder(float out) { return out > 0.93f && out <= 1; }

}  // namespace

// A column for each glaze, from bright to dim. The dark edges form the joints.
void PaintStoreSceneTiles(CCanvas& canvas) {
    const PaintColor colors[GLAZES] = {SKIN_GOLD.middle, SKIN_IVORY * 0.8f,  SKIN_TURQUOISE,
                                       SKIN_LAPIS,       SKIN_GARNET * 0.8f, SKIN_AMETHYST * 0.8f,
                                       SKIN_JADE,        SKIN_AMBER * 0.8f};
    constexpr float brightness[SHADES] = {0.85f, 0.65f, 0.45f, 0.25f};
    for (uint32_t cell = 0; cell < GLAZES * SHADES; ++cell) {
        CSkin skin(canvas, cell);
        const Sdf tile = SkinCutBox(skin.Inside(2), 3);
        skin.Each([&](Coord2f at, PaintTexel& texel) {
            const float light =
                brightness[cell / GLAZES] * (1.1f - at.y / 100) * PaintStep(0, -2.5f, tile(at));
            texel = {colors[cell % GLAZES] * light};
        });
    }
}

ByteArray MakeStoreRose() {
    return MakeScene([](float out, float radians) {
        const float petal = std::sqrt(std::abs(std::cos(4 * radians)));
        if (out < 0.16f || IsBorder(out)) return GOLD;
        if (out < 0.2f + 0.25f * petal) return AMBER;
        if (out < 0.42f + 0.36f * petal) return TURQUOISE;
        return out < 0.5f + 0.36f * petal ? IVORY : LAPIS;
    });
}

ByteArray MakeStoreWaves() {
    return MakeScene([](float out, float radians) {
        constexpr EGlaze waves[] = {IVORY, TURQUOISE, TURQUOISE, LAPIS};
        if (out < 0.2f || IsBorder(out)) return GOLD;
        return waves[uint32_t(out * 14 + 1.6f * out * std::abs(std::sin(5 * radians))) % std::size(waves)];
    });
}

ByteArray MakeStoreWhirl() {
    return MakeScene([](float out, float radians) {
        constexpr EGlaze arms[] = {GOLD, GARNET, GARNET, AMETHYST, LAPIS, AMETHYST};
        if (IsBorder(out)) return AMBER;
        return arms[uint32_t(radians * 18 / TURN + 16 * std::sqrt(out)) % std::size(arms)];
    });
}

ByteArray MakeStoreStar() {
    return MakeScene([](float out, float radians) {
        if (out < 0.12f || IsBorder(out)) return IVORY;
        if (out < 0.24f + 0.68f * std::pow(Spokes(radians, 4), 3.0f)) return GOLD;
        if (out < 0.3f + 0.45f * std::pow(Spokes(radians + TURN / 8, 4), 2.0f)) return TURQUOISE;
        return out > 0.55f && out < 0.66f ? AMETHYST : LAPIS;
    });
}

ByteArray MakeStoreGarland() {
    return MakeScene([](float out, float radians) {
        if (out < 0.14f + 0.14f * Spokes(radians, 8) || IsBorder(out)) return GOLD;
        const float leaf = std::abs(out - 0.64f) / 0.26f + 1 - Spokes(radians, 12);
        if (leaf < 0.4f) return IVORY;
        return leaf < 1 ? JADE : out < 0.45f ? TURQUOISE : LAPIS;
    });
}
