// Model time, and the key tracks of everything that a model file animates.
//
//     const TModelTrack<float> flicker = {{0, ModelTicks(0.5f)}, {1.0f, 0.6f}};
#pragma once

#include <cstdint>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

constexpr int32_t MODEL_TICKS_PER_SECOND = 100000;

// Towards zero. What 32 bits can't hold becomes their nearest value, and what is not a number becomes 0.
constexpr int32_t ModelTicks(float seconds) {
    const float ticks = seconds * MODEL_TICKS_PER_SECOND;
    if (ticks >= 0x1p31f) return INT32_MAX;
    if (ticks <= -0x1p31f) return INT32_MIN;
    return ticks == ticks ? static_cast<int32_t>(ticks) : 0;
}
constexpr float ModelSeconds(int32_t ticks) { return static_cast<float>(ticks) * 0.00001f; }

// A track from a file has no keys or at least two. Its times increase, strictly but in named tracks; the
// distance from the first to the last fits 32 signed bits, and its floats are finite.
template <class T>
struct TModelTrack {
    TArray<int32_t> times;
    TArray<T> values;  // one for each time

    size_t Count() const { return times.Count(); }
    bool IsEmpty() const { return times.IsEmpty(); }
    void Add(int32_t time, const T& value) {
        times.Add(time);
        values.Add(value);
    }
    bool operator==(const TModelTrack&) const = default;
};

// A track that materials and effects find by its id.
template <class T>
struct TModelNamedTrack {
    uint32_t id;
    TModelTrack<T> keys;
};

// A moment of a sequence that the game asks for: a step, a blow.
struct ModelActionPoint {
    uint32_t key;
    float seconds;
};
