// Priority queue of borrowed elements: a binary heap whose elements know their place, so any of them can be
// removed or given a new priority. Searches rely on the order among equal priorities, so the exact steps of
// adding and removing are part of the type.
//
//     struct Node { TPriQEntry<Node> open; };
//     TPriQ<Node, &Node::open> queue;                 // smallest priority on top; std::greater: largest
#pragma once

#include <functional>

#include "Base/Rtl/Array.h"

// Removes its element from the queue when it is destroyed.
template <class T, class Priority = float>
class TPriQEntry {
public:
    TPriQEntry() = default;
    TPriQEntry(const TPriQEntry&) = delete;
    TPriQEntry& operator=(const TPriQEntry&) = delete;
    ~TPriQEntry() {
        if (IsLinked()) m_remove(m_queue, m_index);
    }

    bool IsLinked() const { return m_queue != nullptr; }
    Priority GetPriority() const { return m_priority; }

private:
    template <class U, auto Entry, class Before>
    friend class TPriQ;

    void* m_queue = nullptr;
    void (*m_remove)(void* queue, size_t index) = nullptr;
    size_t m_index = 0;
    Priority m_priority{};
};

template <class T, auto Entry, class Before = std::less<>>
class TPriQ {
public:
    using Priority = decltype((std::declval<T&>().*Entry).GetPriority());

    TPriQ() = default;
    TPriQ(const TPriQ&) = delete;
    TPriQ& operator=(const TPriQ&) = delete;
    ~TPriQ() { Clear(); }

    bool IsEmpty() const { return m_heap.IsEmpty(); }
    size_t Count() const { return m_heap.Count(); }
    T* Top() const { return IsEmpty() ? nullptr : m_heap[0]; }
    void Reserve(size_t count) { m_heap.Reserve(count); }

    void Add(T& element, Priority priority) {
        auto& entry = element.*Entry;
        ASSERT(!entry.IsLinked());
        entry.m_queue = this;
        entry.m_remove = [](void* queue, size_t index) { static_cast<TPriQ*>(queue)->RemoveAt(index); };
        entry.m_priority = priority;
        m_heap.Add(&element);
        MoveUp(m_heap.Count() - 1, &element);
    }
    void Remove(T& element) {
        ASSERT((element.*Entry).m_queue == this);
        RemoveAt((element.*Entry).m_index);
    }
    // Null when empty.
    T* Pop() {
        T* top = Top();
        if (top) RemoveAt(0);
        return top;
    }
    void Clear() {
        for (T* element : m_heap) (element->*Entry).m_queue = nullptr;
        m_heap.Clear();
    }

private:
    static bool IsBefore(const T* a, const T* b) {
        return Before()((a->*Entry).m_priority, (b->*Entry).m_priority);
    }
    void Put(size_t index, T* element) {
        m_heap[index] = element;
        (element->*Entry).m_index = index;
    }
    size_t MoveUp(size_t index, T* element) {
        while (index) {
            const size_t parent = (index - 1) / 2;
            if (!IsBefore(element, m_heap[parent])) break;
            Put(index, m_heap[parent]);
            index = parent;
        }
        Put(index, element);
        return index;
    }
    void MoveDown(size_t index, T* element) {
        for (;;) {
            size_t child = index * 2 + 1;
            if (child >= m_heap.Count()) break;
            if (child + 1 < m_heap.Count() && IsBefore(m_heap[child + 1], m_heap[child])) ++child;
            if (IsBefore(element, m_heap[child])) break;
            Put(index, m_heap[child]);
            index = child;
        }
        Put(index, element);
    }
    void RemoveAt(size_t index) {
        (m_heap[index]->*Entry).m_queue = nullptr;
        T* last = m_heap.Pop();
        if (index == m_heap.Count()) return;
        if (MoveUp(index, last) == index) MoveDown(index, last);
    }

    TArray<T*> m_heap;
};
