// The marks on the bars of agents.
#include "Sandbox/Content/Skin/Skin.h"

void PaintPartyMarks(CCanvas& canvas) {
    const std::pair<Sdf, uint32_t> marks[] = {{SkinCross(), 0xD84A44},
                                              {SkinTick(), 0x6CD050},
                                              {SdfCircle({}, 1) - SdfCircle({0.5f, -0.3f}, 0.8f), 0xC0C8D8}};
    for (uint32_t cell = 0; const auto& [sign, rgb] : marks) {
        CSkin skin(canvas, cell++);
        skin.Emblem(skin.Center(sign, 11), SkinTinted(PaintRgb(rgb), 0.5f, 0.6f));
    }
}

void PaintStatusDots(CCanvas& canvas) {
    const Sdf drop = SdfCircle({0, 0.35f}, 0.62f) | SdfPolygon({{0, -1}, {0.55f, 0.1f}, {-0.55f, 0.1f}});
    const std::pair<Sdf, uint32_t> dots[] = {{SdfStar(4, 1.1f, 0.45f), 0xF8E070},
                                             {drop, 0xC89458},
                                             {SdfRing({}, 0.75f, 0.22f) | SdfCircle({}, 0.25f), 0xC070F0},
                                             {SkinLozenge({}, {0.55f, 1.1f}), 0xFF8A30}};
    for (uint32_t cell = 0; const auto& [sign, rgb] : dots) {
        CSkin skin(canvas, cell++);
        skin.Emblem(skin.Center(sign, 5.5f), SkinTinted(PaintRgb(rgb), 0.5f, 0.6f), 0.8f);
    }
}

// A notch for each blow.
void PaintComboDots(CCanvas& canvas) {
    for (uint32_t cell = 0; cell < 3; ++cell) {
        CSkin skin(canvas, cell);
        for (float x = 8 - 2 * static_cast<float>(cell); x < 9 + 2 * static_cast<float>(cell); x += 4)
            skin.Emblem(SdfLine({x + 1, 3.5f}, {x - 1, 12.5f}, 1.1f), SKIN_SILVER, 0.6f);
    }
}
