// What the quest's windows are painted with.
#include "Sandbox/Content/Skin/Skin.h"

// A shadow without edges, on which words can be read before any scene.
void PaintTrackerGround(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const auto fade = [](float along) { return PaintStep(0, 0.33f, std::min(along, 1 - along)); };
        return PaintTexel{SKIN_NIGHT, 0.7f * fade(at.x) * fade(at.y)};
    });
}
