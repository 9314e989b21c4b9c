#include "Engine/Gr/Fnt/FntLevels.h"

#include <algorithm>
#include <numeric>

void FntHistogram::Add(std::span<const std::byte> record) {
    CFntReader reader(record);
    for (FntSpan span; reader.Next(span);) counts[span.coverage] += span.count;
}

uint32_t FntHistogram::GetPercentile(uint32_t first, uint32_t last, uint32_t percent) const {
    ASSERT(first <= last && last < counts.size());
    const uint64_t total = std::accumulate(&counts[first], &counts[last] + 1, uint64_t{0});
    if (!total) return first;
    uint64_t target = total * percent / 100;
    for (uint32_t value = first; value < last; ++value) {
        if (target < counts[value]) return value;
        target -= counts[value];
    }
    return last;
}

uint32_t FntHistogram::GetMode(uint32_t first, uint32_t last) const {
    ASSERT(first <= last && last < counts.size());
    return static_cast<uint32_t>(std::max_element(&counts[first], &counts[last] + 1) - counts.data());
}

FntLevels FntLevelsFit(std::span<const FntHistogram* const> ranges) {
    FntLevels levels;
    if (ranges.empty()) return levels;
    uint32_t base = 255, opaque = 0, bright = 0;
    for (const FntHistogram* histogram : ranges) {
        base = std::min(base, histogram->GetMode(histogram->GetPercentile(1, 254, 50), 254));
        opaque = std::max(opaque, histogram->GetPercentile(1, base > 1 ? base - 1 : base, 90));
        bright = std::max(bright, histogram->GetPercentile(std::min(base + 1, 255u), 255, 95));
    }
    levels.opaque = static_cast<uint8_t>(opaque);
    levels.base = static_cast<uint8_t>(base);
    levels.bright = static_cast<uint8_t>(std::max(base, bright));
    return levels;
}
