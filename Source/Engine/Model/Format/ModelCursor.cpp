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

bool CModelCursor::HaveShortSpan(std::span<const int32_t> times) {
    return times.empty() || int64_t{times.back()} - times.front() <= INT32_MAX;
}

TArray<int32_t> CModelCursor::Checked(TArray<int32_t> times) {
    Require(times.Count() != 1 && HaveShortSpan(times));
    Require(std::ranges::adjacent_find(times, std::greater_equal()) == times.end());
    return times;
}
