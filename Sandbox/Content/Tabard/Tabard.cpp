// The pictures for painting capes. A cape is rotated in its picture, with the neck at the right edge. All are
// in the colour that dyes start from.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Tabard/Emblems.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstComposite.h"
#include "Vq/Const/ConstTabard.h"

namespace {

constexpr PaintColor BASE = PaintRgb(CONST_COLOR_DYE_BASE);
constexpr Coord2u EMBLEM_DIMS = {128, 128};
// Shapes have x from −1 to 1 across the cape, and y from −2 at the neck to 2 at the hem.
constexpr float HEM = 2, PIXEL = 1 / 64.0f, EMBLEM_Y = -0.62f;

float Zigzag(float at, float period) { return std::abs(std::remainder(at, period)); }
float Stripes(float at, float period, float width) { return Zigzag(at, period) - width; }
float Inside(float distance) { return PaintStep(PIXEL, -PIXEL, distance); }

// How far each shape is cut off at the bottom, by the distance from its centre line.
constexpr float (*CUTS[GUILD_TABARD_SHAPES])(float x) = {
    [](float) { return 0.0f; },
    [](float x) { return 0.65f * x; },
    [](float x) { return 0.8f * (1 - x); },
    [](float x) { return 0.8f * (1 - std::sqrt(1 - 0.98f * x * x)); },
    [](float x) { return 1.3f * Zigzag(x, 2 / 3.0f); },
    [](float x) {
        return 0.25f - std::sqrt(std::max(0.0625f - std::pow(Zigzag(x - 0.25f, 0.5f), 2.0f), 0.0f));
    },
    [](float x) { return 0.42f * PaintStep(0.17f, 0.12f, Zigzag(x - 0.36f, 0.72f)); },
    [](float x) { return 1.5f * std::abs(x - 0.55f); },
    [](float x) { return 0.8f + 0.3f * x * x; },
};

float GetOutline(uint32_t shape, Coord2f at) {
    const float x = std::abs(at.x), cut = CUTS[shape](x);
    const float slope = std::min(std::abs(CUTS[shape](std::min(x + PIXEL, 1.0f)) - cut) / PIXEL, 2.0f);
    return (at.y - HEM - PIXEL + cut) / std::hypot(1.0f, slope);
}

// Negative inside the pattern.
float GetPattern(uint32_t pattern, Coord2f at) {
    const auto [x, y] = at;
    const float side = std::abs(x), out = std::hypot(x, y - EMBLEM_Y), turn = std::atan2(x, y - EMBLEM_Y);
    const float patterns[GUILD_TABARD_PATTERNS - 1] = {
        x,
        0.5f - y,
        side - 0.45f,
        0.62f - side,
        std::abs(side - 0.68f) - 0.09f,
        Stripes(x, 0.8f, 0.2f),
        Stripes(y, 0.8f, 0.2f),
        (x - y + EMBLEM_Y) * 0.7f,
        std::abs(x - y + EMBLEM_Y) * 0.7f - 0.4f,
        Stripes((x + y) * 0.7f, 0.6f, 0.15f),
        std::copysign(std::min(side, std::abs(y - EMBLEM_Y)), x * (y - EMBLEM_Y)),
        std::min(side, std::abs(y - EMBLEM_Y)) - 0.24f,
        std::abs(side - std::abs(y - EMBLEM_Y)) * 0.7f - 0.2f,
        (side - std::abs(y - EMBLEM_Y)) * 0.7f,
        (0.3f + side - y) * 0.7f,
        std::abs(y + side * 0.7f - 1) - 0.25f,
        std::max(Stripes(y + side * 0.7f, 0.5f, 0.12f), 0.6f - y - side * 0.7f),
        side - 0.3f * (1.5f - y),
        Stripes(x, 1, 0.25f) * Stripes(y, 1, 0.25f) * 8,
        Zigzag(x, 0.66f) + 0.6f * Zigzag(y, 1.1f) - 0.33f,
        std::hypot(Zigzag(x + 0.33f * std::round(y / 0.5f), 0.66f), Zigzag(y, 0.5f)) - 0.13f,
        0.6f + 0.14f * std::sin(9.4f * x) - y,
        Stripes(y + 0.1f * std::sin(9.4f * x), 0.6f, 0.13f),
        0.2f + 3 * Zigzag(x, 0.5f) - y,
        y + 1.3f + Zigzag(x, 0.5f),
        out - 0.86f,
        side + 0.7f * std::abs(y - EMBLEM_Y) - 1,
        Stripes(turn, MATH_PI / 6, MATH_PI / 24) * out,
        Stripes(out, 0.6f, 0.12f),
        std::min(Zigzag(y, 0.4f), Zigzag(x + 0.33f * std::floor(y / 0.4f), 0.66f)) - 0.035f,
        0.55f + 1.2f * Zigzag(y, 0.5f) - side,
    };
    return patterns[pattern - 1];
}

template <class Function>
ByteArray PaintCape(Function&& texelAt) {
    CCanvas canvas(ConstCompositeGetBlitDims(COMPOSITE_BLIT_CAPE));
    canvas.Brush().Each([&](Coord2f at, PaintTexel& texel) { texel = texelAt(Coord2f{at.y, -at.x}); });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

// Folds spread from the shoulders.
float GetFoldLight(Coord2f at) {
    const Coord3f along = {3.4f * at.x / (1 + 0.12f * at.y) + 9, 0.25f * at.y, 0};
    const float slope = NoiseSolid(along, 1, 1) - NoiseSolid(along + Coord3f{0.25f, 0, 0}, 1, 1);
    return (0.2f * PaintStep(0.02f, 0.16f, slope) - 0.3f * PaintStep(-0.02f, -0.17f, slope)) *
           PaintStep(-2.6f, 0, at.y);
}

ByteArray MakeCloth(uint32_t shape) {
    return PaintCape([=](Coord2f at) {
        return PaintTexel{BASE * (0.92f + 0.7f * GetFoldLight(at)), Inside(GetOutline(shape, at))};
    });
}

ByteArray MakeTrim(uint32_t shape) {
    constexpr float WIDTH = 0.13f;
    return PaintCape([=](Coord2f at) {
        const float outline = GetOutline(shape, at), within = std::min(-outline, 1 - std::abs(at.x));
        const float braid = 0.12f * std::sin(40 * (at.x + at.y));
        return PaintTexel{BASE * (1 + braid + 0.5f * GetFoldLight(at)),
                          Inside(outline) * Inside(within - WIDTH)};
    });
}

ByteArray MakePattern(uint32_t pattern) {
    return PaintCape([=](Coord2f at) { return PaintTexel{PAINT_WHITE, Inside(GetPattern(pattern, at))}; });
}

ByteArray MakeEmblem(uint32_t emblem) {
    constexpr float SIZE = 0.74f, RIM = 0.05f;
    const Sdf shape = EmblemGetShape(emblem - 1);
    CCanvas canvas(EMBLEM_DIMS);
    canvas.Brush().Each([&](Coord2f at, PaintTexel& texel) {
        const Coord2f upright = {at.y / SIZE, -at.x / SIZE};
        const float distance = MathLengthSq(upright) > 1.4f ? 1 : shape(upright) * SIZE;
        texel = {BASE * (1.05f - 0.1f * upright.y - 0.5f * PaintStep(-RIM, 0.02f, distance)),
                 Inside(distance - 0.01f)};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

}  // namespace

void TabardListFiles(CCatalog& catalog) {
    for (uint32_t i = 0; i < GUILD_TABARD_SHAPES; ++i) {
        catalog.Add(ConstGuildGetTabardShape(i).cloth, StrPrintf("Tabard/Cloth%u", i),
                    [i] { return MakeCloth(i); });
        catalog.Add(ConstGuildGetTabardShape(i).trim, StrPrintf("Tabard/Trim%u", i),
                    [i] { return MakeTrim(i); });
    }
    for (uint32_t i = 1; i < GUILD_TABARD_PATTERNS; ++i)
        catalog.Add(ConstGuildGetTabardPattern(i), StrPrintf("Tabard/Pattern%u", i),
                    [i] { return MakePattern(i); });
    for (uint32_t i = 1; i < GUILD_EMBLEMS; ++i)
        catalog.Add(ConstGuildGetEmblem(i), StrPrintf("Tabard/Emblem%u", i), [i] { return MakeEmblem(i); });
}
