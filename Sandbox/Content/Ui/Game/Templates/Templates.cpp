// The signs of templates: in their list, and in the storage menu.
#include <numbers>

#include "Sandbox/Content/Skin/Skin.h"

namespace {

// Signs, from −1 to 1

Sdf FolderBack() {
    return SdfPolygon({{-1, -0.8f}, {-0.3f, -0.8f}, {-0.05f, -0.5f}, {1, -0.5f}, {1, 0.8f}, {-1, 0.8f}});
}
Sdf FolderFront() { return SdfBox({-1, -0.2f, 1, 0.8f}); }
Sdf Arrow() {
    return SdfPolygon({{0, -1},
                       {0.8f, -0.05f},
                       {0.28f, -0.05f},
                       {0.28f, 1},
                       {-0.28f, 1},
                       {-0.28f, -0.05f},
                       {-0.8f, -0.05f}});
}
Sdf Tray() { return SdfBox({-1, 0.2f, 1, 0.95f}) - SdfBox({-0.68f, 0, 0.68f, 0.63f}); }
// For a build: four mosaic stones.
Sdf Tiles() {
    return SdfBox({-0.85f, -0.85f, 0.85f, 0.85f}) - SdfBox({-0.14f, -1, 0.14f, 1}) -
           SdfBox({-1, -0.14f, 1, 0.14f});
}
Sdf OpenBook() {
    const auto page = [](float side) {
        return SdfPolygon({{0.1f * side, -0.5f},
                           {0.45f * side, -0.75f},
                           {side, -0.75f},
                           {side, 0.55f},
                           {0.45f * side, 0.55f},
                           {0.1f * side, 0.8f}});
    };
    return page(-1) | page(1);
}
// For a code, as in a chat link.
Sdf Brackets() {
    return (SdfBox({-1, -0.8f, 1, 0.8f}) - SdfBox({-0.7f, -0.52f, 0.7f, 0.52f}) -
            SdfBox({-0.38f, -1, 0.38f, 1})) |
           SkinLozenge({}, {0.4f, 0.4f});
}

}  // namespace

void PaintTemplatesEntries(CCanvas& canvas) {
    CSkin folder(canvas, 0), wayUp(canvas, 1), build(canvas, 2);
    folder.Emblem(folder.Center(FolderBack(), 6.5f), SKIN_BRASS, 0.8f)
        .Emblem(folder.Center(FolderFront(), 6.5f), SKIN_GOLD, 0.8f);
    wayUp.Emblem(wayUp.Center(Arrow(), 6.5f), SKIN_GOLD, 0.8f);
    const Sdf tablet = SkinCutBox(build.Inside(1), 2.5f);
    build.Enamel(tablet, SKIN_LAPIS).Rim(tablet, SKIN_BRASS, 1).Fill(build.Center(Tiles(), 4.2f), SKIN_IVORY);
}

void PaintTemplatesMenuGround(CCanvas& canvas) {
    for (const bool isPressed : {false, true}) {
        CSkin skin(canvas, isPressed);
        const Sdf plate = SkinCutBox(skin.Inside(1), 3);
        skin.Enamel(plate, SKIN_LAPIS, isPressed).Rim(plate);
    }
}

// The menu itself, loading, saving, the manager, and the code.
void PaintTemplatesMenuSigns(CCanvas& canvas) {
    const Sdf signs[] = {OpenBook(), Tray() | SdfPlaced(Arrow(), {0, -0.33f}, 0.68f),
                         Tray() | SdfPlaced(Arrow(), {0, -0.3f}, 0.68f, std::numbers::pi_v<float>),
                         FolderBack(), Brackets()};
    for (uint32_t image = 0; image < 2 * std::size(signs); ++image) {
        CSkin skin(canvas, image);
        const bool isLit = image % 2, isOnButton = image < 2;
        const Sdf sign = skin.Center(signs[image / 2], isOnButton ? 7 : 8.5f);
        if (isLit) skin.Halo(sign, SKIN_CANDLE, 2.5f, 0.5f);
        skin.Emblem(sign, SKIN_GOLD, 0.9f);
    }
}
