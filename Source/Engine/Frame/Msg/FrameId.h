// Names a frame. An id never names another one, however long it is kept.
//
// When its frame is destroyed an id is inert until the next tick: commands do nothing, questions give zeros,
// and what gives a frame gives an inert id. So a handler needn't check whether a call has destroyed its
// frame. After that tick only FrameIsValid, FrameDestroy and FrameDestroyChildren take the id.
#pragma once

#include <compare>
#include <cstdint>

class FrameId {
public:
    // No frame. Where a parent is asked for it means the root.
    constexpr FrameId() = default;

    // False for no frame, and for the id that stands for a relative of a destroyed one.
    constexpr explicit operator bool() const { return m_slot != 0; }
    constexpr auto operator<=>(const FrameId&) const = default;

private:
    friend class CFrameTable;
    constexpr FrameId(uint32_t slot, uint32_t generation) : m_slot(slot), m_generation(generation) {}

    uint32_t m_slot = 0;
    uint32_t m_generation = 0;
};
