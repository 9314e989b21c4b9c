// What parsing, opening and everything else that outside data can make fail returns.
//
//     Result<Header> ReadHeader(ByteCursor& cursor) {
//         const uint32_t magic = TRY_OR(cursor.Read<uint32_t>(), "header cut short");
//         if (magic != MAGIC) return Fail("unknown signature %#x", magic);
//         ...
//     }
//     const Header header = TRY(ReadHeader(cursor));       // hands a failure on to the caller
//
//     const auto loaded = Load(path);                      // the last caller looks
//     if (!loaded) LogPrintf(LOG_ERROR, "%s", loaded.Error());
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <utility>

#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Format.h"

struct Failure {
    std::string text;  // for a person: says what is wrong with what
    int code = 0;      // for callers that tell failures apart; 0 when nobody does
};

template <class... Args>
Failure Fail(FormatText<Args...> format, const Args&... args) {
    return {StrPrintf(format, args...)};
}
template <class... Args>
Failure FailCode(int code, FormatText<Args...> format, const Args&... args) {
    return {StrPrintf(format, args...), code};
}

template <class T>
class [[nodiscard]] Result {
public:
    Result(T value) : m_value(std::move(value)) {}
    // What converts to T, as a pointer to a derived class does.
    template <class U>
    requires std::convertible_to<U, T> Result(U&& value) : m_value(std::forward<U>(value)) {}
    Result(Failure failure) : m_failure(std::move(failure)) {}

    explicit operator bool() const { return m_value.has_value(); }
    T& operator*() & { return Value(); }
    const T& operator*() const& { return const_cast<Result*>(this)->Value(); }
    // By value, so that it lives on in `const auto& item = *Open()` and in loops over it.
    T operator*() && { return std::move(Value()); }
    T* operator->() { return &Value(); }
    const T* operator->() const { return &**this; }

    const std::string& Error() const { return m_failure.text; }
    int ErrorCode() const { return m_failure.code; }
    // To hand the failure on from a function that returns another type.
    const Failure& GetFailure() const { return m_failure; }

private:
    T& Value() {
        if (!m_value) EdAssertFailed(m_failure.text.c_str(), __FILE__, __LINE__);
        return *m_value;
    }

    std::optional<T> m_value;
    Failure m_failure;
};

template <>
class [[nodiscard]] Result<void> {
public:
    Result() = default;
    Result(Failure failure) : m_failed(true), m_failure(std::move(failure)) {}

    explicit operator bool() const { return !m_failed; }
    void operator*() const {}  // so that TRY takes every result
    const std::string& Error() const { return m_failure.text; }
    int ErrorCode() const { return m_failure.code; }
    const Failure& GetFailure() const { return m_failure; }

private:
    bool m_failed = false;
    Failure m_failure;
};

// The value of a result, or else the enclosing function returns its failure. (A statement expression, which
// GCC and Clang have: nothing in standard C++ returns from inside an expression.)
#define TRY(...)                                 \
    __extension__({                              \
        auto&& tried_ = (__VA_ARGS__);           \
        if (!tried_) return tried_.GetFailure(); \
        *std::forward<decltype(tried_)>(tried_); \
    })

// The value of a std::optional, or else the enclosing function fails with the text, which is formatted as by
// Fail.
#define TRY_OR(optional, ...)                    \
    __extension__({                              \
        auto&& tried_ = (optional);              \
        if (!tried_) return ::Fail(__VA_ARGS__); \
        *std::forward<decltype(tried_)>(tried_); \
    })
