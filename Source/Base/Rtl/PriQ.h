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
    T* Top() const { return IsEmpty() ? nullptr : m_heap[0].element; }
    void Reserve(size_t count) { m_heap.Reserve(count); }

    void Add(T& element, Priority priority) {
        auto& entry = element.*Entry;
        ASSERT(!entry.IsLinked());
        entry.m_queue = this;
        entry.m_remove = [](void* queue, size_t index) { static_cast<TPriQ*>(queue)->RemoveAt(index); };
        entry.m_priority = priority;
        const Slot slot = {priority, &element};
        MoveUp(m_heap.Add(slot), slot);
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
        for (const Slot& slot : m_heap) (slot.element->*Entry).m_queue = nullptr;
        m_heap.Clear();
    }

private:
    // With a copy of its priority, so that sifting reads nothing but the heap.
    struct Slot {
        Priority priority;
        T* element;
    };

    static bool IsBefore(const Slot& a, const Slot& b) { return Before()(a.priority, b.priority); }
    void Put(size_t index, const Slot& slot) {
        m_heap.data()[index] = slot;
        (slot.element->*Entry).m_index = index;
    }
    size_t MoveUp(size_t index, Slot slot) {
        const std::span heap(m_heap);
        while (index) {
            const size_t parent = (index - 1) / 2;
            if (!IsBefore(slot, heap[parent])) break;
            Put(index, heap[parent]);
            index = parent;
        }
        Put(index, slot);
        return index;
    }
    void MoveDown(size_t index, Slot slot) {
        const std::span heap(m_heap);
        for (size_t child; (child = index * 2 + 1) < heap.size(); index = child) {
            // Added rather than tested, since no processor can predict it.
            if (child + 1 < heap.size()) child += IsBefore(heap[child + 1], heap[child]);
            if (IsBefore(slot, heap[child])) break;
            Put(index, heap[child]);
        }
        Put(index, slot);
    }
    void RemoveAt(size_t index) {
        (m_heap[index].element->*Entry).m_queue = nullptr;
        const Slot last = m_heap.Pop();
        if (index == m_heap.Count()) return;
        if (MoveUp(index, last) == index) MoveDown(index, last);
    }

    TArray<Slot> m_heap;
};
