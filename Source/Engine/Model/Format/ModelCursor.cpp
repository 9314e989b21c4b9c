#include "Engine/Model/Format/ModelCursor.h"

bool CModelCursor::AreFinite(std::span<const std::byte> floats) {
    constexpr float LARGEST = 1e9f;
    bool areFinite = true;
    for (size_t at = 0; at + sizeof(float) <= floats.size(); at += sizeof(float)) {
        float value;
        std::memcpy(&value, floats.data() + at, sizeof(value));
        areFinite &= std::abs(value) <= LARGEST;
    }
    return areFinite;
}

TArray<int32_t> CModelCursor::Checked(TArray<int32_t> times) {
    if (times.IsEmpty()) return times;
    Require(times.Count() >= 2 && int64_t{times.Top()} - times[0] <= INT32_MAX);
    Require(std::ranges::adjacent_find(times, std::greater_equal()) == times.end());
    return times;
}
