// Windows, tips, panels and their ornaments.
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

// The picture has margins for the shadow. The largest is at the top, for the title's ornaments.
constexpr RectF WINDOW = {7, 9, 121, 119};
constexpr float FAR = 200;  // outside any picture

CSkin PaintBody(CCanvas& canvas, float alpha = 0.95f) {
    CSkin skin(canvas);
    SkinWindow(skin, {WINDOW.x0, -FAR, WINDOW.x1, WINDOW.y1}, alpha);
    // The title bar's shadow.
    skin.Each([](Coord2f at, PaintTexel& texel) {
        if (at.x > WINDOW.x0 + 2 && at.x < WINDOW.x1 - 2)
            texel.Cover(SKIN_NIGHT, 0.6f * PaintStep(7, 0, at.y));
    });
    return skin.Emblem(SdfBox({WINDOW.x0 + 1, -1, WINDOW.x1 - 1, 1.5f}), SKIN_BRASS, 1);
}

void PaintGrip(CSkin skin, bool sizesX, bool sizesY) {
    const Coord2f middle = {WINDOW.x1 - 11, WINDOW.y1 - 11};
    const float turn = sizesX && sizesY ? 0.7854f : sizesY ? 1.5708f : 0;
    skin.Emblem(SdfPlaced(SkinChevron(SKIN_RIGHT), middle + Coord2f{1, 1}, 4.5f, turn), SKIN_GOLD, 0.8f);
}

void PaintBox(CCanvas& canvas, float margin, const PaintColor& color, const SkinMetal& metal, float alpha) {
    CSkin skin(canvas);
    const Sdf box = SkinCutBox(skin.Inside(margin, margin, margin, margin + 0.5f), 3);
    skin.Shadow(box, margin + 1).Slate(box, color, alpha).Rim(box, metal, 1);
}

void PaintHintBox(CCanvas& canvas, const PaintColor& color, const PaintColor& gem) {
    CSkin skin(canvas);
    const Sdf box = SkinCutBox(skin.Inside(1, 5, 1, 5), 3);
    skin.Shadow(box, 4).Slate(box, color, 0.96f).InnerGlow(box, gem, 6, 0.4f).Rim(box);
    skin.Gem({5, 5.5f}, 4.5f, gem);
}

void PaintCloseCrosses(CCanvas& canvas, const SkinMetal& metal) {
    for (const uint32_t isLit : {0, 1}) {
        CSkin skin(canvas, isLit);
        const Sdf cross = SdfPlaced(SkinCross(), {7, 7}, 4);
        if (isLit) skin.Halo(cross, SKIN_CANDLE, 3);
        skin.Emblem(cross, isLit ? SKIN_GOLD : metal, 0.8f);
    }
}

// Slate between two wires, which fades at both ends.
void PaintBand(CSkin& skin, const RectF& band, float fadeLength) {
    const Sdf shape = SdfBox({-FAR, band.y0, band.x1 + FAR, band.y1});
    const auto fromEnd = [=](Coord2f at) { return std::min(at.x - band.x0, band.x1 - at.x); };
    skin.Shadow(shape, 4)
        .Slate(shape, SKIN_SLATE_LIGHT * 0.7f)
        .Mosaic(shape, 3.2f, [&](Coord2f at) { return 0.45f * PaintStep(fadeLength * 1.6f, 0, fromEnd(at)); })
        .Rim(shape)
        .Fade([&](Coord2f at) { return PaintStep(0, fadeLength, fromEnd(at)); });
}

void PaintFadingLine(CCanvas& canvas, const PaintColor& color) {
    canvas.Fill([&](Coord2f at) { return PaintTexel{color, PaintStep(0, 0.2f, std::min(at.x, 1 - at.x))}; });
}

void PaintHighlight(CCanvas& canvas, const PaintColor& color, float alpha, const PaintColor& edge,
                    float edgeAlpha) {
    CSkin skin(canvas);
    const Sdf box = SkinCutBox(skin.Inside(2), 2);
    skin.Fill(box, color, alpha).InnerGlow(box, color * 1.6f, 4, alpha * 0.7f);
    skin.Fill(SdfOutline(SdfGrown(box, -0.5f), 0.5f), edge, edgeAlpha);
}

}  // namespace

void PaintWindowUntitled(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinWindow(skin, WINDOW);
}
void PaintWindowFaint(CCanvas& canvas) {
    PaintWindowUntitled(canvas);
    CSkin(canvas).Fade([](Coord2f) { return 0x50 / 255.0f; });
}
void PaintOrnatePanel(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinWindow(skin, skin.Inside(2, 5, 8, 4), 0.88f);
}

void PaintWindowBody(CCanvas& canvas) { PaintBody(canvas); }
void PaintWindowBodyClear(CCanvas& canvas) { PaintGrip(PaintBody(canvas, 0), true, true); }
void PaintWindowBodySizeX(CCanvas& canvas) { PaintGrip(PaintBody(canvas), true, false); }
void PaintWindowBodySizeY(CCanvas& canvas) { PaintGrip(PaintBody(canvas), false, true); }
void PaintWindowBodySizeBoth(CCanvas& canvas) { PaintGrip(PaintBody(canvas), true, true); }

void PaintWindowTitle(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf bar = SkinCutBox({WINDOW.x0, WINDOW.y0, WINDOW.x1, FAR}, 4);
    // Steps of mosaic above each end.
    const Sdf crest = skin.BothSides(SdfPolygon({{9, 12}, {14, 2.5f}, {24, 2.5f}, {41, 10}, {41, 12}}));
    skin.Shadow(bar, 8, 0.7f).Fill(crest, SKIN_NIGHT).Mosaic(crest, 2.6f, [](Coord2f) { return 1; });
    skin.Rim(crest, SKIN_BRASS, 1).Enamel(bar, PaintMix(SKIN_SLATE_LIGHT, SKIN_LAPIS, 0.35f) * 0.9f);
    skin.Rim(bar, SKIN_BRASS, 2);
    for (const float x : {WINDOW.x0 + 2, WINDOW.x1 - 2}) skin.Gem({x, WINDOW.y0 + 1}, 6.5f);
}

void PaintBagTitle(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf bar = SkinCutBox(skin.Inside(1, 12, 1, 1), 4);
    skin.Enamel(bar, SKIN_SLATE_LIGHT).Rim(bar, SKIN_BRONZE, 1);
}

void PaintWindowButtons(CCanvas& canvas) {
    uint32_t cell = 0;
    const auto paint = [&](ESkinState state, const PaintColor& color, const Sdf& sign, float radius) {
        CSkin skin(canvas, cell++);
        SkinButton(skin, SkinCutBox(skin.Inside(1), 3), state, color)
            .Emblem(skin.Center(sign, radius), SKIN_GOLD, 0.6f);
    };
    for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED, SKIN_PRESSED})
        paint(state, state == SKIN_NORMAL ? SKIN_SLATE : SKIN_GARNET, SkinCross(), 3.6f);
    const Sdf pin =
        SdfBox({-0.35f, -1, 0.35f, 0}) | SdfBox({-0.7f, -0.1f, 0.7f, 0.25f}) | SdfLine({}, {0, 1}, 0.12f);
    for (const bool isPinned : {false, true})
        for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED})
            paint(state, isPinned ? SKIN_TURQUOISE : SKIN_SLATE, SdfPlaced(pin, {}, 1, isPinned ? 0 : 0.785f),
                  4.5f);
}

void PaintTip(CCanvas& canvas) { PaintBox(canvas, 1, SKIN_SLATE * 0.7f, SKIN_BRASS, 0.96f); }
void PaintTipClear(CCanvas& canvas) { PaintBox(canvas, 1, SKIN_SLATE, SKIN_BRASS, 0); }
void PaintHint(CCanvas& canvas) { PaintHintBox(canvas, SKIN_SLATE, SKIN_TURQUOISE); }
void PaintHintWarning(CCanvas& canvas) { PaintHintBox(canvas, SKIN_GARNET * 0.3f, SKIN_GARNET); }
void PaintHintNotice(CCanvas& canvas) { PaintHintBox(canvas, SKIN_AMBER * 0.22f, SKIN_AMBER); }
void PaintHintClose(CCanvas& canvas) { PaintCloseCrosses(canvas, SKIN_BRASS); }
void PaintHintWarningClose(CCanvas& canvas) { PaintCloseCrosses(canvas, SKIN_SILVER); }

void PaintPanelOutline(CCanvas& canvas) { PaintBox(canvas, 0, SKIN_SLATE, SKIN_BRASS, 0); }
void PaintPanelRaised(CCanvas& canvas) { PaintBox(canvas, 1, SKIN_SLATE_LIGHT * 0.85f, SKIN_BRONZE, 0.9f); }
void PaintPanelDark(CCanvas& canvas) { PaintBox(canvas, 1, SKIN_SLATE * 0.65f, SKIN_BRONZE, 1); }
void PaintPanelFramed(CCanvas& canvas) {
    PaintBox(canvas, 1, SKIN_SLATE, SKIN_BRASS, 0.85f);
    CSkin skin(canvas);
    skin.Emblem(skin.AllCorners(SkinLozenge({3, 3}, {2.5f, 2.5f})), SKIN_GOLD);
}
void PaintPanelSunken(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf box = SkinCutBox(skin.Inside(1), 2);
    skin.Well(box, 0.65f)
        .Fill(SdfOutline(box, 0.5f) - SdfPlaced(box, {-0.8f, -0.8f}), SKIN_SLATE_LIGHT * 1.4f, 0.8f);
}
void PaintPanelGlow(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf core = SdfBox(skin.Inside(6, 10, 6, 10), 2);
    skin.Halo(core, SKIN_LAPIS, 7, 0.4f).Fill(core, SKIN_LAPIS, 0.4f);
}

void PaintBanner(CCanvas& canvas) {
    CSkin skin(canvas);
    PaintBand(skin, skin.Inside(0, 10, 0, 12), 48);
}
void PaintRibbon(CCanvas& canvas) {
    CSkin skin(canvas);
    PaintBand(skin, skin.Inside(0, 3, 0, 4), 14);
}

// Column 384 is stretched across the screen, so the picture must be uniform from slightly before it.
void PaintStrip(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf ground = [](Coord2f at) {
        const auto edge = [](float x) { return 8 + 22 * PaintStep(150, 330, x); };
        return (edge(at.x) - at.y) / std::hypot(1.0f, edge(at.x + 0.5f) - edge(at.x - 0.5f));
    };
    const Sdf border = SdfOutline(SdfGrown(ground, -7), 5);
    skin.Shadow(SdfPlaced(ground, {0, -3}), 9).Fill(ground, SKIN_SLATE, 0.96f);
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        texel.Cover(SKIN_NIGHT, 0.75f * skin.Cover(ground(at)) * PaintStep(20, 128, at.y));
    });
    // The mosaic ends above the lowest row, which is repeated below the picture.
    skin.Mosaic(ground, 6,
                [](Coord2f at) { return 0.3f * PaintStep(230, 0, at.x + at.y) * PaintStep(122, 70, at.y); });
    skin.Mosaic(border, 3.5f, [](Coord2f at) { return PaintStep(370, 230, at.x); });
    skin.Rim(SdfGrown(ground, -12), SKIN_BRONZE, 1).Rim(ground, SKIN_BRASS, 2.5f).Gem({120, 15}, 13);
}

void PaintBeam(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Emblem(SdfBox({2, 6.5f, 30, 9.5f}) | skin.BothSides(SkinLozenge({2.5f, 8}, {2.2f, 5})));
}
void PaintLine(CCanvas& canvas) { PaintFadingLine(canvas, SKIN_BRONZE.middle); }
void PaintLineBright(CCanvas& canvas) { PaintFadingLine(canvas, SKIN_GOLD.middle); }

// Only the selected state has an edge, which distinguishes it from the hovered one.
void PaintHighlightHovered(CCanvas& canvas) { PaintHighlight(canvas, SKIN_LAPIS, 0.24f, {}, 0); }
void PaintHighlightSelected(CCanvas& canvas) { PaintHighlight(canvas, SKIN_LAPIS, 0.8f, SKIN_CANDLE, 0.9f); }
void PaintHighlightBoth(CCanvas& canvas) { PaintHighlight(canvas, SKIN_LAPIS, 0.95f, SKIN_CANDLE, 1); }

// Each half goes from the frame's edge inwards: two moving comets, and a uniform glow.
void PaintSelectionLights(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const float inwards = std::fmod(at.y * 2, 1.0f), along = std::fmod(at.x * 2, 1.0f);
        const float band = PaintStep(0, 0.15f, inwards) * PaintStep(0.9f, 0.1f, inwards);
        const float comet = along * along * along * PaintStep(1, 0.95f, along);
        return at.y < 0.5f ? PaintTexel{SKIN_IVORY, band * comet} : PaintTexel{SKIN_AMBER, band * 0.6f};
    });
}
