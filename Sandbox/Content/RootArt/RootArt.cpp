// The pictures of the interface's root, its status icon, the loading screen and the options.
#include "Sandbox/Content/Font/FontContent.h"
#include "Sandbox/Content/Skin/Skin.h"

void PaintCaptionButtons(CCanvas& canvas) {
    constexpr float length = 21;
    const Sdf cross = SkinCross();
    const Sdf window = [](Coord2f at) {
        return std::abs(std::max(std::abs(at.x), std::abs(at.y) * 1.2f) - 0.75f) - 0.2f;
    };
    const Sdf line = SkinCutBox({-0.9f, 0.4f, 0.9f, 0.85f}, 0.1f);
    CSkin skin(canvas);
    float left = 0;
    for (const Sdf* sign : {&cross, &window, &line})
        for (const bool isPushed : {false, true}) {
            const Sdf plate = SkinCutBox({left + 1, 1, left + length - 1, length - 1}, 3);
            skin.Enamel(plate, sign == &cross ? SKIN_GARNET : SKIN_LAPIS, isPushed)
                .Rim(plate, isPushed ? SKIN_GOLD : SKIN_BRASS)
                .Fill(SdfPlaced(*sign, {left + length / 2, length / 2 + isPushed}, 5), SKIN_IVORY);
            left += length;
        }
}

// A sign of our own: the age in a mosaic medallion, and beside it what the game contains.
void PaintAgeRating(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf plate = SkinCutBox(skin.Inside(8), 8), medallion = SkinCutBox({22, 22, 106, 106}, 24);
    skin.Shadow(plate, 7).Slate(plate).Rim(plate, SKIN_BRASS, 2);
    skin.Enamel(medallion, SKIN_TURQUOISE)
        .Mosaic(medallion, 6, [](Coord2f) { return 0.25f; })
        .Rim(medallion, SKIN_GOLD, 3)
        .Emblem(SdfPlaced(FontContentLetter(u"12", FONT_FACE_SERIF), {64, 82.5f}, 56), SKIN_SILVER);
    skin.Fill(SdfPlaced(FontContentLetter(u"and up", FONT_FACE_SERIF), {176, 58}, 32), SKIN_CANDLE)
        .Fill(SdfPlaced(FontContentLetter(u"Battles", FONT_FACE_PLAIN), {176, 90}, 25), SKIN_IVORY);
}

// The bars tell the quality also to those who can't tell the colours apart.
void PaintConnectionQuality(CCanvas& canvas) {
    constexpr uint32_t bars = 3;
    for (uint32_t cell = 0; const PaintColor& color : {SKIN_JADE, SKIN_AMBER, SKIN_GARNET}) {
        CSkin skin(canvas, cell);
        for (uint32_t bar = 0; bar < bars; ++bar) {
            const float step = static_cast<float>(bar), left = 1.5f + step * 4.5f;
            const Sdf shape = SkinCutBox({left, 10 - step * 4, left + 4, 14.5f}, 0.7f);
            skin.Shadow(shape, 1.2f, 0.9f).Enamel(shape, bar + cell < bars ? color : SKIN_ASH);
        }
        ++cell;
    }
}

// It lies over the bars, in the corner that they leave free.
void PaintDownloading(CCanvas& canvas) {
    CSkin(canvas).Emblem(SdfPlaced(SkinArrow(SKIN_DOWN), {4.5f, 4.5f}, 4), SKIN_GOLD);
}

void PaintLoadingBand(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        return PaintTexel{PaintMix(SKIN_SLATE, SKIN_NIGHT, at.y), 0.82f + 0.16f * at.y};
    });
}

// Two joined notes on a medal, whose stone tells the state.
void PaintMusicPlugin(CCanvas& canvas) {
    const Sdf notes = SdfCircle({-0.55f, 0.62f}, 0.3f) | SdfCircle({0.45f, 0.42f}, 0.3f) |
                      SdfLine({-0.33f, 0.6f}, {-0.33f, -0.6f}, 0.16f) |
                      SdfLine({0.67f, 0.4f}, {0.67f, -0.8f}, 0.16f) |
                      SdfPolygon({{-0.41f, -0.7f}, {0.75f, -0.94f}, {0.75f, -0.58f}, {-0.41f, -0.34f}});
    uint32_t cell = 0;
    for (const PaintColor& stone : {SKIN_TURQUOISE, SKIN_GARNET, SKIN_ASH, SKIN_LAPIS}) {
        const bool isPlaying = cell == 0, hasFailed = cell == 1;
        CSkin skin(canvas, cell++);
        const Sdf medal = SkinCutBox(skin.Inside(9), 12);
        isPlaying ? skin.Halo(medal, SKIN_CANDLE, 7) : skin.Shadow(medal, 5);
        skin.Enamel(medal, stone)
            .Rim(medal)
            .Emblem(skin.Center(notes, 14), hasFailed ? SKIN_PEWTER : SKIN_GOLD);
        if (hasFailed) skin.Emblem(SdfPlaced(SkinCross(), {46, 46}, 8), SKIN_SILVER);
    }
}
