// A computed amount of gold, capped at the most that a message can carry.
//
//     const VnPrice unit = VnPrice::Round(value * factor);
//     FrameSendMsg(Child(GOLD), GOLD_MSG_SET_AMOUNT, (unit * quantity).gold);
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

struct VnPrice {
    uint32_t gold = 0;

    // Halves are rounded up. Negative amounts and NaN become 0.
    static VnPrice Round(double amount) {
        return {amount > 0 ? static_cast<uint32_t>(std::min(std::round(amount), double{UINT32_MAX})) : 0};
    }
    constexpr VnPrice operator*(uint32_t quantity) const {
        return {static_cast<uint32_t>(std::min<uint64_t>(uint64_t{gold} * quantity, UINT32_MAX))};
    }
};
