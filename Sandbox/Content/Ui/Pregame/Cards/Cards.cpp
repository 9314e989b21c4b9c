// The carousel's metal texture and its sounds.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Skin/Skin.h"

// A brass ball, lit from the upper left.
void PaintCardMetal(CCanvas& canvas) {
    canvas.Fill([](Coord2f at) {
        const Coord2f across = at * 2 - Coord2f{1, 1};
        const Coord3f normal = {across.x, across.y, std::sqrt(std::max(1 - MathLengthSq(across), 0.0f))};
        const float light = std::max(MathDot(normal, MathNormalize(Coord3f{-0.5f, -0.6f, 0.62f})), 0.0f);
        const PaintColor body = PaintMix(SKIN_BRASS.dark, SKIN_BRASS.middle, PaintStep(0, 0.7f, light));
        return PaintTexel{PaintMix(body, SKIN_BRASS.light, std::pow(light, 7.0f))};
    });
}

CSynth SynthCardHover() {
    return CSynth(0.12f).AddNoise(
        {.envelope = {.attack = 0.02f, .decay = 0.015f}, .frequency = 2200, .glide = 3});
}

// A card that is put on a table.
CSynth SynthCardAppear() {
    return CSynth(0.2f)
        .AddNoise({.envelope = {.attack = 0.04f, .decay = 0.02f}, .frequency = 1500, .glide = -4})
        .AddTone({.envelope = {.start = 0.05f, .decay = 0.012f, .gain = 0.4f},
                  .frequency = 294,
                  .partials = SYNTH_WOOD});
}
