// The value of a key track at a time. Before its first key and after its last, a track holds their values.
//
//     const float intensity = ModelKeyValue(flicker, time);
#pragma once

#include "Engine/Model/Anim/ModelQuat.h"
#include "Engine/Model/Format/ModelRecords.h"
#include "Engine/Model/Format/ModelTrack.h"

// The last key that isn't later than the time, or the first.
inline size_t ModelKeyFindIndex(std::span<const int32_t> times, int32_t time) {
    // Without branches, which a time would mispredict half of.
    size_t low = 0;
    for (size_t count = times.size(); count > 1; count -= count / 2)
        low += times[low + count / 2] <= time ? count / 2 : 0;
    return low;
}

struct ModelKeySpot {
    size_t index;    // of the key before
    float fraction;  // of the way to the next one
};
// `guess` is any number, and becomes the index. Who keeps it from frame to frame mostly saves the search,
// which in a track of all a skeleton's sequences misses the cache at each step.
inline ModelKeySpot ModelKeyFind(std::span<const int32_t> times, int32_t time, uint32_t* guess = nullptr) {
    ASSERT(times.size() >= 2);
    const auto holds = [&](size_t key) {
        return key + 1 < times.size() && times[key] <= time && time < times[key + 1];
    };
    size_t low = guess ? *guess : 0;
    if (!guess || (!holds(low) && !holds(++low))) {
        if (time <= times.front()) return {0, 0};
        if (time >= times.back()) return {times.size() - 2, 1};
        low = ModelKeyFindIndex(times, time);
    }
    if (guess) *guess = static_cast<uint32_t>(low);
    return {low, static_cast<float>(time - times[low]) / static_cast<float>(times[low + 1] - times[low])};
}

inline float ModelLerp(float a, float b, float f) { return a + f * (b - a); }
inline Coord3f ModelLerp(const Coord3f& a, const Coord3f& b, float f) { return a + (b - a) * f; }
inline Coord4f ModelLerp(const Coord4f& a, const Coord4f& b, float f) {
    return {ModelLerp(a.x, b.x, f), ModelLerp(a.y, b.y, f), ModelLerp(a.z, b.z, f), ModelLerp(a.w, b.w, f)};
}
inline uint8_t ModelLerp(uint8_t a, uint8_t b, float f) {
    return static_cast<uint8_t>(ModelLerp(static_cast<float>(a), static_cast<float>(b), f));
}
inline ModelLightColor ModelLerp(ModelLightColor a, ModelLightColor b, float f) {
    return {ModelLerp(a.r, b.r, f), ModelLerp(a.g, b.g, f), ModelLerp(a.b, b.b, f)};
}

// `otherwise` is for a track without keys.
template <class T>
T ModelKeyValue(const TModelTrack<T>& track, int32_t time, const T& otherwise = {},
                uint32_t* guess = nullptr) {
    if (track.IsEmpty()) return otherwise;
    const auto [index, fraction] = ModelKeyFind(track.times, time, guess);
    const T* keys = track.values.data() + index;
    return fraction == 1 ? keys[1] : ModelLerp(keys[0], keys[1], fraction);
}

inline Coord4f ModelKeyQuat(const TModelTrack<Coord4f>& track, int32_t time,
                            const Coord4f& otherwise = QUAT_IDENTITY, uint32_t* guess = nullptr) {
    if (track.IsEmpty()) return otherwise;
    const auto [index, fraction] = ModelKeyFind(track.times, time, guess);
    const Coord4f* keys = track.values.data() + index;
    return QuatNlerp(keys[0], keys[1], fraction);
}

// ARGB 8888; white for a track without keys.
inline uint32_t ModelKeyColor(const TModelTrack<uint32_t>& track, int32_t time, float alphaScale = 1) {
    if (track.IsEmpty()) return static_cast<uint32_t>(255 * alphaScale) << 24 | 0xFFFFFF;
    const auto [index, fraction] = ModelKeyFind(track.times, time);
    const auto channel = [from = track.values[index], to = track.values[index + 1], f = fraction](int shift) {
        return ModelLerp(static_cast<float>(from >> shift & 0xFF), static_cast<float>(to >> shift & 0xFF), f);
    };
    uint32_t color = static_cast<uint32_t>(alphaScale * channel(24)) << 24;
    for (const int shift : {0, 8, 16}) color |= static_cast<uint32_t>(channel(shift)) << shift;
    return color;
}

// The two times at which a track may be read.
struct ModelMoment {
    int32_t sequenceTime;
    int64_t clock;  // of the module, on which tracks loop by themselves

    int32_t Loop(int32_t length) const { return length > 0 ? static_cast<int32_t>(clock % length) : 0; }
    template <class T>
    int32_t For(const TModelTrack<T>& track, bool bySequence) const {
        if (bySequence) return sequenceTime;
        return track.IsEmpty() ? 0 : Loop(track.times.Top() - track.times[0]);
    }
};

// Null for the id 0, and when no track has it.
template <class T>
const TModelTrack<T>* ModelFindTrack(const TArray<TModelNamedTrack<T>>& tracks, uint32_t id) {
    const auto found = std::ranges::find(tracks, id, &TModelNamedTrack<T>::id);
    return id && found != tracks.end() ? &found->keys : nullptr;
}
