// An amount of gold that is worked out. It stops at the most that a message can carry.
//
//     const VnPrice unit = VnPrice::Round(value * factor);
//     FrameSendMsg(Child(GOLD), GOLD_MSG_SET_AMOUNT, (unit * quantity).gold);
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

struct VnPrice {
    uint32_t gold = 0;

    // Halves go up. What is no amount is nothing.
    static VnPrice Round(double amount) {
        return {amount > 0 ? static_cast<uint32_t>(std::min(std::round(amount), double{UINT32_MAX})) : 0};
    }
    constexpr VnPrice operator*(uint32_t quantity) const {
        return {static_cast<uint32_t>(std::min<uint64_t>(uint64_t{gold} * quantity, UINT32_MAX))};
    }
};
