// Textures for the sky: ramps, clouds, sun and moon, and fireworks.

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/NoiseField.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Scenery/Cumulus.h"
#include "Sandbox/Content/Scenery/Moods.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"

namespace {

// Uncompressed, since compression would show bands in smooth colours.
template <class Painter>
ByteArray MakeSmooth(Coord2u dims, Painter&& paint) {
    CCanvas canvas(dims);
    canvas.Fill(paint);
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

// Calls paint(position from −1 to 1, distance from the centre). Fades out at the edge.
template <class Painter>
ByteArray MakeSprite(uint32_t side, Painter&& paint) {
    return MakeSmooth({side, side}, [&](Coord2f uv) {
        const Coord2f at = uv * 2 - Coord2f{1, 1};
        PaintTexel texel = paint(at, MathLength(at));
        texel.alpha = std::min(texel.alpha, 1.0f) * PaintStep(0.98f, 0.5f, MathLength(at));
        return texel;
    });
}

ByteArray MakeRamp(EMood mood) {
    return MakeSmooth(
        {256, 128}, [&](Coord2f uv) { return PaintTexel{MoodPaintSky(mood, SkyAngles(uv).GetDirection())}; });
}

ByteArray MakePanorama(Coord2u dims, const CumulusLight& light) {
    CCanvas canvas(dims);
    CumulusPaint(canvas, light);
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

// High streaks of cloud on a level sheet. They end below the top of the dome, whose few corners would distort
// them.
ByteArray MakeWisps(Coord2u dims, const PaintColor& color, float strength) {
    CCanvas canvas(dims);
    canvas.Fill([&](Coord2f uv) {
        const Coord3f direction = SkyAngles(uv).GetDirection();
        const float height = -direction.z,
                    shown = PaintStep(0.06f, 0.25f, height) * PaintStep(0.7f, 0.5f, height);
        const Coord2f at = Coord2f{direction.x, direction.y} * (1 / (height + 0.18f));
        const float patch =
            shown > 0 ? shown * PaintStep(-0.05f, 0.55f, NoiseFieldLayered(at * 0.8f, 21, 2)) : 0;
        if (patch <= 0) return PaintTexel{color, 0};
        const Coord2f bent = at + Coord2f{0, 0.3f} * NoiseFieldLayered(at * 0.9f, 22, 2);
        const float streak = NoiseFieldLayered({bent.x * 1.2f, bent.y * 7}, 23, 4, 0.65f);
        return PaintTexel{color, strength * patch * PaintStep(-0.3f, 0.8f, streak)};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

// Groups of small clouds. Fog removes their shading at a distance, so their shape is in the alpha.
ByteArray MakeCloudSheet() {
    constexpr int32_t side = 1024;
    CCanvas density({side, side}), canvas({side, side});
    density.Fill([](Coord2f at) {
        // Rotated and distorted, so that the noise's grid isn't visible.
        const Coord2f bent =
            at + Coord2f{NoiseSmooth(at, {31, 31}, 31), NoiseSmooth(at, {31, 31}, 32)} * 0.012f;
        const Coord2f skewed = {bent.x + bent.y, bent.y - bent.x + 1};
        const float flock = PaintStep(0.35f, 0.8f, NoiseLayered(bent, {5, 5}, 33, 2));
        return PaintTexel{{},
                          0.5f * NoiseLayered(skewed, {17, 17}, 34, 5) +
                              0.3f * NoiseLayered(bent, {40, 40}, 35, 4) + 0.3f * flock - 0.515f};
    });
    MapForEachCell({0, 0, side, side}, [&](Coord2i at) {
        const float here = std::max(density.At(at.x, at.y).alpha, 0.0f);
        float shadow = 0;
        for (const int32_t step : {3, 6, 10, 15})
            shadow += std::max(density.At(at.x - step, at.y).alpha, 0.0f);
        canvas.At(at.x, at.y) = {PaintMix(PaintRgb(0xFFFDF8), PaintRgb(0xC0CCE4), PaintStep(0.2f, 1, shadow)),
                                 PaintStep(0, 0.14f, here) * (1 - std::exp(-here * 14))};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

ByteArray MakeSun() {
    return MakeSprite(256, [](Coord2f, float distance) {
        const float halo = 1.3f * std::exp(-distance * 6) + 0.2f * (1 - distance);
        return PaintTexel{PaintMix(PAINT_WHITE, PaintRgb(0xFFF0C4), PaintStep(0.07f, 0.25f, distance)),
                          halo + PaintStep(0.11f, 0.08f, distance)};
    });
}

// A crescent, lit by the sun below the horizon.
ByteArray MakeMoon() {
    return MakeSprite(256, [](Coord2f at, float distance) {
        const float disc = PaintStep(0.25f, 0.235f, distance);
        const float lit = PaintStep(0.235f, 0.27f, MathLength(at - Coord2f{0.07f, -0.075f}));
        return PaintTexel{PaintRgb(0xFFF4DC), disc * (0.04f + lit) + 0.25f * std::exp(-distance * 3.5f)};
    });
}

ByteArray MakeStar() {
    return MakeSprite(128, [](Coord2f at, float distance) {
        const float rays = std::exp(-std::abs(at.x * at.y) * 220 - distance * 3);
        return PaintTexel{PAINT_WHITE, 2.2f * std::exp(-distance * 5) + 0.8f * rays};
    });
}

ByteArray MakeSpark() {
    return MakeSprite(64, [](Coord2f, float distance) {
        return PaintTexel{PAINT_WHITE,
                          2.5f * std::exp(-distance * distance * 30) + 0.45f * std::exp(-distance * 3.5f)};
    });
}

ByteArray MakeSmoke() {
    return MakeSprite(64, [](Coord2f at, float distance) {
        return PaintTexel{PaintRgb(0xC0B8D0), std::exp(-distance * distance * 5) *
                                                  (0.5f + 0.4f * NoiseFieldLayered(at * 2.5f, 41, 3))};
    });
}

}  // namespace

void SceneryListSkies(CCatalog& catalog) {
    for (uint32_t mood = 0; mood < MOODS; ++mood)
        catalog.Add(SCENERY_FILE_RAMPS + mood, StrPrintf("Scenery/Ramp%u", mood),
                    [=] { return MakeRamp(EMood(mood)); });
    catalog.Add(SCENERY_FILE_PANORAMA, "Scenery/Panorama", [] {
        return MakePanorama({4096, 512}, {MoodGetSun(), PaintRgb(0xFFFAEE), PaintRgb(0x8CA4CC),
                                          PaintRgb(0xFFFCF0), PaintRgb(0xD0E0EE)});
    });
    catalog.Add(SCENERY_FILE_PANORAMA_DUSK, "Scenery/PanoramaDusk", [] {
        return MakePanorama(
            {2048, 256},
            {{-1, 0, 0}, PaintRgb(0xD88C90), PaintRgb(0x40386C), PaintRgb(0xFFB070), PaintRgb(0x80648C)});
    });
    catalog.Add(SCENERY_FILE_WISPS, "Scenery/Wisps", [] {
        return MakeWisps({2048, 512}, PAINT_WHITE, 0.5f);
    });
    catalog.Add(SCENERY_FILE_WISPS_DUSK, "Scenery/WispsDusk", [] {
        return MakeWisps({1024, 256}, PaintRgb(0xF4949C), 0.45f);
    });
    catalog.Add(SCENERY_FILE_CLOUD_SHEET, "Scenery/CloudSheet", MakeCloudSheet);
    catalog.Add(SCENERY_FILE_SUN, "Scenery/Sun", MakeSun);
    catalog.Add(SCENERY_FILE_MOON, "Scenery/Moon", MakeMoon);
    catalog.Add(SCENERY_FILE_FIREWORKS_STAR, "Scenery/FireworksStar", MakeStar);
    catalog.Add(SCENERY_FILE_FIREWORKS_SPARK, "Scenery/FireworksSpark", MakeSpark);
    catalog.Add(SCENERY_FILE_FIREWORKS_SMOKE, "Scenery/FireworksSmoke", MakeSmoke);
}
