// Small plain records that last as long as their character: one of each type, under the type's own name.
//
//     struct Titles {
//         static constexpr char KEEPSAKE[] = "Titles";
//         uint32_t points[CHAR_TITLES] = {};
//         bool isShown = false;                               // came later
//     };
//
// A record may get more members at its end, which are 0 at first: what was saved before has its beginning. It
// never loses one, and none changes its size. What grows with play needs a table of its own (Database.h).
//     TRY(KeepsakeSave(database, characterId, titles));
#pragma once

#include "Net/Auth/NetTypes.h"
#include "Sandbox/Server/Store/Database.h"

Result<void> KeepsakesCreateTable(CDatabase& database);
// No bytes where there is none.
ByteArray KeepsakeLoadBytes(CDatabase& database, const NetGuid& character, const char* name);
Result<void> KeepsakeSaveBytes(CDatabase& database, const NetGuid& character, const char* name,
                               std::span<const std::byte> bytes);

template <class Record>
std::optional<Record> KeepsakeLoad(CDatabase& database, const NetGuid& character) {
    const ByteArray bytes = KeepsakeLoadBytes(database, character, Record::KEEPSAKE);
    if (bytes.IsEmpty()) return std::nullopt;
    Record record;
    std::memcpy(static_cast<void*>(&record), bytes.data(), std::min(size_t{bytes.Count()}, sizeof(record)));
    return record;
}

template <class Record>
Result<void> KeepsakeSave(CDatabase& database, const NetGuid& character, Record record) {
    static_assert(std::is_trivially_copyable_v<Record>);
    // A later member may get the room behind the last one.
    __builtin_clear_padding(&record);
    return KeepsakeSaveBytes(database, character, Record::KEEPSAKE, std::as_bytes(std::span(&record, 1)));
}
