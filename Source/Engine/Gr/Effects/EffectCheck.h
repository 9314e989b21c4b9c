// A model's data can say what no effect can do. Then the log tells, and the nearest that works takes its
// place.
#pragma once

#include <algorithm>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Effects/GrEffect.h"

inline GrRange EffectCheckRange(const char* name, const GrRange& range) {
    if (range.min <= range.max) return range;
    LogPrintfThrottled(LOG_ERROR, "An effect's %s is from %g to %g", name, range.min, range.max);
    // What is not a number compares as neither.
    return range.max < range.min ? GrRange{range.max, range.min} : GrRange{0, 0};
}

inline GrRange EffectCheckPositive(const char* name, const GrRange& range) {
    constexpr float least = 1e-3f;
    const GrRange checked = EffectCheckRange(name, range);
    if (checked.min > 0) return checked;
    LogPrintfThrottled(LOG_ERROR, "An effect's %s is %g", name, range.min);
    return {least, std::max(least, checked.max)};
}
inline float EffectCheckPositive(const char* name, float value) {
    return EffectCheckPositive(name, {value, value}).min;
}
