// Pictures that the HUD's panels share.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/Skin.h"

// Three arcs with a bead at the head of each.
void PaintQuestRings(CCanvas& canvas) {
    CSkin skin(canvas);
    const Coord2f middle = skin.GetMiddle();
    const float radius = 0.8f * middle.x;
    skin.Each([&](Coord2f at, auto& texel) {
        const Coord2f way = at - middle;
        const float turns = std::atan2(way.y, way.x) / (2 * MATH_PI) + 0.5f;
        const float along = std::fmod(3 * turns, 1.0f);  // from an arc's tail to its head
        const float width = 1 + 4 * along;
        const float ring = std::abs(std::hypot(way.x, way.y) - radius);
        const float glow = std::exp(-ring * ring / (width * width * 3));
        const float core = std::clamp(width - ring, 0.0f, 1.0f);
        const float alpha = along < 0.92f ? std::max(core, 0.5f * glow) * std::min(1.0f, 2 * along) : 0;
        texel = {PAINT_WHITE, std::min(1.0f, alpha)};
    });
}
