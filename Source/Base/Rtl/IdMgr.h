// Gives objects small ids that index a table. Id 0 is never given, and the last one freed is given first.
// The objects are borrowed.
#pragma once

#include <cstdint>

#include "Base/Rtl/Array.h"

template <class T>
class TIdMgr {
public:
    uint32_t Add(T* object) {
        ASSERT(object);
        if (m_free.IsEmpty()) return static_cast<uint32_t>(m_refArray.Add(object));
        const uint32_t id = m_free.Pop();
        m_refArray[id] = object;
        return id;
    }
    void Remove(uint32_t id) {
        ASSERT(Find(id));
        m_refArray[id] = nullptr;
        m_free.Add(id);
    }
    // For ids that must be live.
    T* Get(uint32_t id) const {
        T* object = m_refArray[id];
        ASSERT(object);
        return object;
    }
    // For ids that may be stale or come from outside: null when there is no such object.
    T* Find(uint32_t id) const { return id < m_refArray.Count() ? m_refArray[id] : nullptr; }

private:
    TArray<T*> m_refArray{nullptr};
    TArray<uint32_t> m_free;
};
