// A set of ids other than 0 that answers quickly: a table with open addressing, at most two thirds full.
#pragma once

#include <bit>
#include <cstdint>

#include "Base/Rtl/Array.h"

class CIdCache {
public:
    explicit CIdCache(size_t expectedCount = 8) { Init(expectedCount); }

    void Init(size_t expectedCount) {
        m_slots.Clear();
        m_slots.SetCount(std::bit_ceil(std::max<size_t>(expectedCount, 2) * 2));
        m_count = 0;
    }
    void Add(uint32_t id) {
        ASSERT(id);
        uint32_t& slot = m_slots[FindSlot(id)];
        if (slot) return;
        slot = id;
        if (++m_count * 3 > m_slots.Count() * 2) Grow();
    }
    void AddArray(std::span<const uint32_t> ids) {
        for (const uint32_t id : ids) Add(id);
    }
    bool Contains(uint32_t id) const { return id && m_slots[FindSlot(id)]; }
    void Clear() { std::fill(m_slots.begin(), m_slots.end(), 0), m_count = 0; }
    size_t Count() const { return m_count; }

private:
    // The id's slot, or the free one where it belongs.
    size_t FindSlot(uint32_t id) const {
        const size_t mask = m_slots.Count() - 1;
        // Neighbouring ids are common, so they are spread by the golden ratio.
        size_t slot = id * 0x9E3779B97F4A7C15 >> 32 & mask;
        while (m_slots[slot] && m_slots[slot] != id) slot = (slot + 1) & mask;
        return slot;
    }
    void Grow() {
        const TArray<uint32_t> ids = std::exchange(m_slots, {});
        Init(ids.Count());
        for (const uint32_t id : ids)
            if (id) Add(id);
    }

    TArray<uint32_t> m_slots;
    size_t m_count = 0;
};
