#include "Sandbox/Content/Props/Stuff.h"

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Font/FontContent.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Props/Props.h"

namespace {

constexpr FileId PALETTE = PROP_TEXTURES + uint32_t{PATTERNS};
constexpr uint32_t PALETTE_ROWS = 32, PALETTE_WIDTH = 8;
constexpr uint32_t TINT_COLORS[TINTS] = {0xFFFFFF, 0xD0C4AC, 0xD0AC78, 0xD0A494, 0xA4B8C4, 0xB0A490, 0xB0A898,
                                         0x909090, 0x6C8440, 0xBCB8B0, 0xB87858, 0xBC6C4C, 0x985440, 0x66788E,
                                         0x5C948C, 0x74543C, 0x9C7448, 0x8C806C, 0xC8A860, 0x40424A, 0xE8B040,
                                         0xB83830, 0x3C64A8, 0x348480, 0x3878A0, 0x201A1A, 0x48784C, 0x6C9C3C,
                                         0x98B848, 0xD8A038, 0xFFB4C8};
static_assert(TINTS <= PALETTE_ROWS);
// Full sun doubles a pattern, and values above white would be lost before the palette darkens them. So
// patterns are stored darker, and the palette counts twice.
constexpr float PATTERN_GAIN = 0.56f, PALETTE_GAIN = 0.74f;
// Grey, so that it stays unchanged when a team's cloth is recoloured.
constexpr PaintColor TEAM_EMBLEM = PaintRgb(0xD0D0D0);

float Fraction(float value) { return value - std::floor(value); }
// From cool at 0 to warm at 1.
PaintColor Pale(float value, float warmth = 0.5f) {
    return PaintMix(PaintColor{0.93f, 0.98f, 1.05f}, PaintColor{1.06f, 0.99f, 0.88f}, warmth) * value;
}

// Rows of stones with different lengths, each with a lit upper edge and a shadow below.
PaintTexel PaintMasonry(Coord2f at) {
    constexpr int32_t COURSES = 11, STONES = 6;
    at += Coord2f{NoiseSmooth(at, {24, 24}, 1) - 0.5f, NoiseSmooth(at, {14, 20}, 2) - 0.5f} * 0.009f;
    const float rows = Fraction(at.y + 0.006f * std::sin(6 * MATH_PI * at.y)) * COURSES,
                down = Fraction(rows);
    const int32_t course = int32_t(rows);
    const float along = Fraction(at.x + 0.41f * float(course)) * STONES + 1;
    const auto getJoint = [&](int32_t i) {
        return float(i) + 0.6f * NoiseHash(i % STONES, course, 3) - 0.3f;
    };
    int32_t stone = int32_t(along) + 1;
    while (stone > 0 && getJoint(stone) > along) --stone;
    const float toSide = std::min(along - getJoint(stone), getJoint(stone + 1) - along) * COURSES / STONES;
    const float edge =
        0.2f - std::hypot(std::max(0.2f - toSide, 0.0f), std::max(0.2f - std::min(down, 1 - down), 0.0f));
    const float rim = PaintStep(0.2f, 0.04f, edge) * (down < 0.4f ? 0.09f : -0.13f);
    const float tone =
        0.56f + 0.2f * NoiseHash(stone % STONES, course, 4) + 0.26f * NoiseLayered(at, {20, 26}, 5, 4) + rim;
    const float stains = 0.88f + 0.24f * NoiseLayered(at, {7, 2}, 6, 3);
    return {PaintMix(Pale(0.46f, 0.7f), Pale(tone, NoiseHash(stone % STONES, course, 7)),
                     PaintStep(0.01f, 0.06f, edge)) *
            stains};
}

// Tiles with round ends, each in the shadow of the row above.
PaintTexel PaintTiles(Coord2f at) {
    constexpr int32_t ROWS = 10, COLUMNS = 12;
    for (int32_t row = MathFloorToInt(at.y * ROWS) - 1;; ++row) {
        const int32_t wrapped = (row + ROWS) % ROWS;
        const float across = at.x * COLUMNS + 0.5f * float(wrapped % 2), side = 2 * Fraction(across) - 1;
        const auto chance = [&](uint32_t what) {
            return NoiseHash(int32_t(across) % COLUMNS, wrapped, what);
        };
        const float down = at.y * ROWS - float(row),
                    end = 1.3f + 0.1f * chance(1) - 0.36f * side * side * std::abs(side);
        if (down > end) continue;
        const float light = PaintMix(0.45f, 1, PaintStep(0.05f, 0.85f, down)) *
                            PaintMix(1, 0.62f, PaintStep(0.8f, 1, std::abs(side)));
        const float tone = 0.6f + 0.24f * chance(2) + 0.28f * NoiseLayered(at, {4, 4}, 3, 5) +
                           0.1f * PaintStep(end - 0.15f, end, down);
        return {Pale(light * tone, chance(4))};
    }
}

PaintTexel PaintPlanks(Coord2f at) {
    constexpr int32_t PLANKS = 8;
    const int32_t plank = int32_t(at.x * PLANKS);
    const float grain =
        NoiseLayered({at.x + 0.012f * NoiseSmooth(at, {8, 5}, 1), at.y}, {56, 3}, 2 + plank, 3);
    const float joint = PaintStep(0.42f, 0.5f, std::abs(Fraction(at.x * PLANKS) - 0.5f));
    return {Pale((0.55f + 0.14f * NoiseHash(plank, 0, 3) + 0.42f * grain) * (1 - 0.55f * joint),
                 NoiseHash(plank, 0, 4))};
}

PaintTexel PaintPlain(Coord2f at) {
    return {Pale(0.7f + 0.2f * NoiseLayered(at, {5, 4}, 1) + 0.07f * NoiseLayered(at, {40, 40}, 2, 2),
                 NoiseLayered(at, {3, 3}, 3, 3))};
}

PaintTexel PaintRock(Coord2f at) {
    const float rough = NoiseLayered(at, {5, 7}, 1, 6);
    const NoiseStone slab = NoiseStones(at + Coord2f{0.1f, 0.1f} * rough, {3, 5}, 2);
    const float crack = PaintStep(0.05f, 0, slab.edge) * PaintStep(0.4f, 0.6f, NoiseSmooth(at, {4, 4}, 3));
    return {
        Pale(0.45f + 0.4f * rough + 0.12f * slab.id + 0.2f * NoiseLayered(at, {30, 30}, 5, 2) - 0.3f * crack,
             NoiseLayered(at, {4, 4}, 4, 3))};
}

PaintTexel PaintBark(Coord2f at) {
    const float furrow = NoiseStones(at + Coord2f{0.05f * NoiseSmooth(at, {6, 8}, 1), 0}, {12, 3}, 2).edge;
    return {Pale(0.36f + 0.3f * PaintStep(0, 0.3f, furrow) + 0.3f * NoiseLayered(at, {20, 8}, 3, 3))};
}

PaintTexel PaintBirch(Coord2f at) {
    return {Pale((0.75f + 0.2f * NoiseLayered(at, {4, 30}, 1, 2)) *
                 PaintMix(1, 0.25f, PaintStep(0.6f, 0.68f, NoiseLayered(at, {6, 16}, 2, 3))))};
}

PaintTexel PaintStraw(Coord2f at) {
    const float stalks = NoiseLayered(at, {70, 5}, 1, 2),
                layer = Fraction(4 * at.y + 0.5f * NoiseLayered(at, {30, 2}, 2, 2));
    return {Pale((0.5f + 0.5f * stalks + 0.15f * NoiseLayered(at, {4, 4}, 3, 3)) *
                 PaintMix(0.72f, 1, PaintStep(0, 0.6f, layer)))};
}

// Diamonds in lead that reflect the sky, some of them stained.
PaintTexel PaintGlass(Coord2f at) {
    const Coord2f pane = {3 * at.x + 3 * at.y, 3 * at.x - 3 * at.y + 3};
    const float chance = NoiseHash(int32_t(pane.x), int32_t(pane.y), 4);
    const float lead = PaintStep(
        0.4f, 0.47f, std::max(std::abs(Fraction(pane.x) - 0.5f), std::abs(Fraction(pane.y) - 0.5f)));
    const PaintColor glass =
        chance > 0.86f ? PaintRgb(0xD09838)
                       : PaintMix(PaintRgb(0x203448), PaintRgb(0x78A8C0), 0.55f * at.y + 0.4f * chance);
    return {PaintMix(glass, PaintRgb(0x282428), lead)};
}

// A sun in a wreath of petals and a border of waves.
PaintColor GetMosaicColor(float radius, float turns) {
    constexpr PaintColor IVORY = PaintRgb(0xC4B89C), DEEP = PaintRgb(0x284878), SEA = PaintRgb(0x3C8488),
                         CLAY = PaintRgb(0xA05034), AMBER = PaintRgb(0xD09C3C);
    const auto zigzag = [&](float count) { return std::abs(2 * Fraction(turns * count) - 1); };
    if (radius > 0.95f) return PaintRgb(0x68625C);
    if (radius > 0.92f) return IVORY;
    if (radius > 0.8f) return radius < 0.8f + 0.12f * zigzag(24) ? CLAY : IVORY;
    if (radius > 0.76f) return DEEP;
    if (radius < 0.17f) return radius > 0.14f ? CLAY : AMBER;
    if (radius < 0.22f + 0.26f * zigzag(12)) return AMBER;
    const float petal = 0.52f + 0.21f * std::sqrt(1 - zigzag(12) * zigzag(12));
    return radius < petal - 0.11f ? DEEP : radius < petal ? SEA : IVORY;
}

// The mosaic's stones are arranged in rings.
PaintTexel PaintMosaic(Coord2f at) {
    constexpr float RINGS = 44;
    at = at * 2 - Coord2f{1, 1};
    const float rings = MathLength(at) * RINGS, ring = std::floor(rings),
                count = 24 * std::ceil((ring + 1) / 4);
    const float round = (std::atan2(at.y, at.x) / (2 * MATH_PI) + 0.5f) * count, stone = std::floor(round);
    const float grout =
        PaintStep(0.33f, 0.5f, std::max(std::abs(Fraction(rings) - 0.5f), std::abs(Fraction(round) - 0.5f)));
    const PaintColor color = GetMosaicColor((ring + 0.5f) / RINGS, (stone + 0.5f) / count);
    return {PaintMix(color * (0.8f + 0.28f * NoiseHash(int32_t(ring), int32_t(stone), 1)), PaintRgb(0x585044),
                     0.6f * grout)};
}

// Only visits pixels near the leaf, since there are hundreds of leaves.
void DrawLeaf(CCanvas& canvas, Coord2f stem, float radians, Coord2f size, const PaintColor& color) {
    const Coord2f along = {std::cos(radians), std::sin(radians)}, middle = stem + along * (size.x / 2);
    const int32_t reach = int32_t(size.x / 2) + 2;
    for (int32_t y = int32_t(middle.y) - reach; y <= int32_t(middle.y) + reach; ++y)
        for (int32_t x = int32_t(middle.x) - reach; x <= int32_t(middle.x) + reach; ++x) {
            const Coord2f from = Coord2f{float(x), float(y)} - stem;
            const float way = MathDot(from, along) / size.x, aside = MathCross(along, from);
            if (std::abs(aside) < 2 * size.y * way * (1 - way))
                canvas.At(x, y) = {color * (0.8f + 0.22f * way + (aside > 0 ? 0.05f : -0.04f))};
        }
}

// Calls draw(place, radians, light, warmth) for each leaf, from the outermost inwards.
template <class Draw>
void ForSpray(Coord2f middle, int32_t count, float leafLength, Draw&& draw) {
    for (int32_t i = 0; i < count; ++i) {
        const auto chance = [&](int32_t what) { return NoiseHash(i, what, count); };
        const float inwards = float(i) / float(count), radians = 2.4f * float(i);
        const float reach = (122 - leafLength) * std::sqrt(1 - inwards) *
                            (0.72f + 0.16f * std::sin(5 * radians) + 0.12f * chance(0));
        draw(middle + Coord2f{std::cos(radians), std::sin(radians)} * reach, radians + 2 * chance(1) - 1,
             0.6f + 0.12f * inwards + 0.45f * chance(2), 2 * chance(3) - 0.5f);
    }
}

void DrawSpray(CCanvas& canvas, Coord2f middle, int32_t count, Coord2f leafSize) {
    ForSpray(middle, count, leafSize.x, [&](Coord2f stem, float radians, float light, float warmth) {
        DrawLeaf(canvas, stem, radians, leafSize, Pale(light, warmth));
    });
}

// Blossoms of five petals, each before a shadow of its own.
void DrawBlossoms(CCanvas& canvas, Coord2f middle) {
    ForSpray(middle, 190, 12, [&](Coord2f stem, float radians, float light, float warmth) {
        const PaintColor color = Pale(0.5f + light, PaintMix(0.5f, warmth, 0.25f));
        for (const bool isShadow : {true, false})
            for (float petal = 0; petal < 5; ++petal)
                DrawLeaf(canvas, stem, radians + petal * 2 * MATH_PI / 5,
                         isShadow ? Coord2f{12, 9.5f} : Coord2f{11, 8}, isShadow ? color * 0.84f : color);
    });
}

// Grows downwards from the top of its cell.
void DrawBough(CCanvas& canvas, float x) {
    constexpr int32_t TWIGS = 44, NEEDLES = 26;
    for (int32_t twig = TWIGS; twig--;) {
        const float down = float(twig) / TWIGS,
                    radians = MATH_PI / 2 + (twig % 2 ? 1 : -1) * (0.95f - 0.55f * down);
        const float length =
            (25 + 105 * PaintStep(-0.25f, 0.3f, down) * (1 - down)) * (0.8f + 0.3f * NoiseHash(twig, 0, 1));
        for (int32_t i = 0; i < NEEDLES; ++i) {
            const float out = float(i) / NEEDLES;
            DrawLeaf(
                canvas,
                Coord2f{x, 6 + 205 * down} + Coord2f{std::cos(radians), std::sin(radians)} * (length * out),
                radians + (i % 2 ? 0.6f : -0.6f), {17, 5},
                Pale(0.55f + 0.35f * out + 0.15f * NoiseHash(twig, i, 2), out));
        }
    }
}

CCanvas PaintLeaves() {
    constexpr uint32_t CELL = 256;
    const auto getMiddle = [](EPropLeaves kind) { return Coord2f{float(kind) + 0.5f, 0.5f} * float(CELL); };
    CCanvas canvas({LEAVES_KINDS * CELL, CELL});
    canvas.Fill([](Coord2f) { return PaintTexel{Pale(0.66f), 0}; });
    DrawSpray(canvas, getMiddle(LEAVES_BROAD), 165, {25, 15.5f});
    DrawSpray(canvas, getMiddle(LEAVES_SMALL), 170, {21, 13});
    DrawBough(canvas, getMiddle(LEAVES_NEEDLES).x);
    DrawBlossoms(canvas, getMiddle(LEAVES_BLOSSOM));
    return canvas;
}

constexpr struct {
    const char* name;
    PaintTexel (*paint)(Coord2f at);
    uint32_t side;
    float period;
} PATTERN_ROWS[PATTERNS] = {{"Masonry", PaintMasonry, 512, 230},
                            {"Tiles", PaintTiles, 256, 190},
                            {"Planks", PaintPlanks, 256, 8 * PATTERN_PLANK_WIDTH},
                            {"Plain", PaintPlain, 256, 200},
                            {"Rock", PaintRock, 256, 190},
                            {"Bark", PaintBark, 128, 90},
                            {"Birch", PaintBirch, 128, 90},
                            {"Straw", PaintStraw, 256, 170},
                            {"Glass", PaintGlass, 64, 0},
                            {"Mosaic", PaintMosaic, 1024, 0},
                            {"Leaves", nullptr, 0, 0}};

ByteArray MakePattern(EPropPattern pattern) {
    const auto& row = PATTERN_ROWS[pattern];
    CCanvas canvas = row.paint ? CCanvas({row.side, row.side}) : PaintLeaves();
    if (row.paint) canvas.Fill(row.paint);
    canvas.Brush().Each([](Coord2f, PaintTexel& texel) { texel.color *= PATTERN_GAIN; });
    return row.paint ? TextureFileMake(canvas.Finish(), GR_FORMAT_DXT1)
                     : TextureFileMakeCutOut(canvas.Finish(), GR_FORMAT_DXT5, LEAVES_KINDS);
}

// Rows are as high as the palette is wide, so that no mipmap in use mixes them.
ByteArray MakePalette() {
    constexpr PaintColor DARKEST = {0.44f, 0.41f, 0.44f};
    CCanvas canvas({PALETTE_WIDTH, PALETTE_WIDTH * PALETTE_ROWS});
    canvas.Fill([&](Coord2f at) {
        const PaintColor tint =
            PaintRgb(TINT_COLORS[std::min<size_t>(size_t(at.y * PALETTE_ROWS), TINTS - 1)]);
        const PaintColor light = PaintMix(DARKEST, PAINT_WHITE, at.x) * PALETTE_GAIN;
        return PaintTexel{{tint.x * light.x, tint.y * light.y, tint.z * light.z}};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

// A bell between two stripes.
ByteArray MakeCloth(uint32_t field, const PaintColor& emblem) {
    CCanvas canvas({128, 256});
    canvas.Fill([&](Coord2f at) {
        return PaintTexel{PaintRgb(field) * (0.6f + 0.2f * NoiseLayered(at, {6, 3}, 1))};
    });
    const Sdf bell =
        SdfCircle({0, -0.5f}, 0.34f) |
        SdfPolygon({{-0.34f, -0.5f}, {0.34f, -0.5f}, {0.4f, 0}, {0.6f, 0.22f}, {-0.6f, 0.22f}, {-0.4f, 0}}) |
        SdfCircle({0, 0.32f}, 0.12f) | SdfRing({0, -0.92f}, 0.1f, 0.04f);
    canvas.Brush()
        .Mark(SdfBox({-1, -1.7f, 1, -1.5f}) | SdfBox({-1, 0.9f, 1, 1.1f}), emblem)
        .Draw(bell, emblem, 0.04f);
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT1);
}

// Dark letters on the cream boards of signposts.
ByteArray MakeSignWords() {
    constexpr std::u16string_view WORDS[] = {u"KILNFORD", u"TESSEL", u"ROTUNDA"};
    constexpr PaintColor INK = PaintRgb(0x2A1E18);
    constexpr float ROW = 2 / PROP_SIGN_ROWS, LETTERS = 0.31f;
    CCanvas canvas({512, 512});
    canvas.Fill([](Coord2f at) {
        return PaintTexel{PaintRgb(TINT_COLORS[TINT_CREAM]) * (0.85f + 0.15f * NoiseLayered(at, {4, 24}, 3))};
    });
    for (float baseline = ROW / 2 + LETTERS / 3 - 1; const std::u16string_view word : WORDS) {
        canvas.Brush().Mark(SdfPlaced(FontContentLetter(word, FONT_FACE_SERIF), {0, baseline}, LETTERS), INK);
        baseline += ROW;
    }
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT1);
}

}  // namespace

float StuffGetPeriod(EPropPattern pattern) { return PATTERN_ROWS[pattern].period; }

ModelLook StuffGetLook(EPropPattern pattern) {
    ModelLook look =
        (pattern == PATTERN_LEAVES ? LookCutOut : LookPainted)(PROP_TEXTURES + uint32_t{pattern});
    look.layers.Add(
        {.texture = PALETTE, .op = GR_TEXOP_MODULATE_2X, .flags = GR_TEXFLAG_CLAMP, .texArray = 1});
    return look;
}

Coord2f StuffGetPaletteUv(float tint, float light) { return {light, (tint + 0.5f) / PALETTE_ROWS}; }

void StuffListFiles(CCatalog& catalog) {
    for (uint8_t i = 0; i < PATTERNS; ++i)
        catalog.Add(PROP_TEXTURES + i, StrPrintf("Props/%sPattern", PATTERN_ROWS[i].name),
                    [i] { return MakePattern(EPropPattern(i)); });
    catalog.Add(PALETTE, "Props/Palette", MakePalette);
    catalog.Add(PROP_SIGN_WORDS, "Props/SignWords", MakeSignWords);
    catalog.Add(PROP_CLOTH_TOWN, "Props/TownCloth",
                [] { return MakeCloth(TINT_COLORS[TINT_TEAL], PAINT_BRASS); });
    catalog.Add(PROP_CLOTH_RED, "Props/RedCloth",
                [] { return MakeCloth(TINT_COLORS[TINT_RED], TEAM_EMBLEM); });
    catalog.Add(PROP_CLOTH_BLUE, "Props/BlueCloth",
                [] { return MakeCloth(TINT_COLORS[TINT_BLUE], TEAM_EMBLEM); });
}
