// The sandbox's SQLite file, in which each part of the servers keeps its own tables. It belongs to the
// servers' thread. Values are always bound, never written into a statement.
//
//     TRY(database.Run("CREATE TABLE IF NOT EXISTS Gold (character BLOB PRIMARY KEY, coins INTEGER)"));
//     TRY(database.Run("INSERT INTO Gold VALUES (?, ?)", {id, 100}));
//     for (const DbRow& row : TRY(database.Query("SELECT coins FROM Gold WHERE character = ?", {id})))
//         row.Read(coins);
//
// A failure has the code NET_ERR_INTERNAL, which a server can answer with.
#pragma once

#include <functional>
#include <variant>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Base/Rtl/Str.h"
#include "Net/Msg/Msg.h"

struct sqlite3;

// A whole number, a text or bytes. Any other plain record is stored as its bytes.
class DbValue {
public:
    template <class T>
    DbValue(const T& value) : m_value(Convert(value)) {}

    // A value of another kind, or one that doesn't fit, leaves `out` as it is.
    template <class T>
    void Read(T& out) const {
        const auto* text = std::get_if<std::string>(&m_value);
        const auto* bytes = std::get_if<ByteArray>(&m_value);
        if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
            if (const auto* number = std::get_if<int64_t>(&m_value)) out = static_cast<T>(*number);
        } else if constexpr (std::is_same_v<T, std::string>) {
            if (text) out = *text;
        } else if constexpr (std::is_convertible_v<T, std::u16string_view>) {
            if (text) out = StrFromUtf8(*text);
        } else if constexpr (std::is_same_v<T, ByteArray>) {
            if (bytes) out = *bytes;
        } else if constexpr (requires { out.IsFull(); }) {
            if (bytes && bytes->Count() <= T::CAPACITY) out = std::span<const std::byte>(*bytes);
        } else {
            if (bytes && bytes->Count() == GetRecordBytes(out).size())
                std::memcpy(&out, bytes->data(), sizeof(T));
        }
    }

private:
    friend class CDatabase;

    template <class T>
    static auto Convert(const T& value) {
        if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
            return static_cast<int64_t>(value);
        else if constexpr (std::is_convertible_v<T, std::u16string_view>)
            return StrToUtf8(value);
        else if constexpr (std::is_convertible_v<T, std::string_view>)
            return std::string(value);
        else if constexpr (std::is_convertible_v<T, std::span<const std::byte>>)
            return ByteArray(std::span<const std::byte>(value));
        else
            return ByteArray(GetRecordBytes(value));
    }
    template <class T>
    static std::span<const std::byte> GetRecordBytes(const T& record) {
        static_assert(std::is_trivially_copyable_v<T>);
        return std::as_bytes(std::span(&record, 1));
    }

    std::variant<int64_t, std::string, ByteArray> m_value;
};

struct DbRow {
    TArray<DbValue> values;

    // The columns in their order.
    void Read(auto&... out) const {
        size_t column = 0;
        (values[column++].Read(out), ...);
    }
};

class CDatabase {
public:
    // ":memory:" is a database without a file.
    static Result<std::unique_ptr<CDatabase>> Open(const std::string& path);
    ~CDatabase();

    // Carries out one statement. It is on the disk when this returns, unless it is part of Together.
    Result<TArray<DbRow>> Query(const char* statement, std::initializer_list<DbValue> values = {});
    Result<void> Run(const char* statement, std::initializer_list<DbValue> values = {});
    // Stores all that the function changes or, when it fails, nothing. Calls may nest.
    Result<void> Together(const std::function<Result<void>()>& function);

private:
    Failure GetFailure() const;

    sqlite3* m_database = nullptr;
};
