// Small plain records that last as long as their character: one of each type, under the type's own name. One
// whose size has changed is as good as none. What grows needs a table of its own (Database.h).
//
//     struct Titles {
//         static constexpr char KEEPSAKE[] = "Titles";
//         uint32_t points[CHAR_TITLES] = {};
//     };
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
    if (bytes.Count() != sizeof(Record)) return std::nullopt;
    std::array<std::byte, sizeof(Record)> whole;
    std::ranges::copy(bytes, whole.begin());
    return std::bit_cast<Record>(whole);
}

template <class Record>
Result<void> KeepsakeSave(CDatabase& database, const NetGuid& character, const Record& record) {
    static_assert(std::is_trivially_copyable_v<Record>);
    return KeepsakeSaveBytes(database, character, Record::KEEPSAKE, std::as_bytes(std::span(&record, 1)));
}
