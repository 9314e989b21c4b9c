// The state of a music plug-in.
#include "Sandbox/Content/Skin/Skin.h"

// Two joined notes on a medal, whose stone shows the state.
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
