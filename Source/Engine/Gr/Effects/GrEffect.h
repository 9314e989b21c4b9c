// What the descriptions of effects have in common.
#pragma once

#include <cstdint>

// A random value between the two. `min` is never above `max`.
struct GrRange {
    float min, max;
};

// What something has at an age, in seconds. Between two keys it changes evenly.
template <class T>
struct TGrKey {
    float time;
    T value;
};
using GrColorKey = TGrKey<uint32_t>;  // ARGB 8888
using GrScaleKey = TGrKey<float>;
