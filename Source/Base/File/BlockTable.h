// Tables that lie in memory as they lie in the archive: in blocks, each with its own checksum, so that
// opening means reading them and a damaged block costs only its own items.
#pragma once

#include <array>
#include <cstdint>

#include "Base/Rtl/Array.h"

constexpr uint32_t ARCHIVE_BLOCK = 4096;

template <class T>
class TBlockTable {
public:
    static constexpr size_t BLOCK_ITEMS = (ARCHIVE_BLOCK - sizeof(uint64_t)) / sizeof(T);
    struct alignas(ARCHIVE_BLOCK) Block {
        uint64_t checksum;
        std::array<T, BLOCK_ITEMS> items;
    };
    static_assert(sizeof(Block) == ARCHIVE_BLOCK);

    size_t Count() const { return m_blocks.Count() * BLOCK_ITEMS; }
    T& operator[](size_t index) { return m_blocks[index / BLOCK_ITEMS].items[index % BLOCK_ITEMS]; }
    const T& operator[](size_t index) const {
        return m_blocks[index / BLOCK_ITEMS].items[index % BLOCK_ITEMS];
    }
    // New items are zero. Grows by exactly so much, since a large archive can't spare the usual doubling.
    void SetBlockCount(size_t count) {
        m_blocks.Reserve(count);
        m_blocks.SetCount(count);
    }
    TArray<Block>& Blocks() { return m_blocks; }
    const TArray<Block>& Blocks() const { return m_blocks; }

private:
    TArray<Block> m_blocks;
};

// A hash table without links: an item stands in its home slot or, when that is taken, in the next free one
// behind it. Rules gives an item's hash, and tells free slots, which are zero.
template <class T, class Rules>
class TSlotTable {
public:
    explicit TSlotTable(Rules rules = {}) : m_rules(rules) {}

    // The first item from the hash's home slot on for which `matches` holds, or null.
    template <class Matches>
    const T* Find(uint32_t hash, Matches&& matches) const {
        const size_t count = m_slots.Count();
        // A damaged table may have no free slot to stop at.
        for (size_t i = count ? GetHome(hash) : 0, left = count; left; i = GetNext(i), --left) {
            const T& item = m_slots[i];
            if (m_rules.IsFree(item)) break;
            if (matches(item)) return &item;
        }
        return nullptr;
    }
    template <class Matches>
    T* Find(uint32_t hash, Matches&& matches) {
        return const_cast<T*>(std::as_const(*this).Find(hash, matches));
    }

    void Add(const T& item) {
        if ((m_usedCount + 1) * 5 > m_slots.Count() * 4) Grow();
        Put(item);
    }
    // The item must come from Find, with no change in between. Items behind it move up.
    void Remove(const T* item) {
        size_t hole = GetHome(m_rules.GetHash(*item));
        while (&m_slots[hole] != item) hole = GetNext(hole);
        for (size_t i = GetNext(hole); !m_rules.IsFree(m_slots[i]); i = GetNext(i)) {
            const size_t home = GetHome(m_rules.GetHash(m_slots[i]));
            const bool isReached = hole <= i ? hole < home && home <= i : hole < home || home <= i;
            if (isReached) continue;
            m_slots[hole] = m_slots[i];
            hole = i;
        }
        m_slots[hole] = T{};
        --m_usedCount;
    }
    template <class Visit>
    void ForEach(Visit&& visit) const {
        for (const auto& block : m_slots.Blocks())
            for (const T& item : block.items)
                if (!m_rules.IsFree(item)) visit(item);
    }

    // Puts everything into its place again, also after items were lost. There must be more slots than items.
    void Rebuild(size_t blockCount) {
        TBlockTable<T> old = std::exchange(m_slots, {});
        m_slots.SetBlockCount(blockCount);
        m_usedCount = 0;
        for (const auto& block : old.Blocks())
            for (const T& item : block.items)
                if (!m_rules.IsFree(item)) Put(item);
    }
    void SetUsedCount(size_t count) { m_usedCount = count; }
    TBlockTable<T>& Slots() { return m_slots; }
    const TBlockTable<T>& Slots() const { return m_slots; }

private:
    size_t GetHome(uint32_t hash) const { return uint64_t(hash) * m_slots.Count() >> 32; }
    size_t GetNext(size_t index) const { return index + 1 < m_slots.Count() ? index + 1 : 0; }
    void Grow() {
        const size_t blockCount = m_slots.Blocks().Count();
        Rebuild(blockCount + blockCount / 8 + 1);
    }
    void Put(const T& item) {
        size_t i = GetHome(m_rules.GetHash(item));
        while (!m_rules.IsFree(m_slots[i])) i = GetNext(i);
        m_slots[i] = item;
        ++m_usedCount;
    }

    TBlockTable<T> m_slots;
    size_t m_usedCount = 0;
    Rules m_rules;
};
