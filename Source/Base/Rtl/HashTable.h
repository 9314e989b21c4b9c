// Intrusive hash table: nodes bring their links, so adding allocates only when the table grows, and a node
// leaves the table by itself when it is destroyed. The caller hashes and compares keys, so a lookup needs no
// key object. Walking the table goes in the order of adding.
//
//     struct Entry { uint32_t fileId; THashLink<Entry> link; };
//     THashTable<Entry, &Entry::link> table;
//     table.Add(entry, HashValue(entry.fileId));
//     Entry* found = table.Find(HashValue(id), [&](const Entry& e) { return e.fileId == id; });
#pragma once

#include <cstdint>
#include <memory>

#include "Base/Rtl/List.h"

template <class T>
class THashLink {
public:
    bool IsLinked() const { return m_all.IsLinked(); }
    void Unlink() {
        m_all.Unlink();
        m_slot.Unlink();
    }

private:
    template <class U, THashLink<U> U::*Link>
    friend class THashTable;

    TLink<THashLink> m_all;
    TLink<THashLink> m_slot;
    T* m_owner = nullptr;
    uint32_t m_hash = 0;
};

template <class T, THashLink<T> T::*Link>
class THashTable {
public:
    // A power of two; the table doubles by itself when a slot gets crowded.
    explicit THashTable(size_t slotCount = 8) { SetSlotCount(slotCount); }

    bool IsEmpty() const { return m_all.IsEmpty(); }

    void Add(T& node, uint32_t hash) {
        THashLink<T>& link = node.*Link;
        link.m_owner = &node;
        link.m_hash = hash;
        m_all.LinkTail(link);
        Slot& slot = m_slots[hash & m_slotMask];
        slot.LinkTail(link);
        // Nodes with the same hash share a slot however many there are.
        size_t others = 0;
        for (const THashLink<T>& other : slot) others += other.m_hash != hash;
        if (others >= CROWDED && m_slotMask + 1 < SLOTS_MAX) SetSlotCount((m_slotMask + 1) * 2);
    }

    // The node that was added first; null when there is none.
    T* Head() const { return IsEmpty() ? nullptr : m_all.Head()->m_owner; }
    // As if it had been added last: a table whose nodes move when they are used has the oldest at its head.
    void MoveToTail(T& node) {
        ASSERT((node.*Link).IsLinked());
        m_all.LinkTail(node.*Link);
    }

    template <class Matches>
    T* Find(uint32_t hash, Matches&& matches) const {
        for (THashLink<T>& link : m_slots[hash & m_slotMask])
            if (link.m_hash == hash && matches(*link.m_owner)) return link.m_owner;
        return nullptr;
    }

    void SetSlotCount(size_t slotCount) {
        ASSERT(slotCount >= 2 && (slotCount & (slotCount - 1)) == 0);
        auto slots = std::make_unique<Slot[]>(slotCount);
        for (THashLink<T>& link : m_all) slots[link.m_hash & (slotCount - 1)].LinkTail(link);
        m_slots = std::move(slots);
        m_slotMask = slotCount - 1;
    }

    // The current node may be unlinked or destroyed.
    template <class Visit>
    void ForEach(Visit&& visit) const {
        for (THashLink<T>& link : m_all) visit(*link.m_owner);
    }

private:
    static constexpr size_t CROWDED = 4;
    static constexpr size_t SLOTS_MAX = 1 << 20;

    using Slot = TList<THashLink<T>, &THashLink<T>::m_slot>;

    TList<THashLink<T>, &THashLink<T>::m_all> m_all;
    std::unique_ptr<Slot[]> m_slots;
    size_t m_slotMask = 0;
};
