#include "Engine/Sound/SndReverb.h"

#include <algorithm>
#include <cmath>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"

namespace {

constexpr size_t ZONES_MAX = 4;
constexpr int TESTS_PER_FRAME = 3;
constexpr float EAR_HEIGHT = 120;     // above the listener, who stands on the ground
constexpr float NEAR_SQ = 240 * 240;  // walls don't matter nearer than this
constexpr float FAR_SQ = 35942400;    // where they take the most
constexpr float GAIN_PER_SECOND = 0.5f;

// How a field is read, and the limits that keep it sane.
template <class T>
struct Field {
    T SndReverbProps::*value;
    std::u16string_view key;
    T minimum, maximum;
};
constexpr Field<int32_t> s_levels[] = {
    {&SndReverbProps::roomEffect, u"RoomEffect", -10000, 0},
    {&SndReverbProps::roomEffectHf, u"RoomEffectHF", -10000, 0},
    {&SndReverbProps::roomEffectLf, u"RoomEffectLF", -10000, 0},
    {&SndReverbProps::reflections, u"Reflections", -10000, 1000},
    {&SndReverbProps::reverb, u"Reverb", -10000, 2000},
};
constexpr Field<float> s_numbers[] = {
    {&SndReverbProps::roomRolloffFactor, u"RoomRolloffFactor", 0, 10},
    {&SndReverbProps::decayTime, u"DecayTime", 0.1f, 20.1f},
    {&SndReverbProps::decayHfRatio, u"DecayHFRatio", 0.1f, 2},
    {&SndReverbProps::decayLfRatio, u"DecayLFRatio", 0.1f, 2},
    {&SndReverbProps::reflectionsDelay, u"ReflectionsDelay", 0, 0.3f},
    {&SndReverbProps::echoTime, u"EchoTime", 0.075f, 0.25f},
    {&SndReverbProps::echoDepth, u"EchoDepth", 0, 1},
    {&SndReverbProps::modulationTime, u"ModulationTime", 0.04f, 4},
    {&SndReverbProps::modulationDepth, u"ModulationDepth", 0, 1},
    {&SndReverbProps::reverbDelay, u"ReverbDelay", 0, 1},
    {&SndReverbProps::environmentDiffusion, u"EnvironmentDiffusion", 0, 1},
    {&SndReverbProps::airAbsorptionHf, u"AirAbsorptionHF", -100, 0},
};
constexpr Field<Coord3f> s_pans[] = {
    {&SndReverbProps::reflectionsPan, u"ReflectionsPan", {-1, -1, -1}, {1, 1, 1}},
    {&SndReverbProps::reverbPan, u"ReverbPan", {-1, -1, -1}, {1, 1, 1}},
};

// Calls the function with each number of the record, a pan being three.
template <class Function>
void ForEachField(Function&& function) {
    for (const Field<int32_t>& field : s_levels)
        function(
            [&](auto& props) -> auto& { return props.*field.value; }, field.minimum, field.maximum);
    for (const Field<float>& field : s_numbers)
        function(
            [&](auto& props) -> auto& { return props.*field.value; }, field.minimum, field.maximum);
    for (const Field<Coord3f>& field : s_pans)
        for (float Coord3f::*axis : {&Coord3f::x, &Coord3f::y, &Coord3f::z})
            function(
                [&](auto& props) -> auto& { return (props.*field.value).*axis; }, -1.0f, 1.0f);
}

TArray<SndReverbProps> s_presets;
int s_testsLeft;

}  // namespace

bool SndReverbLoadPresets(const FilePath& path) {
    SndGetState().sendFader.FadeTo(SndGetState().nowMs, 1, 0);
    if (path.IsEmpty()) return false;
    CProfile profile;
    if (!profile.AddFile(path)) {
        LogPrintf(LOG_ERROR, "Sound: Failed to load eax init file %s", path.GetDisplayName());
        return false;
    }
    return SndReverbReadPresets(profile);
}

bool SndReverbReadPresets(const CProfile& profile) {
    for (const ProfileSection& section : profile.GetSections()) {
        if (section.name.empty()) continue;
        SndReverbProps preset;
        for (const Field<int32_t>& field : s_levels)
            preset.*field.value = profile.Get(section.name, field.key).ToInt(preset.*field.value);
        for (const Field<float>& field : s_numbers)
            preset.*field.value = profile.Get(section.name, field.key).ToFloat(preset.*field.value);
        for (const Field<Coord3f>& field : s_pans) {
            const CProfileValue& value = profile.Get(section.name, field.key);
            Coord3f& pan = preset.*field.value;
            pan = {value[0].ToFloat(pan.x), value[1].ToFloat(pan.y), value[2].ToFloat(pan.z)};
        }
        ForEachField([&](auto get, auto minimum, auto maximum) {
            get(preset) = std::clamp(get(preset), minimum, maximum);
        });
        s_presets.Add(preset);
    }
    return !s_presets.IsEmpty();
}

void SndReverbClear() { s_presets.Clear(); }

void SndReverbApply() {
    SndState& state = SndGetState();
    state.environment = {};
    if (!state.isReverbOn) {
        state.environment.roomEffect = SND_SILENT;
        state.environment.roomEffectHf = state.environment.roomEffectLf = 0;
    }
    state.device->SetReverb(state.environment);
}

void SndReverbBlend(std::span<const SndReverbZone> zones) {
    SndReverbProps result;
    bool hasPreset = false;
    ForEachField([&](auto get, auto minimum, auto maximum) {
        auto value = minimum;
        for (const SndReverbZone& zone : zones.first(std::min(zones.size(), ZONES_MAX))) {
            if (zone.preset < 0 || static_cast<size_t>(zone.preset) >= s_presets.Count()) continue;
            hasPreset = true;
            const auto more = get(s_presets[static_cast<size_t>(zone.preset)]) - minimum;
            value += static_cast<decltype(minimum)>(zone.weight * static_cast<float>(more));
        }
        get(result) = std::clamp(value, minimum, maximum);
    });
    if (!hasPreset) return;
    SndState& state = SndGetState();
    if (result == state.environment) return;
    state.environment = result;
    if (state.isReverbOn) state.device->SetReverb(result);
}

void SndReverbBeginFrame() {
    SndState& state = SndGetState();
    state.sendFader.Advance(state.nowMs);
    s_testsLeft = TESTS_PER_FRAME;
}

SndReverbSend SndReverbGetSend(const Coord3f& position, int32_t effects, SndOcclusion& occlusion) {
    SndState& state = SndGetState();
    const bool isDue = !occlusion.isTested || static_cast<int32_t>(state.nowMs - occlusion.nextTestMs) >= 0;
    if (isDue) {
        occlusion.target = 1;
        const Coord3f ear = state.listenerPosition - Coord3f{0, 0, EAR_HEIGHT};  // z points down
        const Coord3f way = position - ear;
        const float distanceSq = MathLengthSq(way);
        if (state.sightTest && state.isReverbOn && distanceSq > NEAR_SQ && state.qualityLevel >= 3 &&
            (s_testsLeft > 0 || !occlusion.isTested)) {
            --s_testsLeft;
            if (state.sightTest(ear, position) < 0.75f)
                occlusion.target = 0.4f - 0.2f * std::min(distanceSq / FAR_SQ, 1.0f);
            occlusion.nextTestMs = state.nowMs + 1500 + static_cast<uint32_t>(state.GetRandom(0, 499));
            if (!occlusion.isTested) occlusion.gain = occlusion.target;
            occlusion.isTested = true;
        }
    }
    const float step = GAIN_PER_SECOND * static_cast<float>(state.elapsedMs) / 1000;
    occlusion.gain += std::clamp(occlusion.target - occlusion.gain, -step, step);

    const int32_t room = std::clamp(state.isReverbOn ? effects : SND_SILENT, SND_SILENT, SND_ROOM_SEND_MAX);
    return {.room = room,
            .roomHf = std::min(room, 0),
            .occlusion =
                std::min(SndVolumeToDb(std::clamp(occlusion.gain, 0.0f, 1.0f)), state.sendFader.GetDb())};
}
