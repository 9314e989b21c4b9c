// The paper of books. Both halves of a spread are parts of one sheet, so there is no seam between them.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Paint/NoiseField.h"
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

constexpr Coord2f BOOK_SPREAD = {512, 450};
constexpr PaintColor SHEET = PaintRgb(0xEBDDBB), SHEET_AGED = PaintRgb(0xA97F45),
                     SHEET_INK = PaintRgb(0x5A3A1E);

float GetBell(float x) { return std::exp(-x * x); }

// Fibres, stains, and brown edges.
PaintTexel MakeSheet(Coord2f at, float edge) {
    const float cloud = NoiseFieldLayered(at * 0.011f, 11, 4), stain = NoiseFieldLayered(at * 0.03f, 12, 4);
    const float grain = NoiseFieldLayered(at * 0.75f, 13, 3),
                fibres = NoiseFieldLayered({at.x * 0.06f, at.y * 0.6f}, 14, 2) +
                         NoiseFieldLayered({at.x * 0.6f, at.y * 0.06f}, 15, 2);
    PaintTexel texel = {SHEET * (1 + 0.05f * cloud + 0.014f * grain + 0.007f * fibres), 1, 0.012f * grain};
    texel.Cover(SHEET_AGED, 0.5f * PaintStep(46, 0, edge + 16 * stain));
    texel.Cover(SHEET_AGED, 0.16f * PaintStep(0.25f, 0.6f, stain));
    return texel;
}

// A page is curved between its edge and the fold, which is dark.
float GetBulge(float fromFold) {
    return 0.2f * GetBell((fromFold - 84) / 46) - 0.66f * std::exp(-fromFold / 10) -
           0.3f * std::exp(-fromFold / 34) - 0.16f * PaintStep(170, 256, fromFold);
}

// `left` is the position of the page's beginning on the spread.
void PaintPage(CSkin& skin, float left) {
    skin.Each([=](Coord2f point, PaintTexel& texel) {
        const Coord2f at = {point.x + left, point.y};
        if (at.y > BOOK_SPREAD.y) return;
        const float side = std::min(at.x, BOOK_SPREAD.x - at.x),
                    edge = std::min({side, at.y, BOOK_SPREAD.y - at.y});
        // The edge isn't quite straight, and other pages are visible below it.
        const float worn = edge - 2.6f - 0.9f * NoiseFieldLayered(at * 0.05f, 15, 3);
        if (worn > 0) {
            texel = MakeSheet(at, edge);
            texel.color = PaintLit(texel.color, GetBulge(std::abs(at.x - BOOK_SPREAD.x / 2)));
            texel.color = texel.color * (0.72f + 0.28f * PaintStep(0, 1.6f, worn));
        } else {
            const float leaves = 0.5f + 0.5f * std::sin(edge * 5.2f);
            texel = {PaintMix(SHEET_AGED * 0.55f, SHEET * 0.78f, leaves), PaintStep(-0.2f, 0.9f, edge)};
        }
    });
}

// Printed ink, which keeps the paper's texture.
void Print(CSkin& skin, const Sdf& shape, float strength = 0.55f) { skin.Fill(shape, SHEET_INK, strength); }

// Eight tiles around a lozenge: the printers' mark.
Sdf MakeRosette(Coord2f middle, float radius) {
    Sdf rosette = SdfPlaced(SdfStar(8, 0.34f, 0.2f), middle, radius);
    for (int i = 0; i < 8; ++i) {
        const float turn = static_cast<float>(i) * MATH_PI / 4;
        const Coord2f way = {std::sin(turn), -std::cos(turn)};
        rosette = rosette | SkinLozenge(middle + way * (0.66f * radius), Coord2f{0.13f, 0.13f} * radius) |
                  SdfRing(middle + way * (0.66f * radius), 0.22f * radius, 0.012f * radius);
    }
    return rosette | SdfRing(middle, radius, 0.02f * radius) |
           SdfRing(middle, 0.93f * radius, 0.01f * radius);
}

}  // namespace

void PaintBookLeft(CCanvas& canvas) {
    CSkin skin(canvas);
    PaintPage(skin, 0);
}

void PaintBookLeftPlain(CCanvas& canvas) {
    CSkin skin(canvas);
    PaintPage(skin, 0);
    Print(skin, MakeRosette({134, 232}, 58), 0.2f);
}

void PaintBookRight(CCanvas& canvas) {
    CSkin skin(canvas);
    PaintPage(skin, BOOK_SPREAD.x / 2);
}

// The lower right corner of a page, curled up. Left pages use the mirror image.
void PaintBookCorner(CCanvas& canvas) {
    CSkin skin(canvas);
    constexpr float from = 30;  // where the crease begins, on both edges
    const float size = skin.GetSize().x;
    const Sdf below = SdfPolygon({{from, size}, {size, from}, {size, size}}),
              flap = SdfPolygon({{from, size}, {size, from}, {from + 7, from + 7}});
    // The next page is visible below, in the shadow.
    skin.Fill(below, SHEET * 0.62f).Shadow(flap, 11, 0.5f);
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const float cover = skin.Cover(flap(at));
        if (cover <= 0) return;
        // From 0 at the crease to 1 at the tip.
        const float rise = std::clamp((from + size - at.x - at.y) / (size - from - 14), 0.0f, 1.0f);
        PaintTexel leaf = MakeSheet(at, 60);
        leaf.color =
            PaintLit(leaf.color * 0.97f, 0.42f * std::sin(rise * 2.6f) - 0.3f * (1 - rise) * (1 - rise));
        texel.Cover(leaf.color, cover);
        texel.alpha = std::max(texel.alpha, cover);
    });
}

// The shading of a turning page with the fold on the left: a bright ridge, and then the dark bend.
void PaintBookShadow(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const float away = 1 - at.x, bend = PaintStep(0.6f, 1.05f, away), dark = 0.72f * bend * bend,
                    light = 0.2f * GetBell((away - 0.62f) / 0.16f) * (1 - dark), both = dark + light;
        return PaintTexel{PaintMix(SKIN_NIGHT, PAINT_LIGHT, both > 0 ? light / both : 0),
                          both * PaintStep(0, 0.3f, away)};
    });
}
// The turning page's shadow on the page below.
void PaintBookShadowBack(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const float away = 1 - at.x;
        return PaintTexel{SKIN_NIGHT, 0.62f * std::exp(-away * 5.5f) * PaintStep(1, 0.7f, away)};
    });
}

// The outline of a torn leaf, in the upper left 101 × 103 units.
void PaintBookMissing(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf leaf = SdfPolygon(
        {{24, 12}, {78, 12}, {78, 66}, {70, 74}, {62, 68}, {54, 80}, {44, 72}, {34, 84}, {24, 76}});
    skin.Fill(leaf, SHEET_INK, 0.1f);
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const float line = std::abs(leaf(at)) - 1.1f, dash = std::sin((at.x - at.y) * 0.85f);
        texel.Cover(SHEET_INK, 0.7f * skin.Cover(line) * PaintStep(-0.25f, 0.1f, dash));
        if (line < 0.5f) texel.alpha = std::max(texel.alpha, 0.7f * skin.Cover(line));
    });
}

// Parchment that has been folded twice and sealed.
void PaintBookLetter(CCanvas& canvas) {
    CSkin skin(canvas);
    constexpr Coord2f size = {400, 500};
    constexpr float folds[] = {166, 334};
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const float edge = std::min({at.x, at.y, size.x - at.x, size.y - at.y}),
                    worn = edge - 5 - 4 * NoiseFieldLayered(at * 0.028f, 21, 5, 0.6f);
        if (worn <= -1) return;
        texel = MakeSheet(at + Coord2f{900, 300}, 0.8f * edge);
        float light = 0.08f * NoiseFieldLayered(at * 0.008f, 22, 2);
        for (const float fold : folds) {
            const float away = at.y - fold - 1.5f * NoiseField(at * 0.02f, 23);
            light += 0.16f * GetBell((away + 5) / 5) - 0.3f * GetBell(away / 2.2f) -
                     0.07f * std::exp(-std::abs(away) / 30);
        }
        texel.color = PaintLit(texel.color, light) * (0.55f + 0.45f * PaintStep(-1, 5, worn));
        texel.alpha = PaintStep(-1, 0.4f, worn);
    });
    const Sdf rule = SdfLine({60, 62}, {166, 62}, 0.5f) | SdfLine({234, 62}, {340, 62}, 0.5f);
    Print(skin, MakeRosette({200, 54}, 23) | rule, 0.5f);

    constexpr Coord2f seal = {330, 452};
    const Sdf wax = [=](Coord2f at) {
        const Coord2f way = at - seal;
        return MathLength(way) - 24 - 2.2f * NoiseField(way * 0.12f, 24);
    };
    skin.Shadow(wax, 7, 0.55f).Emblem(wax, SkinTinted(SKIN_GARNET, 0.35f, 0.35f), 5);
    skin.Rim(SdfCircle(seal, 17), SkinTinted(SKIN_GARNET, 0.2f, 0.3f), 1.6f);
    skin.Emblem(SdfPlaced(SdfStar(8, 1, 0.5f), seal, 11), SkinTinted(SKIN_GARNET, 0.3f, 0.45f), 1.5f);
}

// The machine's paper, which comes from a roller on the left.
void PaintBookCipher(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Each([](Coord2f at, PaintTexel& texel) {
        if (at.y > BOOK_SPREAD.y) return;
        const float edge = std::min(at.y, BOOK_SPREAD.y - at.y), worn = edge - 3 - NoiseField(at * 0.06f, 31);
        texel = MakeSheet(at + Coord2f{200, 1300}, std::min(edge, 300 - at.x));
        const float roll = -0.75f * std::exp(-at.x / 10) + 0.16f * GetBell((at.x - 34) / 18) -
                           0.3f * PaintStep(226, 256, at.x);
        texel.color = PaintLit(texel.color, roll);
        texel.alpha = PaintStep(-0.5f, 0.6f, worn);
    });
    // Holes for the machine's pins.
    for (const float y : {9.0f, 441.0f})
        for (float x = 14; x < 250; x += 18) {
            const Sdf hole = SdfBox({x - 3, y - 2.4f, x + 3, y + 2.4f}, 1.5f);
            skin.Fill(hole, SKIN_NIGHT, 0.85f).Rim(SdfGrown(hole, 1), SkinTinted(SHEET_AGED), 1);
        }
}
