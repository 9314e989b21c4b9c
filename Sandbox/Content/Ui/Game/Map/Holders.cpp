// Marks for the owners of land: the lines between the factions, and the frame around a guild's emblem.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"

// A faction's side of a frontier: a line with beads, whose colour fades towards the land. It repeats.
static void PaintFrontier(CCanvas& canvas, const PaintColor& color) {
    CSkin skin(canvas);
    const float width = skin.GetSize().x;
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const float bead = MathLength(Coord2f{std::remainder(at.x - width / 4, width / 2), at.y - 7}) - 3;
        texel = {color, 0.62f * PaintStep(32, 3, at.y)};
        texel.Cover(color * 0.4f, 0.9f * skin.Cover(at.y - 3.2f));
        texel.Cover(SKIN_GOLD.middle, skin.Cover(std::abs(at.y - 1.6f) - 0.8f));
        texel.Cover(SKIN_NIGHT, 0.6f * skin.Cover(bead - 1));
        texel.Cover(SKIN_GOLD.middle, skin.Cover(bead));
    });
}
void PaintFrontierBlue(CCanvas& canvas) { PaintFrontier(canvas, SKIN_LAPIS * 1.4f); }
void PaintFrontierRed(CCanvas& canvas) { PaintFrontier(canvas, SKIN_GARNET * 1.15f); }

void PaintMapHolderFrame(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf frame = SkinCutBox(skin.Inside(2), 4);
    skin.Shadow(frame, 2, 0.7f).Slate(frame).Rim(frame, SKIN_GOLD, 1.5f);
}
