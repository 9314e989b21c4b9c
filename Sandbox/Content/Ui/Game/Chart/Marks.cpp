// Marks that move on maps: characters, flags, the quest, and the player's path.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinFlags.h"
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

Sdf Arrow(Coord2f pivot) {
    return SdfPolygon({{pivot.x, pivot.y - 17},
                       {pivot.x + 10, pivot.y + 8},
                       {pivot.x, pivot.y + 3},
                       {pivot.x - 10, pivot.y + 8}});
}

// Has a pale background, so that the colours of characters are visible.
void PaintDot(CSkin& skin, const Sdf& shape) {
    skin.Shadow(shape, 3, 0.8f)
        .Fill(SdfGrown(shape, 2), SKIN_NIGHT)
        .Fill(shape, PAINT_WHITE)
        .InnerGlow(shape, SKIN_SLATE_LIGHT, 5, 0.45f);
}

}  // namespace

// Points north. It rotates around the centre of the picture's width, slightly below the centre of its height.
void PaintMapArrow(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf arrow = Arrow({16, 20.5f});
    skin.Shadow(arrow, 3, 0.9f).Fill(SdfGrown(arrow, 2), SKIN_NIGHT).Enamel(arrow, SKIN_IVORY);
}

// An eye that faces north.
void PaintMapObserver(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf eye = SdfCircle({16, 28}, 13.5f) & SdfCircle({16, 13}, 13.5f),
              beam = SdfPolygon({{16, 3}, {21, 12}, {11, 12}});
    skin.Shadow(eye | beam, 3, 0.9f)
        .Fill(eye, SKIN_IVORY)
        .Rim(eye, SKIN_GOLD, 1.8f)
        .Emblem(beam, SKIN_GOLD, 1)
        .Gem({16, 20.5f}, 4.2f, SKIN_TURQUOISE, SKIN_BRONZE);
}

// Friends and enemies are round, and residents are angular. The lower half stays empty.
void PaintMapDots(CCanvas& canvas) {
    for (const uint32_t cell : {0u, 1u}) {
        CSkin skin(canvas, cell);
        PaintDot(skin, cell ? SkinLozenge(skin.GetMiddle(), {12, 12}) : SdfCircle(skin.GetMiddle(), 10.5f));
    }
}

// Drawn additionally around a dot.
void PaintMapDotRing(CCanvas& canvas) {
    for (const uint32_t cell : {0u, 1u}) {
        CSkin skin(canvas, cell);
        const Sdf ring =
            cell ? SdfOutline(SkinLozenge(skin.GetMiddle(), {11, 11}), 1) : SdfRing(skin.GetMiddle(), 9, 1);
        skin.Halo(ring, PAINT_WHITE, 4.5f, 0.8f).Fill(ring, PAINT_WHITE);
    }
}

void PaintMapMarkerRing(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf ring = SkinCutBox(skin.Inside(10), 8);
    skin.Halo(SdfOutline(ring, 1.5f), SKIN_CANDLE, 9, 0.9f);
}

// The quest's destination: a rotating star, and a pointer if it is beyond the edge.
void PaintMapQuest(CCanvas& canvas) {
    // Bright, since the marks are small, and drawn on parchment and woods.
    constexpr PaintColor BRIGHT = PaintRgb(0x3CE04A);
    CSkin star(canvas, 0), pointer(canvas, 1);
    const Sdf rays = star.Center(SdfStar(8, 1, 0.68f), 28) - SdfCircle(star.GetMiddle(), 5),
              tip = SdfPolygon({{59, 32}, {10, 57}, {21, 32}, {10, 7}});
    for (const auto& [skin, shape] : {std::pair{&star, &rays}, {&pointer, &tip}})
        skin->Fill(SdfGrown(*shape, 2.5f), SKIN_NIGHT)
            .Fill(*shape, SKIN_IVORY)
            .Fill(SdfGrown(*shape, -3.5f), BRIGHT);
}

// The flags of the party and of three heroes; then the same for markers, on a plate.
void PaintMapFlags(CCanvas& canvas) {
    constexpr std::string_view NUMBERS[] = {"", "1", "2", "3"};
    for (uint32_t cell = 0; cell < 8; ++cell) {
        CSkin skin(canvas, cell);
        const PaintColor& color = SKIN_FLAGS[cell % 4];
        if (cell >= 4) {
            const Sdf plate = SkinCutBox(skin.Inside(2), 6);
            skin.Shadow(plate, 2, 0.7f).Slate(plate).Rim(plate, SKIN_GOLD, 1.2f);
        }
        // On the compass the flag is half as large, above grass and woods.
        const Sdf cloth = SdfPolygon({{10, 4}, {29, 6}, {24, 12}, {29, 19}, {10, 19}}),
                  pole = SdfLine({9, 4}, {9, 29}, 1.5f);
        skin.Fill(SdfGrown(cloth | pole, 1.6f), SKIN_NIGHT)
            .Enamel(cloth, PaintMix(color, PAINT_WHITE, 0.22f) * 1.25f)
            .Fill(pole, SKIN_CANDLE);
        if (!NUMBERS[cell % 4].empty())
            skin.Fill(SdfPlaced(SkinLetters(NUMBERS[cell % 4]), {16.5f, 11.7f}, 5), PAINT_WHITE);
    }
}

void PaintMapFootprint(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Halo(SdfCircle(skin.GetMiddle(), 5), PaintRgb(0x9A3F2A), 7, 0.75f)
        .Fill(SdfCircle(skin.GetMiddle(), 5), PaintRgb(0x9A3F2A), 0.85f);
}
