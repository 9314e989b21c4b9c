// Owns records under small ids, which it writes into their member `id`. Id 0 is never given, and the last one
// freed is given first. A record keeps its address while it lives. With NAME, a text member that no two
// records share, they can also be found by that.
//
//     TIdTable<Friend, &Friend::name> friends;
//     const uint32_t id = friends.Add({.name = u"Ila"}).id;
//     for (uint32_t cursor = 0; const Friend* each = friends.Next(cursor);) Show(*each);
#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "Base/Rtl/IdMgr.h"

template <class Record, auto NAME = nullptr>
class TIdTable {
public:
    TIdTable() = default;
    ~TIdTable() { Clear(); }
    TIdTable(const TIdTable&) = delete;
    TIdTable& operator=(const TIdTable&) = delete;

    Record& Add(Record record) {
        Record* kept = new Record(std::move(record));
        kept->id = m_ids.Add(kept);
        ++m_count;
        Index(*kept);
        return *kept;
    }
    // The id must be live.
    void Remove(uint32_t id) {
        const std::unique_ptr<Record> record(m_ids.Get(id));
        Unindex(*record);
        m_ids.Remove(id);
        --m_count;
    }
    // Ids begin at 1 again.
    void Clear() {
        for (uint32_t id = 1; id < m_ids.GetEnd(); ++id) delete m_ids.Find(id);
        m_ids = {};
        m_byName.clear();
        m_count = 0;
    }
    void Rename(Record& record, std::u16string_view name) {
        Unindex(record);
        record.*NAME = name;
        Index(record);
    }

    size_t Count() const { return m_count; }
    Record& Get(uint32_t id) const { return *m_ids.Get(id); }
    // These give null where there is none.
    Record* Find(uint32_t id) const { return m_ids.Find(id); }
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
        while (cursor < m_ids.GetEnd())
            if (Record* record = m_ids.Find(cursor++)) return record;
        return nullptr;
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

    TIdMgr<Record> m_ids;
    std::unordered_map<std::u16string_view, Record*> m_byName;  // the keys lie in the records
    size_t m_count = 0;
};
