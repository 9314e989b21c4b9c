// First-in first-out queue in a ring that only grows.
#pragma once

#include "Base/Rtl/Array.h"

template <class T>
class TFifo {
public:
    size_t Count() const { return m_count; }
    bool IsEmpty() const { return !m_count; }
    void Push(T item) {
        if (m_count == m_ring.Count()) Reserve(std::max<size_t>(8, m_count * 2));
        m_ring[(m_head + m_count) % m_ring.Count()] = std::move(item);
        ++m_count;
    }
    T Pop() {
        ASSERT(m_count);
        T item = std::move(m_ring[m_head]);
        m_head = (m_head + 1) % m_ring.Count();
        --m_count;
        return item;
    }
    void Reserve(size_t count) {
        if (count <= m_ring.Count()) return;
        std::rotate(m_ring.begin(), m_ring.begin() + static_cast<ptrdiff_t>(m_head), m_ring.end());
        m_head = 0;
        m_ring.SetCount(count);
    }

private:
    TArray<T> m_ring;
    size_t m_head = 0;
    size_t m_count = 0;
};
