// The signs of tournaments, and the bracket that connects opponents.
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

Sdf Bars(std::initializer_list<float> heights) {
    Sdf bars = SdfCircle({9, 9}, 0.01f);
    for (const float y : heights) bars = bars | SdfBox({-0.45f, y - 0.14f, 1, y + 0.14f});
    return bars;
}

}  // namespace

void PaintTournSigns(CCanvas& canvas) {
    const auto tie = [](float y) { return SdfBox({-1, y - 0.36f, -0.72f, y + 0.36f}); };
    const Sdf signs[] = {Bars({-0.78f, -0.26f, 0.26f, 0.78f}),
                         Bars({-0.8f, -0.3f, 0.3f, 0.8f}) | tie(-0.55f) | tie(0.55f)};
    for (uint32_t cell = 0; const Sdf& sign : signs)
        for (const SkinMetal& metal : {SKIN_GOLD, SKIN_SILVER}) {
            CSkin skin(canvas, cell++);
            skin.Emblem(skin.Center(sign, 7.2f), metal, 0.7f);
        }
}

void PaintTournBracket(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf bracket =
        SdfBox({19, 14, 21.5f, 50}) | SdfBox({19, 14, 27, 16.5f}) | SdfBox({19, 47.5f, 27, 50});
    skin.Shadow(bracket, 1.5f, 0.4f).Emblem(bracket, SKIN_BRASS, 0.8f);
}
