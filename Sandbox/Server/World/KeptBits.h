// A set of numbers, as a member of a keepsake (Keepsakes.h). Its words can be sent as they are.
//
//     TKeptBits<MISSIONS> seen;
//     if (seen.Add(mission)) Congratulate(player);
#pragma once

#include <array>
#include <cstdint>

// The numbers are below COUNT.
template <uint32_t COUNT>
struct TKeptBits {
    std::array<uint32_t, (COUNT + 31) / 32> words = {};

    bool Has(uint32_t number) const { return words[number / 32] >> number % 32 & 1; }
    // Returns whether it is new.
    bool Add(uint32_t number) {
        const bool isNew = !Has(number);
        words[number / 32] |= 1u << number % 32;
        return isNew;
    }
};
