// The frames of the store's pages: bars, panels, tags and buttons.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Font/FontContent.h"
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

// A brass wire across the picture.
void PaintWire(CSkin& skin, float y, float width) {
    skin.Emblem(SdfBox({-8, y - width / 2, skin.GetSize().x + 8, y + width / 2}), SKIN_BRASS, width / 2);
}

void PaintButtonSheet(CCanvas& canvas, const Sdf& sign, const PaintColor& color) {
    enum { NORMAL, HOVERED, SELECTED, GLOW };
    const Sdf disc = SdfCircle({32, 32}, 26);
    for (const uint32_t cell : {NORMAL, HOVERED, SELECTED}) {
        CSkin skin(canvas, cell);
        if (cell == SELECTED)
            skin.Halo(disc, SKIN_CANDLE, 5.5f, 1);
        else
            skin.Shadow(disc, 5, 0.8f);
        const SkinMetal& metal = cell == NORMAL ? SKIN_BRASS : SKIN_GOLD;
        skin.Enamel(disc, cell == SELECTED ? SKIN_AMBER * 0.8f : color * (cell == HOVERED ? 1.4f : 0.9f))
            .Rim(disc, metal, 3.5f)
            .Emblem(skin.Center(sign, 17), cell == SELECTED ? SKIN_SILVER : SKIN_GOLD, 1.8f);
    }
    CSkin(canvas, GLOW).InnerGlow(disc, SKIN_CANDLE, 14, 0.9f).Halo(disc, SKIN_CANDLE, 5.5f, 1);
}

// A label with a hole for a string at its pointed end. The lower part of the picture contains its shadow.
void PaintTag(CCanvas& canvas, ESkinState state) {
    CSkin skin(canvas);
    const Sdf label = SdfPolygon({{6, 6}, {46, 6}, {60, 28}, {46, 50}, {6, 50}, {3, 47}, {3, 9}});
    SkinButton(skin, label, state, SKIN_AMBER * 0.62f).Gem({49, 28}, 4.5f, SKIN_TURQUOISE, SKIN_GOLD);
}

}  // namespace

// The word for the store is a text, which is shown below the game's name.
void PaintStoreLogo(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf name = SdfPlaced(FontContentLetter(u"TESSARINE", FONT_FACE_SERIF, 0.05f), {256, 68}, 66);
    const Sdf rules = skin.BothSides(SdfPolygon({{232, 77.5f}, {232, 80.5f}, {60, 79}}));
    skin.Shadow(name, 7, 0.85f)
        .Fill(SdfGrown(name, 2), SKIN_SLATE)
        .Emblem(SdfGrown(name, 0.3f), SKIN_GOLD, 2.4f)
        .Emblem(rules, SKIN_GOLD)
        .Gem({241, 79}, 4.5f, SKIN_LAPIS, SKIN_GOLD)
        .Gem({271, 79}, 4.5f, SKIN_LAPIS, SKIN_GOLD)
        .Gem({256, 79}, 7, SKIN_TURQUOISE, SKIN_GOLD);
}

// Only shades, since the bar is stretched in both directions.
void PaintStoreTopBar(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const float middle = PaintStep(0.6f, 0, std::abs(at.x - 0.3f));
        return PaintTexel{PaintMix(SKIN_NIGHT, SKIN_SLATE * (1 + 0.5f * middle), PaintStep(0, 1, at.y)),
                          0.92f};
    });
}

// A band that fades at its left end.
void PaintStoreTabBar(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Slate(SdfBox({-40, 2, 300, 62}), SKIN_SLATE_LIGHT * 0.75f, 0.9f);
    PaintWire(skin, 2, 1.5f);
    PaintWire(skin, 62, 1.5f);
    skin.Fade([](Coord2f at) { return PaintStep(0, 130, at.x); });
}

// Darkens the scene towards the edges.
void PaintStoreBackground(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const float away = MathLength(at - Coord2f{0.5f, 0.42f});
        return PaintTexel{SKIN_NIGHT, 0.2f + 0.6f * PaintStep(0.15f, 0.8f, away)};
    });
}

void PaintStorePanel(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinWindow(skin, skin.Inside(9, 11, 7, 21), 0.9f);
}

// Opaque, since it covers other pages.
void PaintStoreCartPanel(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinWindow(skin, skin.Inside(9, 11, 7, 21), 1);
}

void PaintStoreDivider(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Fill(SdfBox({-8, 8, 24, 9}), SKIN_NIGHT, 0.8f)
        .Fill(SdfBox({-8, 7, 24, 8}), SKIN_BRASS.middle)
        .Fade([](Coord2f at) { return PaintStep(0.3f, 4, std::min(at.x, 16 - at.x)); });
}

void PaintStoreHover(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf frame = SkinCutBox(skin.Inside(3), 3);
    skin.Halo(frame, SKIN_CANDLE, 3).InnerGlow(frame, SKIN_CANDLE, 7, 0.4f).Rim(frame, SKIN_GOLD, 1.5f);
}

void PaintStoreBand(CCanvas& canvas) {
    CSkin(canvas).Each([](Coord2f at, PaintTexel& texel) {
        const float down = at.y / 24;
        texel = {PaintMix(SKIN_LAPIS * 0.7f, SKIN_SLATE * 0.8f, PaintStep(0, 0.9f, down))};
        if (at.y < 1) texel.color = PaintMix(SKIN_BRASS.light, SKIN_BRASS.middle, at.y);
        if (at.y > 23) texel.color = PaintMix(SKIN_BRASS.middle, SKIN_BRASS.dark, std::min(at.y - 23, 1.0f));
    });
}

// A seal with an empty centre for a text.
void PaintStoreBadge(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf rays = skin.Center(SdfStar(20, 1, 0.87f), 60), disc = SdfCircle(skin.GetMiddle(), 49);
    skin.Shadow(rays, 4)
        .Emblem(rays, SKIN_GOLD, 3)
        .Enamel(disc, SKIN_GARNET * 0.75f)
        .Rim(disc, SKIN_BRASS, 2);
}

void PaintPromoBullet(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Shadow(SkinLozenge(skin.GetMiddle(), {9, 9}), 5).Gem(skin.GetMiddle(), 9, SKIN_TURQUOISE, SKIN_GOLD);
}

void PaintStoreTag(CCanvas& canvas) { PaintTag(canvas, SKIN_NORMAL); }
void PaintStoreTagHovered(CCanvas& canvas) { PaintTag(canvas, SKIN_HOVERED); }

// An open book.
void PaintStoreChaptersButton(CCanvas& canvas) {
    const Sdf page = SdfPolygon({{0.07f, -0.42f},
                                 {0.4f, -0.62f},
                                 {0.88f, -0.62f},
                                 {0.88f, 0.48f},
                                 {0.4f, 0.48f},
                                 {0.07f, 0.7f}}) -
                     SdfLine({0.35f, -0.25f}, {0.68f, -0.27f}, 0.04f) -
                     SdfLine({0.35f, 0.08f}, {0.68f, 0.06f}, 0.04f);
    PaintButtonSheet(
        canvas,
        [=](Coord2f at) {
            return page({std::abs(at.x), at.y});
        },
        SKIN_LAPIS);
}

// Sparkles.
void PaintStoreExtrasButton(CCanvas& canvas) {
    const Sdf star = SdfStar(4, 1, 0.32f);
    PaintButtonSheet(canvas,
                     SdfPlaced(star, {-0.18f, 0.15f}, 0.88f) | SdfPlaced(star, {0.52f, -0.5f}, 0.42f) |
                         SdfPlaced(star, {0.58f, 0.6f}, 0.27f),
                     SKIN_LAPIS);
}

// An arrow out of a doorway.
void PaintStoreLeaveButton(CCanvas& canvas) {
    const Sdf door =
        SdfOutline(SdfBox({-0.62f, -0.68f, 0.15f, 0.68f}), 0.11f) - SdfBox({-0.1f, -0.4f, 1, 0.4f});
    const Sdf arrow =
        SdfLine({-0.15f, 0}, {0.5f, 0}, 0.13f) | SdfPolygon({{0.42f, -0.42f}, {0.98f, 0}, {0.42f, 0.42f}});
    PaintButtonSheet(canvas, door | arrow, SKIN_GARNET * 0.8f);
}

// A basket.
void PaintStoreCartButton(CCanvas& canvas) {
    Sdf body = SdfPolygon({{-0.74f, 0.08f}, {0.74f, 0.08f}, {0.54f, 0.78f}, {-0.54f, 0.78f}});
    for (const float x : {-0.32f, 0.0f, 0.32f}) body = body - SdfLine({x, 0.28f}, {x * 0.85f, 0.58f}, 0.045f);
    const Sdf handle = SdfRing({0, -0.25f}, 0.52f, 0.08f) & SdfBox({-1, -1, 1, -0.15f});
    PaintButtonSheet(canvas, body | handle | SdfLine({-0.82f, -0.1f}, {0.82f, -0.1f}, 0.1f), SKIN_LAPIS);
}

void PaintStoreCheckoutButton(CCanvas& canvas) {
    PaintButtonSheet(canvas, SdfPlaced(SkinTick(), {0, 0}, 0.9f), SKIN_TURQUOISE * 0.8f);
}
