// Textures for water: ripples, the pattern of light, flickering noise, and foam.

#include "Base/Rtl/Random.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"

namespace {

// Has a whole number of crests in each direction, so it tiles.
struct Wave {
    Coord2f crests;
    float phase;  // in turns

    float GetSlope(Coord2f at, float later = 0) const {
        return std::cos(2 * MATH_PI * (MathDot(crests, at) + phase + later));
    }
};

// Distributes the wavelengths evenly.
TArray<Wave> MakeWaves(int count, float fewestCrests, float mostCrests) {
    CRandom random(5);
    TArray<Wave> waves;
    for (int i = 0; i < count; ++i) {
        const float crests = fewestCrests * std::pow(mostCrests / fewestCrests, float(i) / count);
        const float radians = 2 * MATH_PI * random.GetFloat();
        waves.Add({{MathRound(crests * std::cos(radians)), MathRound(crests * std::sin(radians))},
                   random.GetFloat()});
    }
    return waves;
}

// The slopes of waves. Each mipmap contains only the waves that it can represent.
ByteArray MakeRipples() {
    const TArray<Wave> waves = MakeWaves(90, 2, 44);
    CImage image(GR_FORMAT_VU88, {256, 256});
    for (uint32_t level = 0; level < image.GetLevels(); ++level) {
        const int32_t side = image.GetDims(level).x;
        TArray<Coord2f> heights;
        for (const Wave& wave : waves)
            heights.Add(MathNormalize(wave.crests) *
                        (9 * PaintStep(0.45f, 0.2f, MathLength(wave.crests) / side)));
        std::byte* next = image.GetBits(level).data();
        MapForEachCell({0, 0, side, side}, [&](Coord2i texel) {
            const Coord2f at = {(texel.x + 0.5f) / side, (texel.y + 0.5f) / side};
            Coord2f slope = {};
            for (size_t i = 0; i < waves.Count(); ++i) slope += heights[i] * waves[i].GetSlope(at);
            for (const float part : {slope.x, slope.y})
                *next++ = std::byte(std::clamp(MathRoundToInt(part), -127, 127));
        });
    }
    return *GrImageWriteMemory("dds", image);
}

Coord2f Bend(Coord2f at, Coord2i cells, Coord2f by) {
    return {at.x + by.x * NoiseSmooth(at, cells, 51), at.y + by.y * NoiseSmooth(at, cells, 52)};
}

ByteArray MakePattern() {
    CCanvas canvas({512, 512});
    canvas.Fill([](Coord2f at) {
        const float edge = NoiseStones(Bend(at, {24, 24}, {0.04f, 0.04f}), {22, 22}, 53).edge;
        const float light = std::exp(-edge * 7) * PaintStep(0.25f, 0.8f, NoiseLayered(at, {5, 5}, 54, 2));
        // These colours are visible where the water has no reflection.
        return PaintTexel{PaintMix(PaintRgb(0x3C84A4), PAINT_WHITE, std::min(1.3f * light, 1.0f)), light};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

// Noise around middle grey. The last layer continues with the first.
ByteArray MakeNoise(uint32_t layer) {
    const TArray<Wave> waves = MakeWaves(20, 3, 14);
    CCanvas canvas({64, 64});
    canvas.Fill([&](Coord2f at) {
        float grey = 0.5f;
        for (const Wave& wave : waves) grey += 0.05f * wave.GetSlope(at, float(layer) / WATER_NOISE_LAYERS);
        return PaintTexel{{grey, grey, grey}};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT1);
}

// The top is the front of the wave, and must be transparent. Behind the crest, the foam breaks up.
ByteArray MakeFoam() {
    CCanvas canvas({512, 128});
    canvas.Fill([](Coord2f at) {
        const float behind = at.y - 0.03f - 0.2f * NoiseLayered({at.x, 0}, {5, 1}, 61, 4);
        const Coord2f bent = Bend(at, {32, 8}, {0.02f, 0.08f});
        const float holes =
            0.65f * NoiseStones(bent, {22, 8}, 62).edge + 0.35f * NoiseStones(bent, {64, 18}, 63).edge;
        const float foam = std::exp(-behind * 4.5f) * (0.25f + 0.8f * NoiseSmooth(at, {9, 3}, 64));
        const float lace = PaintStep(-0.08f, 0.2f, foam - holes);
        return PaintTexel{PaintRgb(0xECF8FC), PaintStep(0, 0.035f, behind) * PaintStep(0.95f, 0.45f, at.y) *
                                                  (0.1f + 0.9f * lace)};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

}  // namespace

void SceneryListWaters(CCatalog& catalog) {
    catalog.Add(SCENERY_FILE_RIPPLES, "Scenery/Ripples", MakeRipples);
    catalog.Add(SCENERY_FILE_WATER_PATTERN, "Scenery/WaterPattern", MakePattern);
    catalog.Add(SCENERY_FILE_FOAM, "Scenery/Foam", MakeFoam);
    for (uint32_t i = 0; i < WATER_NOISE_LAYERS; ++i)
        catalog.Add(SCENERY_FILE_WATER_NOISE + i, StrPrintf("Scenery/WaterNoise%u", i),
                    [i] { return MakeNoise(i); });
}
