// The sounds at the end of a trade between players.
#include "Sandbox/Content/Audio/Synth.h"

namespace {

void AddClasp(CSynth& sound, float start, float frequency) {
    sound
        .AddTone(
            {.envelope = {.start = start, .decay = 0.07f}, .frequency = frequency, .partials = SYNTH_WOOD})
        .AddNoise({.envelope = {.start = start, .decay = 0.015f, .gain = 0.4f}, .frequency = 1500});
}

}  // namespace

// A handshake, and the ringing of two purses.
CSynth SynthTradeDone() {
    CSynth deal(1.1f);
    AddClasp(deal, 0, 210);
    for (const auto& [start, frequency] : {std::pair(0.14f, 1320.0f), {0.26f, 1760.0f}, {0.38f, 2640.0f}})
        deal.AddTone({.envelope = {.start = start, .decay = 0.14f, .gain = 0.6f},
                      .frequency = frequency,
                      .partials = SYNTH_STRING});
    return deal.AddRoom(0.3f, 0.15f);
}
// A chest that is shut.
CSynth SynthTradeCalledOff() {
    CSynth lid(0.8f);
    AddClasp(lid, 0, 260);
    AddClasp(lid, 0.13f, 140);
    return lid.AddRoom(0.25f, 0.12f);
}
