// Growable set of bits. Bits beyond the last word are clear.
#pragma once

#include <cstdint>
#include <optional>

#include "Base/Rtl/Array.h"

class CBitArray {
public:
    bool Test(size_t bit) const {
        return bit / 32 < m_words.Count() && (m_words[bit / 32] >> (bit % 32) & 1);
    }
    void Set(size_t bit);
    void Clear(size_t bit);
    void ClearAll() { m_words.Clear(); }
    // Replaces the contents by these bytes, the first of which holds bits 0 to 7.
    void SetBytes(std::span<const std::byte> bytes);

    std::optional<size_t> FindFirstSet(size_t from = 0) const;
    size_t FindFirstClear(size_t from = 0) const;
    bool IsEmpty() const { return m_words.IsEmpty(); }
    // Without trailing zero words.
    std::span<const uint32_t> GetWords() const { return {m_words.data(), m_words.Count()}; }

    bool operator==(const CBitArray&) const = default;

private:
    void Trim();

    TArray<uint32_t> m_words;
};
