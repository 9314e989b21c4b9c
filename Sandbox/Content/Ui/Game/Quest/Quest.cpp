// The pictures of the quest windows.
#include "Sandbox/Content/Skin/Skin.h"

// A soft shadow that keeps texts legible in front of any scene.
void PaintTrackerGround(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const auto fade = [](float along) { return PaintStep(0, 0.33f, std::min(along, 1 - along)); };
        return PaintTexel{SKIN_NIGHT, 0.7f * fade(at.x) * fade(at.y)};
    });
}
