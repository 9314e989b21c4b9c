// The effects that are active on a model: at most four, of which the largest stay.
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <functional>

class ModelEffectSet {
public:
    // Add and Remove return whether the set has changed.
    bool Add(uint8_t id) {
        const auto place = std::ranges::lower_bound(m_ids, id, std::greater());
        if (place == m_ids.end() || *place == id) return false;
        std::shift_right(place, m_ids.end(), 1);
        *place = id;
        return true;
    }
    bool Remove(uint8_t id) {
        const auto place = std::ranges::find(m_ids, id);
        if (!id || place == m_ids.end()) return false;
        std::shift_left(place, m_ids.end(), 1);
        m_ids.back() = 0;
        return true;
    }

    // As the effects file names the set: the largest in the lowest byte.
    uint32_t GetKey() const { return std::bit_cast<uint32_t>(m_ids); }

private:
    std::array<uint8_t, 4> m_ids{};  // falling, and filled up with 0
};
