// Pool of elements of one type: quick to make and free, and their addresses stay. Elements that need no
// destructor may be left to go with the pool; others must be freed before.
#pragma once

#include <memory>
#include <new>
#include <utility>

#include "Base/Rtl/Array.h"

template <class T>
class CPool {
public:
    CPool() = default;
    CPool(const CPool&) = delete;
    CPool& operator=(const CPool&) = delete;
    ~CPool() { ASSERT(!m_liveCount || std::is_trivially_destructible_v<T>); }

    template <class... Args>
    T* Alloc(Args&&... args) {
        if (!m_free) AddBlock();
        Cell* cell = m_free;
        m_free = cell->next;
        ++m_liveCount;
        return new (cell->bytes) T(std::forward<Args>(args)...);
    }
    void Free(T* element) {
        if (!element) return;
        element->~T();
        Cell* cell = reinterpret_cast<Cell*>(element);
        cell->next = m_free;
        m_free = cell;
        --m_liveCount;
    }

private:
    union Cell {
        Cell* next;
        alignas(T) std::byte bytes[sizeof(T)];
    };

    // Each block is twice as large as the one before, up to a limit.
    void AddBlock() {
        constexpr size_t limit = std::max<size_t>(512, 32768 / sizeof(Cell));
        const size_t count = std::min<size_t>(limit, size_t(16) << std::min<size_t>(m_blocks.Count(), 16));
        auto block = std::make_unique_for_overwrite<Cell[]>(count);
        for (size_t i = count; i-- > 0;) {
            block[i].next = m_free;
            m_free = &block[i];
        }
        m_blocks.Add(std::move(block));
    }

    TArray<std::unique_ptr<Cell[]>> m_blocks;
    Cell* m_free = nullptr;
    size_t m_liveCount = 0;
};
