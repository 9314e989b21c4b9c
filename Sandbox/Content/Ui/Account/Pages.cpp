// The pictures of the log-in and of the account screens.
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

// Stones that get sparser towards the top, where the texts are.
void PaintPageFoot(CSkin& skin, bool isDiagonal) {
    const Coord2f size = skin.GetSize();
    const auto strength = [size](Coord2f at) {
        const float fromMiddle = std::abs(at.x / size.x - 0.5f) * 2;
        return 0.3f * PaintStep(0.86f, 1.08f, at.y / size.y + 0.14f * fromMiddle * fromMiddle);
    };
    skin.Mosaic(SkinCutBox(skin.Inside(2), 6), 11, strength, isDiagonal);
}

}  // namespace

void PaintPageMosaic(CCanvas& canvas) {
    CSkin skin(canvas);
    PaintPageFoot(skin, true);
}

void PaintPageWeb(CCanvas& canvas) {
    CSkin skin(canvas);
    PaintPageFoot(skin, false);
    const Sdf meridians = SdfRing({0.8f, 0}, 1.28f, 0.03f) | SdfRing({-0.8f, 0}, 1.28f, 0.03f);
    const Sdf parallels = SdfLine({-1, -0.36f}, {1, -0.36f}, 0.03f) | SdfLine({-1, 0.36f}, {1, 0.36f}, 0.03f);
    const Sdf ball = SdfCircle({}, 1);
    skin.Enamel(skin.Center(ball, 46), SKIN_LAPIS)
        .Emblem(skin.Center(((meridians | parallels) & ball) | SdfRing({}, 1, 0.05f), 46));
}

void PaintCreateBanner(CCanvas& canvas) {
    CSkin skin(canvas);
    const Coord2f middle = skin.GetMiddle();
    const Sdf band = SkinCutBox(skin.Inside(2, 16, 2, 16), 8);
    skin.Mosaic(band, 8, [](Coord2f) { return 1.0f; }).Rim(band);
    skin.Fade([middle](Coord2f at) { return 1 - PaintStep(0.4f, 1, std::abs(at.x - middle.x) / middle.x); });
    const Sdf plate = SkinLozenge(middle, {34, 29});
    skin.Shadow(plate, 3)
        .Enamel(plate, SKIN_LAPIS)
        .Rim(plate, SKIN_GOLD, 2)
        .Emblem(skin.Center(SdfStar(4, 1, 0.3f), 18), SKIN_GOLD, 3);
}

void PaintMatrixCell(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Fill(SdfOutline(SdfBox(skin.Inside(0)), 1), SKIN_BRASS.middle, 0.7f);
}
