// The pictures of the character selection.
#include "Sandbox/Content/Skin/SkinParts.h"

// The left half of the shadow behind the cards: transparent in the centre, where the figure is, and ending in
// mosaic at the side.
void PaintSelectBand(CCanvas& canvas) {
    constexpr float bankWidth = 380;
    CSkin skin(canvas);
    const Coord2f size = skin.GetSize();
    const auto depth = [=](Coord2f at) {
        const float rise = 1 - PaintStep(0, bankWidth, at.x);
        return PaintStep(100 - 70 * rise, 200, at.y);
    };
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        texel = {PaintMix(SKIN_SLATE, SKIN_NIGHT, 0.6f), 0.8f * depth(at)};
    });
    skin.Mosaic(SdfBox({0, 0, bankWidth, size.y}), 7,
                [&](Coord2f at) { return 0.4f * depth(at) * (1 - PaintStep(0, bankWidth - 20, at.x)); });
}

// A pennant that hangs from the top, and fades at its hem, since the words on it reach down to there.
void PaintSelectInfo(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf plate = SkinCutBox({1, -20, 127, 148}, 8);
    skin.Slate(plate, SKIN_SLATE, 0.88f).Rim(plate, SKIN_BRASS, 1);
    skin.Each([](Coord2f at, PaintTexel& texel) { texel.alpha *= 1 - 0.7f * PaintStep(112, 129, at.y); });
}

// An empty niche.
void PaintFreeCard(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf all = SdfBox(skin.Inside(-2));
    const Sdf niche = SdfCircle({64, 56}, 38) | SdfBox({26, 56, 102, 140});
    const Sdf bust = SdfCircle({64, 58}, 16) | SdfBox({58, 66, 70, 90}) | SdfBox({34, 84, 94, 150}, 20);
    const Sdf plus = SdfBox({-1, -0.24f, 1, 0.24f}) | SdfBox({-0.24f, -1, 0.24f, 1});
    skin.Fill(all, SKIN_SLATE).Mosaic(all - niche, 7, [](Coord2f at) { return 0.2f + at.y / 400; });
    skin.Fill(niche, SKIN_SLATE_LIGHT).InnerGlow(niche, SKIN_NIGHT, 22, 0.8f).Fill(bust, SKIN_NIGHT, 0.55f);
    skin.Rim(niche, SKIN_BRONZE, 2).Emblem(SdfPlaced(plus, {64, 106}, 12), SKIN_GOLD);
}
