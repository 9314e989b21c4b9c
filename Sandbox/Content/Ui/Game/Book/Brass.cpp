// Small parts of books: leather tabs, brass buttons, a scroll bar, and the collection's tray.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Paint/NoiseField.h"
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

constexpr PaintColor TAB_LEATHER = PaintRgb(0x7C2F26), TRAY_WOOD = PaintRgb(0x6A4426);
constexpr PaintColor BUTTON_INK = PaintRgb(0x4A2E18);

// A leather ribbon that comes out between the pages at its left.
Sdf MakeTab() { return SdfPolygon({{0, 7}, {50, 7}, {58, 18}, {50, 29}, {0, 29}}); }

void PaintTab(CCanvas& canvas, const Sdf& sign, bool isMirrored) {
    for (uint32_t cell = 0; cell < 3; ++cell) {
        const bool isLit = cell == SKIN_HOVERED, isPressed = cell == SKIN_PRESSED;
        CSkin skin(canvas, cell);
        const float width = skin.GetSize().x;
        const auto place = [=](Sdf shape) -> Sdf {
            if (!isMirrored) return shape;
            return [=](Coord2f at) { return shape({width - at.x, at.y}); };
        };
        const Sdf tab = place(MakeTab()), stitches = place(SdfGrown(MakeTab(), -3.5f));
        skin.Shadow(tab, 4, 0.6f)
            .Enamel(tab,
                    TAB_LEATHER * (isLit       ? 1.35f
                                   : isPressed ? 0.75f
                                               : 1),
                    isPressed);
        skin.Each([&](Coord2f at, PaintTexel& texel) {
            if (tab(at) > 0) return;
            texel.color = texel.color * (1 + 0.16f * NoiseFieldLayered(at * 0.35f, 41, 3));
            const float thread =
                skin.Cover(std::abs(stitches(at)) - 0.5f) * PaintStep(-0.2f, 0.2f, std::sin(at.x * 1.7f));
            texel.Cover(SKIN_BRASS.light, 0.75f * thread);
        });
        const Coord2f middle = {isMirrored ? width - 34 : 34, 18};
        skin.Emblem(SdfPlaced(sign, middle, 6), isLit ? SKIN_GOLD : isPressed ? SKIN_BRONZE : SKIN_BRASS, 1);
    }
}

// Signs reach from −1 to 1.
Sdf MakeLeaf() {
    return SdfPolygon({{-0.62f, -0.9f}, {0.3f, -0.9f}, {0.66f, -0.5f}, {0.66f, 0.9f}, {-0.62f, 0.9f}});
}
Sdf MakeLines() {
    return SdfLine({-0.8f, -0.62f}, {0.8f, -0.62f}, 0.13f) | SdfLine({-0.8f, 0}, {0.8f, 0}, 0.13f) |
           SdfLine({-0.8f, 0.62f}, {0.8f, 0.62f}, 0.13f);
}
Sdf MakeLens() {
    return SdfRing({-0.18f, -0.18f}, 0.5f, 0.13f) | SdfLine({0.22f, 0.22f}, {0.78f, 0.78f}, 0.17f);
}
Sdf MakeHand() {
    return SdfBox({-0.45f, -0.05f, 0.55f, 0.85f}, 0.25f) | SdfLine({-0.32f, -0.75f}, {-0.32f, 0.2f}, 0.14f) |
           SdfLine({0, -0.4f}, {0, 0.2f}, 0.14f) | SdfLine({0.32f, -0.35f}, {0.32f, 0.2f}, 0.14f);
}
Sdf MakeLeafGoingIn() {
    return (SdfOutline(MakeLeaf(), 0.1f) - SdfBox({-0.36f, -1.1f, 0.36f, -0.5f})) |
           SdfLine({0, -1}, {0, 0.15f}, 0.14f) | SdfPolygon({{-0.4f, -0.02f}, {0.4f, -0.02f}, {0, 0.5f}});
}

// Planks that are worn in the middle.
PaintTexel MakeWood(Coord2f at, uint32_t seed) {
    const float grain = NoiseFieldLayered({at.x * 0.012f, at.y * 0.3f}, seed, 4),
                pores = NoiseFieldLayered({at.x * 0.08f, at.y * 1.3f}, seed + 1, 2);
    return {TRAY_WOOD * (1 + 0.3f * grain + 0.1f * pores), 1, 0.2f * pores};
}

}  // namespace

void PaintBookClose(CCanvas& canvas) { PaintTab(canvas, SkinCross(), false); }
// On the opposite side of the book.
void PaintBookToc(CCanvas& canvas) { PaintTab(canvas, MakeLines(), true); }

// Brass knobs for buttons, and ink for mere indicators.
void PaintBookSmall(CCanvas& canvas) {
    const Sdf signs[] = {MakeHand(), MakeLeaf(), MakeLens(), SkinTick(), MakeLeafGoingIn()};
    constexpr uint32_t HELD = 3;
    for (uint32_t cell = 0; cell < 15; ++cell) {
        CSkin skin(canvas, cell);
        const Sdf sign = skin.Center(signs[cell / 3], cell / 3 == HELD ? 6.5f : 5.5f);
        if (cell / 3 == HELD) {
            skin.Fill(sign, BUTTON_INK, 0.8f);
            continue;
        }
        const ESkinState state = ESkinState(cell % 3);
        const Sdf knob = SdfCircle(skin.GetMiddle(), 10.5f);
        const SkinMetal& metal = SkinGetMetal(state);
        skin.Shadow(knob, 3, 0.55f).Emblem(knob, state == SKIN_PRESSED ? SKIN_BRONZE : SKIN_BRASS, 3);
        skin.Rim(knob, metal, 1.2f).Fill(sign, BUTTON_INK * 0.7f, 0.95f);
        if (state == SKIN_HOVERED) skin.InnerGlow(knob, SKIN_CANDLE, 6, 0.55f);
    }
}

// Ink on paper: up and down, then both pressed.
void PaintBookScrollArrows(CCanvas& canvas) {
    for (uint32_t cell = 0; cell < 4; ++cell) {
        CSkin skin(canvas, cell);
        const Sdf arrow = skin.Center(SkinArrow(cell % 2 ? SKIN_DOWN : SKIN_UP), 5.5f);
        skin.Fill(arrow, cell < 2 ? BUTTON_INK : TAB_LEATHER, 0.85f);
    }
}
void PaintBookScrollTrack(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Fill(SdfBox({7, -1, 9, 17}), BUTTON_INK, 0.35f);
}
void PaintBookScrollThumb(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf thumb = SdfBox({4.5f, 1, 11.5f, 15}, 3);
    skin.Emblem(thumb, SKIN_BRASS, 2);
}

// A case of drawers without its lid. Only the upper half is visible.
void PaintBookTray(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf inside = SdfBox({14, 14, 242, 242}, 4);
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        if (at.y > 256) return;
        const float edge = std::min({at.x, at.y, 256 - at.x, 256 - at.y}), well = inside(at);
        const bool isLying = (at.x > at.y) == (at.x + at.y < 256);
        texel = well < 0 ? PaintTexel{PaintMix(SKIN_TURQUOISE * 0.24f, SKIN_NIGHT, 0.25f) *
                                      (1 + 0.12f * NoiseFieldLayered(at * 0.4f, 43, 3))}
                         : MakeWood(isLying ? at : Coord2f{at.y, at.x}, 44);
        const float light = well < 0 ? -0.5f * std::exp(well / 9) : 0.25f * PaintStep(4, 0, edge) - 0.15f;
        texel.color = PaintLit(texel.color, light);
    });
    skin.Rim(SdfGrown(inside, 1.5f), SKIN_BRASS, 1.8f);
    skin.AllCorners(SdfCircle({7.5f, 7.5f}, 2.6f));
}
void PaintBookTrayCell(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinSlot(skin, SkinCutBox(skin.Inside(2), 3), SKIN_BRONZE);
}

// The plate between the machine and its paper, engraved with the signs that the machine can read.
void PaintBookCipherStrip(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf plate = SdfBox({0, 4, 128, 446}, 5);
    skin.Shadow(plate, 4).Emblem(plate, SKIN_BRONZE, 5);
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        if (plate(at) < 0)
            texel.color = texel.color * (1 + 0.1f * NoiseFieldLayered({at.x * 0.02f, at.y * 0.7f}, 46, 3));
    });
    for (uint32_t row = 0; row < 9; ++row) {
        // To the right of the machine, which covers a part of the plate.
        const Coord2f middle = {101, 40 + 46.0f * static_cast<float>(row)};
        const Sdf signs[] = {SdfStar(4 + row % 5, 1, 0.45f), SkinLozenge({0, 0}, {0.7f, 1}),
                             SdfRing({0, 0}, 0.75f, 0.2f)};
        skin.Well(SdfCircle(middle, 18), 0.7f).Rim(SdfCircle(middle, 19), SKIN_BRASS, 1.4f);
        skin.Emblem(SdfPlaced(signs[row / 3], middle, 10), SKIN_BRASS, 1.5f);
    }
}
void PaintBookCipherSlot(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf frame = SkinCutBox(skin.Inside(2), 5);
    SkinSlot(skin, frame, SKIN_BRASS);
    skin.InnerGlow(frame, SKIN_TURQUOISE, 12, 0.35f);
}
