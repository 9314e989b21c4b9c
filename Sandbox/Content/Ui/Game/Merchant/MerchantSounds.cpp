// The sounds of trading with merchants.
#include "Sandbox/Content/Audio/Synth.h"

namespace {

// A coin that rings on a counter and against others.
void AddCoin(CSynth& sound, float start, float frequency, float gain) {
    sound
        .AddTone({.envelope = {.start = start, .decay = 0.09f, .gain = gain},
                  .frequency = frequency,
                  .partials = SYNTH_METAL})
        .AddNoise({.envelope = {.start = start, .decay = 0.008f, .gain = gain / 2}, .frequency = 4200});
}

}  // namespace

// Three coins that are counted.
CSynth SynthBought() {
    CSynth coins(0.7f);
    AddCoin(coins, 0, 2100, 0.7f);
    AddCoin(coins, 0.09f, 2480, 0.8f);
    AddCoin(coins, 0.2f, 1870, 1);
    return coins.AddRoom(0.2f, 0.1f);
}
// Two coins that are pushed over, and swept into a purse.
CSynth SynthSold() {
    CSynth coins(0.8f);
    AddCoin(coins, 0, 1650, 0.8f);
    AddCoin(coins, 0.13f, 2210, 0.9f);
    return coins
        .AddNoise({.envelope = {.start = 0.22f, .attack = 0.04f, .decay = 0.08f, .gain = 0.5f},
                   .frequency = 2600,
                   .glide = -2})
        .AddRoom(0.2f, 0.1f);
}
// Something that is assembled and set down.
CSynth SynthMade() {
    CSynth work(0.9f);
    for (const float start : {0.0f, 0.14f})
        work.AddTone({.envelope = {.start = start, .decay = 0.05f, .gain = 0.8f},
                      .frequency = 640,
                      .partials = SYNTH_METAL});
    return work
        .AddTone({.envelope = {.start = 0.36f, .decay = 0.12f}, .frequency = 190, .partials = SYNTH_WOOD})
        .AddNoise({.envelope = {.start = 0.36f, .decay = 0.02f, .gain = 0.4f}, .frequency = 1200})
        .AddRoom(0.25f, 0.12f);
}
