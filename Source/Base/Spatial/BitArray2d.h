// A table of two-bit values that grows as it is written: what holds between each two of many things.
// Everything starts as 0.
//
//     BitArray2d contacts;
//     contacts.Set(agent, other, CONTACT_TOUCHING);
#pragma once

#include <cstdint>

#include "Base/Rtl/Array.h"

class BitArray2d {
public:
    uint32_t Get(size_t i, size_t j) const {
        if (i / PER_WORD >= m_blocks.Count() || j >= m_blocks[i / PER_WORD].Count()) return 0;
        return m_blocks[i / PER_WORD][j] >> Shift(i) & VALUE_MASK;
    }
    void Set(size_t i, size_t j, uint32_t value) {
        ASSERT(value <= VALUE_MASK);
        const uint32_t change = Get(i, j) ^ value;
        if (!change) return;
        if (i / PER_WORD >= m_blocks.Count()) m_blocks.SetCount(i / PER_WORD + 1);
        TArray<uint32_t>& words = m_blocks[i / PER_WORD];
        if (j >= words.Count()) words.SetCount(j + 1);
        words[j] ^= change << Shift(i);
    }
    void Clear() { m_blocks.Clear(); }

private:
    static constexpr size_t PER_WORD = 16;
    static constexpr uint32_t VALUE_MASK = 3;

    static uint32_t Shift(size_t i) { return 2 * (i % PER_WORD); }

    TArray<TArray<uint32_t>> m_blocks;
};
