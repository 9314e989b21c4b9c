// Records in the order of one of their members, which is unique. It holds at most CAPACITY, so that keys from
// outside can't make it grow without end. Pointers into it last until the next one is added or removed.
//
//     TSortedArray<Pet, &Pet::agent, 256> pets;
//     if (Pet* pet = pets.FindOrAdd(agent)) pet->owner = owner;
#pragma once

#include <algorithm>
#include <optional>

#include "Base/Rtl/Array.h"

template <class Record, auto KEY, size_t CAPACITY>
class TSortedArray {
public:
    using Key = std::remove_cvref_t<decltype(std::declval<Record>().*KEY)>;

    Record* Find(Key key) {
        const size_t index = GetPlace(key);
        return index < m_records.Count() && m_records[index].*KEY == key ? &m_records[index] : nullptr;
    }
    const Record* Find(Key key) const { return const_cast<TSortedArray&>(*this).Find(key); }

    // Null when its key is taken, or there is no room.
    Record* Add(Record record) {
        if (Find(record.*KEY) || m_records.Count() == CAPACITY) return nullptr;
        const size_t index = GetPlace(record.*KEY);
        m_records.Insert(index, std::move(record));
        return &m_records[index];
    }
    // A new record has nothing but its key. Null when there is no room.
    Record* FindOrAdd(Key key) {
        if (Record* found = Find(key)) return found;
        Record record{};
        record.*KEY = key;
        return Add(std::move(record));
    }

    std::optional<Record> Remove(Key key) {
        Record* found = Find(key);
        if (!found) return std::nullopt;
        std::optional<Record> removed = std::move(*found);
        m_records.RemoveAt(static_cast<size_t>(found - m_records.data()));
        return removed;
    }
    void Clear() { m_records.Clear(); }

    std::span<const Record> GetAll() const { return m_records; }

private:
    size_t GetPlace(Key key) const {
        return static_cast<size_t>(std::ranges::lower_bound(m_records, key, {}, KEY) - m_records.begin());
    }

    TArray<Record> m_records;
};
