// Outdoor sounds. A map starts each sound only once, so each is a script that runs forever.

#include "Base/Rtl/Random.h"
#include "Sandbox/Content/Audio/ScriptWriter.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Sandbox/Content/Scenery/Tunes.h"

namespace {

float Choose(CRandom& random, float low, float high) { return PaintMix(low, high, random.GetFloat()); }

// Low noise with gusts, followed by rustling leaves.
ByteArray MakeWind() {
    constexpr float seconds = 14;
    CSynth wind(seconds);
    wind.AddNoise({.envelope = {.hold = seconds, .gain = 0.6f}, .frequency = 190, .resonance = 0.6f});
    CRandom random(3);
    for (float start = 0.5f; start < seconds - 4; start += Choose(random, 2.2f, 3.6f)) {
        const float gain = Choose(random, 0.35f, 0.8f), attack = Choose(random, 1.1f, 1.9f);
        wind.AddNoise(
            {{start, attack, 0.2f, 1.1f, gain}, Choose(random, 330, 520), 0.08f, 2.2f, random.GetUnsigned()});
        wind.AddNoise({{start + 0.5f, attack, 0, 0.8f, gain * 0.08f}, 3600, 0, 0.8f, random.GetUnsigned()});
    }
    return wind.MakeLoop(2).Encode();
}

// Each wave swells, hisses over the sand, and leaves some bubbles.
ByteArray MakeLapping() {
    constexpr float seconds = 12;
    CSynth water(seconds);
    water.AddNoise({.envelope = {.hold = seconds, .gain = 0.1f}, .frequency = 420});
    CRandom random(7);
    for (float start = 0.3f; start < seconds - 1.5f; start += Choose(random, 1.5f, 2.6f)) {
        const float gain = Choose(random, 0.5f, 1);
        water.AddNoise({{start, 0.55f, 0, 0.3f, gain}, 380, 0.6f, 1.3f, random.GetUnsigned()});
        water.AddNoise(
            {{start + 0.4f, 0.3f, 0, 0.55f, gain * 0.16f}, 2600, 0.3f, 0.7f, random.GetUnsigned()});
        for (int i = 0; i < 9; ++i)
            water.AddTone(
                {{start + Choose(random, 0.35f, 1.3f), 0.003f, 0, 0.014f, gain * Choose(random, 0.02f, 0.1f)},
                 Choose(random, 450, 1500),
                 14});
    }
    return water.MakeLoop(1).Encode();
}

// A song has a few series of similar notes, each gliding up or down.
ByteArray MakeBird(uint32_t bird) {
    CRandom random(100 + 17 * bird);
    CSynth song(2.6f);
    for (float time = 0.02f; time < 1.2f; time += Choose(random, 0.04f, 0.16f)) {
        const float length = Choose(random, 0.03f, 0.13f), frequency = Choose(random, 2300, 4600);
        const float glide = Choose(random, -0.4f, 0.35f) / length, fall = Choose(random, -0.03f, 0.015f);
        for (int note = 0; note < 0.3f / length; ++note, time += length * 1.7f)
            song.AddTone({{time, length * 0.35f, length * 0.4f, length * 0.12f, Choose(random, 0.6f, 1)},
                          frequency * (1 + fall * note),
                          glide});
    }
    return song.AddRoom(0.7f, 0.2f).Encode();
}

// A thud, its echo in the hills, and the crackle of the sparks.
ByteArray MakeBang() {
    CSynth bang(2.6f);
    bang.AddTone({.envelope = {.decay = 0.12f}, .frequency = 85, .glide = -2});
    bang.AddNoise(
        {.envelope = {.decay = 0.07f, .gain = 1.5f}, .frequency = 500, .glide = -3, .resonance = 0.5f});
    CRandom random(9);
    for (int i = 0; i < 40; ++i)
        bang.AddNoise({{Choose(random, 0.35f, 1.5f), 0.001f, 0, 0.003f, Choose(random, 0.04f, 0.2f)},
                       3200,
                       0,
                       1,
                       random.GetUnsigned()});
    return bang.AddRoom(1.8f, 0.35f).Encode();
}

// Fades in, since maps begin with it.
ByteArray WriteLoop(FileId clip, ESoundRoom room, int32_t volume) {
    constexpr int32_t START = -4000, SWELL_MS = 1500;
    CScriptWriter script;
    script.Room(room).Category("ambient").Push(0).Do(OP_DURATION);
    script.Push(0).Push(START).Do(OP_VOLKEY).Push(SWELL_MS).Push(volume).Do(OP_VOLKEY);
    return script.Push(script.Name(clip)).Do(OP_PLAY).Do(OP_WAITCHILD).Save();
}

// Calls at varying positions, pitches and intervals.
ByteArray WriteCalls(CScriptWriter script, std::string_view category, FileId firstClip, uint32_t clips,
                     int32_t shortestMs, int32_t longestMs) {
    for (uint32_t i = 0; i < clips; ++i) script.Name(firstClip + i);
    script.PushRandom(shortestMs, longestMs).Do(OP_WAIT).Category(category);
    script.PushRandom(-80, 80).Do(OP_PAN).PushRandom(88, 112).Do(OP_PITCH).PushRandom(35, 100).Do(OP_VOLUME);
    return script.PushRandom(0, clips - 1).Do(OP_PLAY).Repeat().Save();
}

// One tune after the other, with pauses, and never the same twice in a row.
ByteArray WriteTunes() {
    constexpr int32_t PAUSE_MIN_MS = 8000, PAUSE_MAX_MS = 20'000, NONE = -1;
    constexpr uint8_t PLAYED = 0;
    CScriptWriter script;
    for (uint32_t i = 0; i < SCENERY_TUNES; ++i) script.Name(SCENERY_FILE_TUNES + i);
    script.Push(NONE).Store(PLAYED);
    const uint16_t next = script.Here();
    script.Category("tune").Load(PLAYED).Push(0).Push(SCENERY_TUNES - 1).Do(OP_RANDX).Store(PLAYED);
    script.Load(PLAYED).Do(OP_PLAY).Do(OP_WAITCHILD).PushRandom(PAUSE_MIN_MS, PAUSE_MAX_MS).Do(OP_WAIT);
    return script.Jump(OP_JMP, next).Save();
}

}  // namespace

void SceneryListSounds(CCatalog& catalog) {
    catalog.Add(SCENERY_FILE_WIND, "Scenery/Wind", MakeWind);
    catalog.Add(SCENERY_FILE_LAPPING, "Scenery/Lapping", MakeLapping);
    for (uint32_t i = 0; i < SCENERY_TUNES; ++i)
        catalog.Add(SCENERY_FILE_TUNES + i, StrPrintf("Scenery/Tune%u", i),
                    [i] { return MusicMake(SceneryGetTunes()[i]); });
    catalog.Add(SCENERY_FILE_BANG, "Scenery/Bang", MakeBang);
    for (uint32_t i = 0; i < SCENERY_BIRDS; ++i)
        catalog.Add(SCENERY_FILE_BIRDS + i, StrPrintf("Scenery/Bird%u", i), [i] { return MakeBird(i); });

    const auto getScript = [](uint32_t ambience) { return SCENERY_FILE_AMBIENCES + ambience; };
    constexpr struct {
        EAmbience ambience;
        const char* name;
        FileId clip;
        ESoundRoom room;
        int32_t volume = 0;  // in hundredths of decibels
    } LOOPS[] = {{AMBIENCE_WIND, "Scenery/WindScript", SCENERY_FILE_WIND, SOUND_ROOM_FIELD},
                 {AMBIENCE_LAPPING, "Scenery/LappingScript", SCENERY_FILE_LAPPING, SOUND_ROOM_FIELD},
                 {AMBIENCE_STREET, "Scenery/StreetScript", SCENERY_FILE_WIND, SOUND_ROOM_STREET, -700},
                 {AMBIENCE_VAULT, "Scenery/VaultScript", SCENERY_FILE_WIND, SOUND_ROOM_HALL, -700}};
    for (const auto& [ambience, name, clip, room, volume] : LOOPS)
        catalog.Add(getScript(ambience), name,
                    [clip, room, volume] { return WriteLoop(clip, room, volume); });
    catalog.Add(getScript(AMBIENCE_BIRDS), "Scenery/BirdsScript", [] {
        return WriteCalls(CScriptWriter().Room(SOUND_ROOM_WOOD), "ambient", SCENERY_FILE_BIRDS, SCENERY_BIRDS,
                          900, 4500);
    });
    catalog.Add(getScript(AMBIENCE_TUNE), "Scenery/TunesScript", WriteTunes);
    catalog.Add(SCENERY_FILE_FIREWORKS_SOUND, "Scenery/FireworksScript",
                [] { return WriteCalls({}, "fight", SCENERY_FILE_BANG, 1, 250, 1200); });
}
