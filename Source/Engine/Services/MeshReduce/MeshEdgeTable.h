// Finds a number by the two vertices of an edge. Its size is fixed when it is made.
#pragma once

#include <bit>

#include "Base/Rtl/Array.h"

// The corner after this one in its triangle. An edge has the number of the corner at which it begins.
constexpr size_t MeshNextCorner(size_t corner) { return corner % 3 == 2 ? corner - 2 : corner + 1; }
constexpr size_t MeshPreviousCorner(size_t corner) { return corner % 3 == 0 ? corner + 2 : corner - 1; }

class CMeshEdgeTable {
public:
    static constexpr int32_t NONE = -1;

    explicit CMeshEdgeTable(size_t edgeCount) : m_slots(std::bit_ceil(edgeCount * 2 + 2)) {}

    // The number that the edge has from now on: the first that it was given.
    int32_t Add(uint16_t from, uint16_t to, int32_t number) {
        Slot& slot = m_slots[Search(from, to)];
        if (slot.number == NONE) slot = {Key(from, to), number};
        return slot.number;
    }
    int32_t AddUnordered(uint16_t a, uint16_t b, int32_t number) {
        return Add(std::min(a, b), std::max(a, b), number);
    }
    int32_t Find(uint16_t from, uint16_t to) const { return m_slots[Search(from, to)].number; }

private:
    struct Slot {
        uint32_t key = 0;
        int32_t number = NONE;
    };

    static uint32_t Key(uint32_t from, uint32_t to) { return from << 16 | to; }
    size_t Search(uint16_t from, uint16_t to) const {
        constexpr uint64_t GOLDEN_RATIO = 0x9E3779B97F4A7C15;
        const uint32_t key = Key(from, to);
        const size_t mask = m_slots.size() - 1;
        size_t at = key * GOLDEN_RATIO >> std::countl_zero(mask);
        while (m_slots[at].number != NONE && m_slots[at].key != key) at = (at + 1) & mask;
        return at;
    }

    std::vector<Slot> m_slots;
};
