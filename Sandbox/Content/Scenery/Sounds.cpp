// Outdoor sounds. A map starts each sound only once, so each is a script that runs forever.

#include "Base/Rtl/Random.h"
#include "Sandbox/Content/Audio/ScriptWriter.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"

namespace {

float Pick(CRandom& random, float low, float high) { return PaintMix(low, high, random.GetFloat()); }

// Low noise with gusts, followed by rustling leaves.
ByteArray MakeWind() {
    constexpr float seconds = 14;
    CSynth wind(seconds);
    wind.AddNoise({.envelope = {.hold = seconds, .gain = 0.6f}, .frequency = 190, .resonance = 0.6f});
    CRandom random(3);
    for (float start = 0.5f; start < seconds - 4; start += Pick(random, 2.2f, 3.6f)) {
        const float gain = Pick(random, 0.35f, 0.8f), attack = Pick(random, 1.1f, 1.9f);
        wind.AddNoise(
            {{start, attack, 0.2f, 1.1f, gain}, Pick(random, 330, 520), 0.08f, 2.2f, random.GetUnsigned()});
        wind.AddNoise({{start + 0.5f, attack, 0, 0.8f, gain * 0.08f}, 3600, 0, 0.8f, random.GetUnsigned()});
    }
    return wind.MakeLoop(2).Encode(0.25f);
}

// Each wave swells, hisses over the sand, and leaves some bubbles.
ByteArray MakeLapping() {
    constexpr float seconds = 12;
    CSynth water(seconds);
    water.AddNoise({.envelope = {.hold = seconds, .gain = 0.1f}, .frequency = 420});
    CRandom random(7);
    for (float start = 0.3f; start < seconds - 1.5f; start += Pick(random, 1.5f, 2.6f)) {
        const float gain = Pick(random, 0.5f, 1);
        water.AddNoise({{start, 0.55f, 0, 0.3f, gain}, 380, 0.6f, 1.3f, random.GetUnsigned()});
        water.AddNoise(
            {{start + 0.4f, 0.3f, 0, 0.55f, gain * 0.16f}, 2600, 0.3f, 0.7f, random.GetUnsigned()});
        for (int i = 0; i < 9; ++i)
            water.AddTone(
                {{start + Pick(random, 0.35f, 1.3f), 0.003f, 0, 0.014f, gain * Pick(random, 0.02f, 0.1f)},
                 Pick(random, 450, 1500),
                 14});
    }
    return water.MakeLoop(1).Encode(0.35f);
}

// A song has a few series of similar notes, each gliding up or down.
ByteArray MakeBird(uint32_t bird) {
    CRandom random(100 + 17 * bird);
    CSynth song(2.6f);
    for (float time = 0.02f; time < 1.2f; time += Pick(random, 0.04f, 0.16f)) {
        const float length = Pick(random, 0.03f, 0.13f), frequency = Pick(random, 2300, 4600);
        const float glide = Pick(random, -0.4f, 0.35f) / length, fall = Pick(random, -0.03f, 0.015f);
        for (int note = 0; note < 0.3f / length; ++note, time += length * 1.7f)
            song.AddTone({{time, length * 0.35f, length * 0.4f, length * 0.12f, Pick(random, 0.6f, 1)},
                          frequency * (1 + fall * note),
                          glide});
    }
    return song.AddRoom(0.7f, 0.2f).Encode(0.3f);
}

// A slow dance for a lute. Notes are semitones above D, with three beats per bar. During a rest, the last
// note continues to sound.
ByteArray MakeTune() {
    constexpr int rest = 99;
    constexpr struct {
        int root, third, melody[3];
    } bars[] = {{0, 4, {4, rest, 7}},  {5, 4, {9, 7, 5}},     {0, 4, {7, rest, 4}}, {-5, 4, {2, rest, rest}},
                {-3, 3, {0, 4, 9}},    {5, 4, {12, 11, 9}},   {2, 3, {5, 9, 4}},    {-5, 4, {2, rest, 7}},
                {5, 4, {9, rest, 12}}, {-2, 4, {14, 12, 10}}, {0, 4, {7, 12, 4}},   {-3, 3, {9, rest, 7}},
                {2, 3, {5, 2, 9}},     {-5, 4, {7, -1, 2}},   {5, 4, {0, 5, 2}},    {0, 4, {0, rest, rest}}};
    constexpr float beat = 0.5f, d = 293.66f;
    CSynth tune(std::size(bars) * 3 * beat + 2);
    const auto pluck = [&](float time, int note, float decay, float gain) {
        tune.AddTone({{time, 0.004f, 0, decay, gain}, d * std::exp2(note / 12.0f), 0, SYNTH_STRING});
    };
    float time = 0.05f;
    for (const auto& [root, third, melody] : bars) {
        pluck(time, root - 12, 0.7f, 0.6f);
        pluck(time + beat * 1.02f, root - 5, 0.35f, 0.3f);
        pluck(time + beat * 2.02f, root + third, 0.35f, 0.25f);
        for (const int note : melody) {
            if (note != rest) pluck(time + 0.012f, note + 12, 0.42f, 0.7f);
            time += beat;
        }
    }
    return tune.AddRoom(1.4f, 0.22f).Encode(0.45f);
}

// A thud, its echo in the hills, and the crackle of the sparks.
ByteArray MakeBang() {
    CSynth bang(2.6f);
    bang.AddTone({.envelope = {.decay = 0.12f}, .frequency = 85, .glide = -2});
    bang.AddNoise(
        {.envelope = {.decay = 0.07f, .gain = 1.5f}, .frequency = 500, .glide = -3, .resonance = 0.5f});
    CRandom random(9);
    for (int i = 0; i < 40; ++i)
        bang.AddNoise({{Pick(random, 0.35f, 1.5f), 0.001f, 0, 0.003f, Pick(random, 0.04f, 0.2f)},
                       3200,
                       0,
                       1,
                       random.GetUnsigned()});
    return bang.AddRoom(1.8f, 0.35f).Encode(0.6f);
}

// Fades in, since maps begin with it.
ByteArray WriteLoop(FileId clip) {
    constexpr int32_t START = -4000, FULL = 0, SWELL_MS = 1500;
    CScriptWriter script;
    script.Category("ambient").Push(0).Do(OP_DURATION);
    script.Push(0).Push(START).Do(OP_VOLKEY).Push(SWELL_MS).Push(FULL).Do(OP_VOLKEY);
    return script.Push(script.Name(clip)).Do(OP_PLAY).Do(OP_WAITCHILD).Save();
}

// Calls at varying positions, pitches and intervals.
ByteArray WriteCalls(std::string_view category, FileId firstClip, uint32_t clips, int32_t shortestMs,
                     int32_t longestMs) {
    CScriptWriter script;
    for (uint32_t i = 0; i < clips; ++i) script.Name(firstClip + i);
    script.PushRandom(shortestMs, longestMs).Do(OP_WAIT).Category(category);
    script.PushRandom(-80, 80).Do(OP_PAN).PushRandom(88, 112).Do(OP_PITCH).PushRandom(35, 100).Do(OP_VOLUME);
    return script.PushRandom(0, clips - 1).Do(OP_PLAY).Repeat().Save();
}

ByteArray WriteTune() {
    constexpr int32_t pauseMs = 9000;
    CScriptWriter script;
    script.Category("tune").Push(script.Name(SCENERY_FILE_TUNE)).Do(OP_PLAY).Do(OP_WAITCHILD);
    return script.Push(pauseMs).Do(OP_WAIT).Repeat().Save();
}

}  // namespace

void SceneryListSounds(CCatalog& catalog) {
    catalog.Add(SCENERY_FILE_WIND, "Scenery/Wind", MakeWind);
    catalog.Add(SCENERY_FILE_LAPPING, "Scenery/Lapping", MakeLapping);
    catalog.Add(SCENERY_FILE_TUNE, "Scenery/Tune", MakeTune);
    catalog.Add(SCENERY_FILE_BANG, "Scenery/Bang", MakeBang);
    for (uint32_t i = 0; i < SCENERY_BIRDS; ++i)
        catalog.Add(SCENERY_FILE_BIRDS + i, StrPrintf("Scenery/Bird%u", i), [i] { return MakeBird(i); });

    const auto getScript = [](uint32_t ambience) { return SCENERY_FILE_AMBIENCES + ambience; };
    catalog.Add(getScript(AMBIENCE_WIND), "Scenery/WindScript", [] { return WriteLoop(SCENERY_FILE_WIND); });
    catalog.Add(getScript(AMBIENCE_LAPPING), "Scenery/LappingScript",
                [] { return WriteLoop(SCENERY_FILE_LAPPING); });
    catalog.Add(getScript(AMBIENCE_BIRDS), "Scenery/BirdsScript",
                [] { return WriteCalls("ambient", SCENERY_FILE_BIRDS, SCENERY_BIRDS, 900, 4500); });
    catalog.Add(getScript(AMBIENCE_TUNE), "Scenery/TuneScript", WriteTune);
    catalog.Add(SCENERY_FILE_FIREWORKS_SOUND, "Scenery/FireworksScript",
                [] { return WriteCalls("fight", SCENERY_FILE_BANG, 1, 250, 1200); });
}
