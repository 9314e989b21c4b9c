#include "Base/Rtl/BitArray.h"

#include <bit>
#include <cstring>

void CBitArray::Set(size_t bit) {
    if (bit / 32 >= m_words.Count()) m_words.SetCount(bit / 32 + 1);
    m_words[bit / 32] |= 1u << (bit % 32);
}

void CBitArray::Clear(size_t bit) {
    if (bit / 32 >= m_words.Count()) return;
    m_words[bit / 32] &= ~(1u << (bit % 32));
    Trim();
}

void CBitArray::SetBytes(std::span<const std::byte> bytes) {
    m_words.Clear();
    m_words.SetCount((bytes.size() + 3) / 4);
    if (!bytes.empty()) std::memcpy(m_words.data(), bytes.data(), bytes.size());
    Trim();
}

std::optional<size_t> CBitArray::FindFirstSet(size_t from) const {
    for (size_t word = from / 32; word < m_words.Count(); ++word) {
        const uint32_t bits = m_words[word] & (word == from / 32 ? ~0u << (from % 32) : ~0u);
        if (bits) return word * 32 + static_cast<size_t>(std::countr_zero(bits));
    }
    return {};
}

size_t CBitArray::FindFirstClear(size_t from) const {
    while (Test(from)) {
        // The clear bits that shift in from above look like one behind this word.
        from += static_cast<size_t>(std::countr_one(m_words[from / 32] >> (from % 32)));
    }
    return from;
}

void CBitArray::Trim() {
    while (!m_words.IsEmpty() && !m_words.Top()) m_words.Pop();
}
