#include "Sandbox/Server/Store/Database.h"

#include <sqlite3.h>

#include <filesystem>

#include "Base/Rtl/Log.h"
#include "Net/Conn/NetError.h"

namespace {

using Statement = std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)>;

struct Binder {
    sqlite3_stmt* statement;
    int index;

    int operator()(int64_t number) const { return sqlite3_bind_int64(statement, index, number); }
    int operator()(const std::string& text) const {
        return sqlite3_bind_text64(statement, index, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
    }
    int operator()(const ByteArray& bytes) const {
        if (bytes.IsEmpty()) return sqlite3_bind_zeroblob(statement, index, 0);
        return sqlite3_bind_blob64(statement, index, bytes.data(), bytes.Count(), SQLITE_STATIC);
    }
};

// For all that belongs together, many times over.
constexpr uintmax_t ROOM_BYTES = 1 << 20;

bool HasRoom(sqlite3* database) {
    const std::string_view path = sqlite3_db_filename(database, "main");
    std::error_code error;
    const std::filesystem::space_info space = std::filesystem::space(path, error);
    return error || space.available >= ROOM_BYTES;
}

DbValue ReadColumn(sqlite3_stmt* statement, int column) {
    const int type = sqlite3_column_type(statement, column);
    if (type != SQLITE_TEXT && type != SQLITE_BLOB) return sqlite3_column_int64(statement, column);
    const void* data = sqlite3_column_blob(statement, column);
    const auto size = static_cast<size_t>(sqlite3_column_bytes(statement, column));
    if (type == SQLITE_TEXT) return std::string_view(static_cast<const char*>(data), size);
    return std::span(static_cast<const std::byte*>(data), size);
}

}  // namespace

Result<std::unique_ptr<CDatabase>> CDatabase::Open(const std::string& path) {
    auto database = std::make_unique<CDatabase>();
    if (sqlite3_open(path.c_str(), &database->m_database) != SQLITE_OK) return Fail("Can't open '%s'", path);
    for (const char* setting : {"PRAGMA journal_mode = WAL", "PRAGMA foreign_keys = ON"})
        if (const auto set = database->Run(setting); !set)
            return Fail("Can't use '%s': %s", path, set.Error());
    return database;
}

CDatabase::~CDatabase() { sqlite3_close(m_database); }

Failure CDatabase::GetFailure() const {
    // Only Together forbids to write into a file that could be written.
    const bool isFull =
        sqlite3_errcode(m_database) == SQLITE_READONLY && !sqlite3_db_readonly(m_database, "main");
    const char* const reason = isFull ? "the disk is full" : sqlite3_errmsg(m_database);
    LogPrintf(LOG_ERROR, "Database: %s", reason);
    return FailCode(NET_ERR_INTERNAL, "%s", reason);
}

Result<TArray<DbRow>> CDatabase::Query(const char* statement, std::initializer_list<DbValue> values) {
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(m_database, statement, -1, &prepared, nullptr) != SQLITE_OK) return GetFailure();
    const Statement owner(prepared, sqlite3_finalize);
    ASSERT(static_cast<size_t>(sqlite3_bind_parameter_count(prepared)) == values.size());
    for (int index = 0; const DbValue& value : values)
        if (std::visit(Binder{prepared, ++index}, value.m_value) != SQLITE_OK) return GetFailure();

    TArray<DbRow> rows;
    for (int step = sqlite3_step(prepared); step != SQLITE_DONE; step = sqlite3_step(prepared)) {
        if (step != SQLITE_ROW) return GetFailure();
        DbRow& row = rows.Emplace();
        for (int column = 0; column < sqlite3_column_count(prepared); ++column)
            row.values.Add(ReadColumn(prepared, column));
    }
    return rows;
}

Result<void> CDatabase::Run(const char* statement, std::initializer_list<DbValue> values) {
    TRY(Query(statement, values));
    return {};
}

Result<void> CDatabase::Together(const std::function<Result<void>()>& function) {
    const auto run = [&]() -> Result<void> {
        TRY(Run("SAVEPOINT together"));
        Result<void> result = function();
        if (result) result = Run("RELEASE together");
        // A full disk may have rolled everything back already.
        if (!result && !sqlite3_get_autocommit(m_database)) {
            TRY(Run("ROLLBACK TO together"));
            TRY(Run("RELEASE together"));
        }
        return result;
    };
    if (!sqlite3_get_autocommit(m_database) || HasRoom(m_database)) return run();

    // A full disk shows only at the end, when the function has long counted on what it has written. So it is
    // told with the first change.
    TRY(Run("PRAGMA query_only = ON"));
    const Result<void> result = run();
    TRY(Run("PRAGMA query_only = OFF"));
    return result;
}
