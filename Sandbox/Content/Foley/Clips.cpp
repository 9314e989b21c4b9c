#include "Sandbox/Content/Foley/Clips.h"

#include <cmath>

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Music/Tune.h"

namespace {

// A synthesiser that varies each layer slightly with the seed.
class CTake {
public:
    CTake(float seconds, uint32_t seed) : m_synth(seconds), m_random(977 * seed + 13) {}

    float Pick(float low, float high) { return low + (high - low) * m_random.GetFloat(); }

    CTake& Hiss(SynthEnvelope envelope, float frequency, float glide = 0, float resonance = 0.8f) {
        m_synth.AddNoise(
            {envelope, frequency * Pick(0.88f, 1.12f), glide, resonance, m_random.GetUnsigned()});
        return *this;
    }
    CTake& Ring(SynthEnvelope envelope, float frequency, std::span<const SynthPartial> partials,
                float glide = 0) {
        m_synth.AddTone({envelope, frequency * Pick(0.94f, 1.06f), glide, partials});
        return *this;
    }
    CTake& Thud(float start, float frequency, float decay, float gain = 1) {
        return Ring({start, 0.002f, 0, decay, gain}, frequency, SYNTH_PURE, -0.35f / decay);
    }
    // Many small knocks that fade out: noise, or tones with the given partials.
    CTake& Scatter(uint32_t count, float seconds, float frequency, float gain,
                   std::span<const SynthPartial> partials = {}) {
        for (uint32_t i = 0; i < count; ++i) {
            const float late = Pick(0, 1), pitch = frequency * Pick(0.6f, 1.5f);
            SynthEnvelope envelope = {seconds * late, 0.001f, 0, 0.005f,
                                      gain * (1.1f - late) * Pick(0.4f, 1)};
            if (!partials.empty()) envelope.decay = 0.04f;
            partials.empty() ? Hiss(envelope, pitch, 0, 2) : Ring(envelope, pitch, partials);
        }
        return *this;
    }
    // Notes are semitones above D, the key of all the music.
    CTake& Notes(std::initializer_list<int> notes, float step, SynthEnvelope envelope,
                 std::span<const SynthPartial> partials = SYNTH_STRING) {
        for (const int note : notes) {
            m_synth.AddTone({envelope, 293.66f * std::exp2(float(note) / 12), 0, partials});
            envelope.start += step;
        }
        return *this;
    }

    ByteArray Dry() { return m_synth.Encode(); }
    ByteArray Wet() { return m_synth.AddRoom(0.9f, 0.22f).Encode(); }

private:
    CSynth m_synth;
    CRandom m_random;
};

// A two-pole band-pass filter: one formant of a voice.
struct Formant {
    float frequency, last = 0, beforeLast = 0;

    float Pass(float sample) {
        constexpr float RADIUS = 0.991f;
        const float radians = 2 * MATH_PI * frequency / SYNTH_RATE;
        const float out =
            sample * std::sin(radians) + 2 * RADIUS * std::cos(radians) * last - RADIUS * RADIUS * beforeLast;
        beforeLast = std::exchange(last, out);
        return out;
    }
};

}  // namespace

ByteArray ClipMakeImpact(EClipWeapon weapon, EAvMaterial material, uint32_t seed) {
    CTake take(0.45f, seed + 16 * material);
    const float weight = weapon == CLIP_BLUNT  ? 1.4f
                         : weapon == CLIP_EDGE ? 0.8f
                                               : 0.55f,
                pitch = 1.5f - weight / 2;
    take.Thud(0, 135 * pitch, 0.04f * weight, weight);
    if (weapon == CLIP_EDGE) take.Hiss({0, 0.004f, 0.01f, 0.035f, 0.9f}, 4800, -6, 2);
    if (weapon == CLIP_POINT) take.Hiss({.decay = 0.008f, .gain = 1.4f}, 2600);
    switch (material) {
        case AV_MATERIAL_PLATE: take.Ring({.decay = 0.08f, .gain = 0.5f}, 520 * pitch, SYNTH_METAL); break;
        case AV_MATERIAL_MAIL: take.Scatter(14, 0.13f, 2900, 0.2f, SYNTH_METAL); break;
        case AV_MATERIAL_WOOD: take.Ring({.decay = 0.04f}, 260 * pitch, SYNTH_WOOD); break;
        case AV_MATERIAL_BONE:
        case AV_MATERIAL_SHELL:
            take.Ring({.decay = 0.018f}, 780 * pitch, SYNTH_WOOD).Scatter(6, 0.07f, 2400, 1.5f);
            break;
        case AV_MATERIAL_STONE:
            take.Ring({.decay = 0.025f, .gain = 0.7f}, 1050, SYNTH_WOOD).Scatter(18, 0.25f, 1800, 1);
            break;
        case AV_MATERIAL_SPIRIT: take.Hiss({0, 0.02f, 0, 0.08f, 2}, 1500, -3, 7); break;
        case AV_MATERIAL_FLESH: take.Hiss({.decay = 0.035f, .gain = 2.2f}, 620, -8, 1.5f); break;
        default: take.Hiss({.decay = 0.022f, .gain = 2}, material == AV_MATERIAL_LEATHER ? 1150 : 480); break;
    }
    return take.Dry();
}

ByteArray ClipMake(EFoley sound, uint32_t seed) {
    const auto take = [&](float seconds) { return CTake(seconds, seed + 16 * sound); };
    switch (sound) {
        case FOLEY_SWING: return take(0.35f).Hiss({0, 0.09f, 0, 0.045f}, 520, 6, 2.5f).Dry();
        case FOLEY_BOWSTRING:
            return take(0.45f)
                .Ring({0.08f, 0.002f, 0, 0.06f}, 150, SYNTH_STRING, -1)
                .Hiss({0.08f, 0.01f, 0, 0.05f}, 2400, -4, 2)
                .Dry();
        case FOLEY_CAST:
            return take(1.3f)
                .Hiss({0, 0.5f, 0, 0.15f}, 500, 2.4f, 6)
                .Notes({12, 19}, 0.15f, {0.1f, 0.35f, 0, 0.15f, 0.05f})
                .Wet();
        case FOLEY_BOLT:
            return take(0.8f).Hiss({0, 0.03f, 0, 0.14f}, 2200, -3.5f, 3).Thud(0, 240, 0.07f, 0.3f).Wet();
        case FOLEY_FIRE:
            return take(0.9f).Hiss({0, 0.02f, 0, 0.16f, 2}, 520, -2).Scatter(22, 0.6f, 2800, 0.8f).Dry();
        case FOLEY_FROST:
            return take(0.9f).Thud(0, 200, 0.04f).Scatter(12, 0.3f, 2100, 0.35f, SYNTH_METAL).Wet();
        case FOLEY_SPARK:
            return take(0.7f)
                .Scatter(50, 0.3f, 3600, 2)
                .Ring({.decay = 0.09f, .gain = 0.4f}, 110, SYNTH_STRING)
                .Wet();
        case FOLEY_BLAST:
            return take(1.5f)
                .Thud(0, 80, 0.18f)
                .Hiss({0, 0.005f, 0, 0.2f, 2.5f}, 600, -2.2f)
                .Scatter(26, 0.9f, 1500, 0.5f)
                .Wet();
        case FOLEY_HEAL: return take(1.6f).Notes({12, 16, 19, 24}, 0.08f, {0, 0.02f, 0, 0.25f}).Wet();
        case FOLEY_BOON:
            return take(1.4f)
                .Notes({7, 14, 19}, 0.06f, {0, 0.12f, 0, 0.22f})
                .Hiss({0, 0.25f, 0, 0.2f}, 1400, 1.5f, 4)
                .Wet();
        case FOLEY_BURDEN:
            return take(1.4f)
                .Notes({-5, -11, -12}, 0.13f, {0, 0.05f, 0, 0.22f})
                .Hiss({0, 0.1f, 0, 0.25f, 2}, 900, -2, 4)
                .Wet();
        case FOLEY_CALL:
            return take(1.5f)
                .Notes({-12, -5}, 0.14f, {0, 0.05f, 0.3f, 0.12f})
                .Notes({0}, 0, {.decay = 0.3f, .gain = 0.4f}, SYNTH_METAL)
                .Wet();
        case FOLEY_FANFARE:
            return take(2.8f)
                .Notes({0, 7, 12, 14, 16}, 0.11f, {.decay = 0.25f})
                .Notes({-12, 7, 16, 19, 24}, 0.02f, {0.66f, 0.01f, 0.1f, 0.45f, 0.7f})
                .Wet();
        case FOLEY_FIZZLE:
            return take(0.6f).Hiss({.decay = 0.1f}, 2600, -5, 5).Scatter(10, 0.25f, 1700, 0.7f).Dry();
        case FOLEY_SPLASH:
            return take(0.9f)
                .Hiss({0, 0.02f, 0, 0.14f, 2}, 1300, 1)
                .Scatter(14, 0.5f, 800, 0.25f, SYNTH_PURE)
                .Dry();
        case FOLEY_CREAK: {
            CTake hinge = take(1);
            for (float time = 0; time < 0.55f; time += 0.028f - 0.035f * time)
                hinge.Ring({time, 0.001f, 0, 0.006f, 0.3f + time}, 520 + 500 * time, SYNTH_WOOD);
            return hinge.Ring({0.68f, 0.002f, 0, 0.05f, 1.5f}, 150, SYNTH_WOOD).Dry();
        }
        case FOLEY_RATCHET: {
            CTake pawl = take(0.9f);
            for (float time = 0; time < 0.45f; time += 0.075f)
                pawl.Ring({time, 0.001f, 0, 0.012f}, 900, SYNTH_METAL);
            return pawl.Ring({0.52f, 0.002f, 0, 0.05f, 2}, 170, SYNTH_WOOD).Dry();
        }
        case FOLEY_COINS: return take(0.6f).Scatter(11, 0.3f, 2000, 1, SYNTH_METAL).Dry();
        case FOLEY_RUSTLE:
            return take(0.3f).Hiss({0, 0.04f, 0, 0.04f}, 2200).Scatter(5, 0.12f, 1500, 0.4f).Dry();
        case FOLEY_JINGLE: return take(0.35f).Scatter(7, 0.1f, 2600, 1, SYNTH_METAL).Dry();
        case FOLEY_STEP_EARTH:
            return take(0.25f)
                .Thud(0, 95, 0.022f)
                .Hiss({0, 0.008f, 0, 0.03f}, 900)
                .Scatter(9, 0.09f, 3000, 0.4f)
                .Dry();
        case FOLEY_STEP_STONE:
            return take(0.25f)
                .Ring({.decay = 0.016f}, 190, SYNTH_WOOD)
                .Hiss({0.03f, 0.002f, 0, 0.012f, 0.7f}, 2400)
                .Dry();
        default:
            return take(0.45f)
                .Hiss({0, 0.03f, 0, 0.07f, 2}, 1100, 2)
                .Scatter(5, 0.2f, 700, 0.25f, SYNTH_PURE)
                .Dry();
    }
}

// A source and filters: a buzz with some breath, through the three formants of a vowel.
ByteArray ClipMakeCry(EFoleyVoice voice, EFoleyCry cry, uint32_t seed) {
    constexpr struct {
        float pitch, throat, breath, rattleHertz;
    } VOICES[FOLEY_VOICES] = {{125, 1, 0.25f, 0},   {245, 1.17f, 0.3f, 0}, {150, 0.8f, 0.5f, 31},
                              {85, 0.7f, 0.6f, 24}, {900, 3, 1.5f, 42},    {52, 0.5f, 0.4f, 13},
                              {620, 1.7f, 0.5f, 9}};
    constexpr struct {
        float seconds, rise;
    } CRIES[FOLEY_CRIES] = {{0.17f, 1.05f}, {0.3f, 1.45f}, {0.75f, 1.6f}};
    const auto [pitch, throat, breath, rattleHertz] = VOICES[voice];
    const auto [seconds, rise] = CRIES[cry];
    const float open = 0.85f + 0.2f * float(seed % 2);
    Formant formants[] = {{640 * throat * open}, {1150 * throat}, {2500 * throat}};

    CRandom random(seed + 8 * cry + 1);
    CSynth synth(seconds + 0.02f);
    float phase = 0, index = 0, source = 0;
    for (float& sample : synth.GetSamples()) {
        const float time = index++ / SYNTH_RATE, part = std::min(time / seconds, 1.0f),
                    noise = 2 * random.GetFloat() - 1;
        phase += pitch * rise *
                 (1 + 0.25f * std::sin(MATH_PI * std::sqrt(part)) - 0.3f * part + 0.2f * noise) / SYNTH_RATE;
        source += 0.3f * (2 * (phase - std::floor(phase)) - 1 + breath * (1 + 2 * part) * noise - source);
        const float loudness = std::min(time / 0.025f, 1.0f) * (1 - part * part) *
                               (0.65f + 0.35f * std::cos(2 * MATH_PI * rattleHertz * time));
        for (Formant& formant : formants) sample += formant.Pass(source * loudness);
    }
    return synth.Encode();
}

// Drums and a driving lute, which a reed joins.
ByteArray ClipMakeCombatMusic() {
    constexpr std::string_view CHARGE = R"(
        "Dm"d4f2 | "Dm"e2d2A2 | "C"c4e2 | "C"g2f2e2 |
        "Bb"f4d2 | "Bb"b2a2f2 | "A"a4e2 | "A"^c2e2A2 |)";
    constexpr std::string_view STAND = R"(
        "Gm"b4g2 | "Dm"a2f2d2 | "Gm"g4b2 | "Dm"a4f2 |
        "Bb"f2b2f2 | "C"g2e2c2 | "Dm"f2e2d2 | "A"^c2e2a2 |)";
    constexpr uint32_t DRUMS = MUSIC_WITH_DRUMS, STRINGS = MUSIC_WITH_STRINGS;
    constexpr MusicVerse VERSES[] = {{CHARGE, MUSIC_LUTE, DRUMS},
                                     {CHARGE, MUSIC_REED, DRUMS | STRINGS},
                                     {STAND, MUSIC_DULCIMER, DRUMS | STRINGS},
                                     {CHARGE, MUSIC_REED, DRUMS | STRINGS | MUSIC_WITH_SECOND},
                                     {STAND, MUSIC_REED, DRUMS | STRINGS | MUSIC_WITH_SECOND}};
    return MusicMake(
        {.verses = VERSES, .sharps = -1, .eighthSeconds = 0.17f, .harp = "020313", .drums = "DksDsk"});
}
