// Owns records under ids, which it writes into their member `id`. They count up from 1, and none is given
// twice, so that a question about a record that has gone finds none. A record keeps its address while it
// lives. With NAME, a text member that no two records share, they can also be found by that.
//
//     TIdTable<Friend, &Friend::name> friends;
//     const uint32_t id = friends.Add({.name = u"Ila"}).id;
//     for (uint32_t cursor = 0; const Friend* each = friends.Next(cursor);) Show(*each);
#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "Base/Rtl/Assert.h"

template <class Record, auto NAME = nullptr>
class TIdTable {
public:
    TIdTable() = default;
    TIdTable(const TIdTable&) = delete;
    TIdTable& operator=(const TIdTable&) = delete;

    // One that comes back may keep the id that it had.
    Record& Add(Record record, uint32_t formerId = 0) {
        const uint32_t id = formerId ? formerId : ++m_lastId;
        record.id = id;
        const auto [place, isNew] = m_records.emplace(id, std::make_unique<Record>(std::move(record)));
        ASSERT(isNew && id <= m_lastId);
        Index(*place->second);
        return *place->second;
    }
    // The id must be live.
    void Remove(uint32_t id) {
        Unindex(Get(id));
        m_records.erase(id);
    }
    void Clear() {
        m_byName.clear();
        m_records.clear();
    }
    void Rename(Record& record, std::u16string_view name) {
        Unindex(record);
        record.*NAME = name;
        Index(record);
    }

    size_t Count() const { return m_records.size(); }
    Record& Get(uint32_t id) const {
        Record* record = Find(id);
        ASSERT(record);
        return *record;
    }
    // These give null where there is none.
    Record* Find(uint32_t id) const {
        const auto found = m_records.find(id);
        return found == m_records.end() ? nullptr : found->second.get();
    }
    Record* FindByName(std::u16string_view name) const {
        const auto found = m_byName.find(name);
        return found == m_byName.end() ? nullptr : found->second;
    }
    template <class Test>
    Record* FindIf(Test test) const {
        for (uint32_t cursor = 0; Record* record = Next(cursor);)
            if (test(*record)) return record;
        return nullptr;
    }
    template <class Test>
    uint32_t CountIf(Test test) const {
        uint32_t count = 0;
        for (uint32_t cursor = 0; const Record* record = Next(cursor);) count += test(*record);
        return count;
    }
    // In the order of ids; the cursor starts at 0. Records may be removed on the way.
    Record* Next(uint32_t& cursor) const {
        const auto next = m_records.lower_bound(cursor);
        if (next == m_records.end()) return nullptr;
        cursor = next->first + 1;
        return next->second.get();
    }

private:
    static constexpr bool IS_NAMED = !std::is_null_pointer_v<decltype(NAME)>;

    void Index([[maybe_unused]] Record& record) {
        if constexpr (IS_NAMED) {
            const bool isNew = m_byName.emplace(record.*NAME, &record).second;
            ASSERT(isNew);
        }
    }
    void Unindex([[maybe_unused]] const Record& record) {
        if constexpr (IS_NAMED) m_byName.erase(record.*NAME);
    }

    std::map<uint32_t, std::unique_ptr<Record>> m_records;
    std::unordered_map<std::u16string_view, Record*> m_byName;  // the keys lie in the records
    uint32_t m_lastId = 0;
};
