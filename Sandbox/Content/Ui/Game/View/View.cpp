// The game view's touch button, and the sounds of death and resurrection.
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

Sdf Bag() {
    return SdfBox({-0.8f, -0.35f, 0.8f, 0.95f}, 0.45f) |
           SdfPolygon({{-0.5f, -0.95f}, {0.5f, -0.95f}, {0.25f, -0.5f}, {-0.25f, -0.5f}});
}

}  // namespace

void PaintTouchBag(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinMedal(skin, Bag());
}

// A low bell, and a last breath.
CSynth SynthFall() {
    CSynth fall(4);
    fall.AddTone({.envelope = {.decay = 0.9f}, .frequency = 73.4f, .partials = SYNTH_METAL});
    fall.AddNoise({.envelope = {.attack = 0.3f, .decay = 0.6f, .gain = 0.2f}, .frequency = 700, .glide = -1});
    return fall.AddRoom(2, 0.25f);
}

// Only a breath, since it is also played when the player leaves a map.
CSynth SynthRise() {
    return CSynth(1.2f).AddNoise(
        {.envelope = {.attack = 0.45f, .decay = 0.16f}, .frequency = 300, .glide = 1.5f, .resonance = 2});
}
