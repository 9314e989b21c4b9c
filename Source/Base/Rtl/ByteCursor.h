// Reading and writing binary records. Outside data is read through a cursor, which never goes past its end:
// a read that doesn't fit gives nothing and leaves the cursor where it was. Everything is little-endian,
// as the machine is.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "Base/Rtl/Array.h"

class ByteCursor {
public:
    explicit ByteCursor(std::span<const std::byte> bytes) : m_bytes(bytes) {}

    size_t Position() const { return m_at; }
    size_t Remaining() const { return m_bytes.size() - m_at; }
    bool IsAtEnd() const { return !Remaining(); }

    template <class T>
    requires std::is_trivially_copyable_v<T> std::optional<T> Read() {
        if (sizeof(T) > Remaining()) return {};
        T value;
        std::memcpy(&value, m_bytes.data() + m_at, sizeof(T));
        m_at += sizeof(T);
        return value;
    }
    // Counts are 64-bit, so that a caller's product can't wrap before it is tested here.
    std::optional<std::span<const std::byte>> ReadBytes(uint64_t count) {
        if (count > Remaining()) return {};
        const auto bytes = m_bytes.subspan(m_at, static_cast<size_t>(count));
        m_at += static_cast<size_t>(count);
        return bytes;
    }
    template <class T>
    requires std::is_trivially_copyable_v<T> std::optional<TArray<T>> ReadArray(uint64_t count) {
        if (count > Remaining() / sizeof(T)) return {};
        TArray<T> items;
        items.SetCountRaw(static_cast<size_t>(count));
        if (count) std::memcpy(items.data(), m_bytes.data() + m_at, items.Count() * sizeof(T));
        m_at += items.Count() * sizeof(T);
        return items;
    }
    // A zero-terminated text, without its zero; nothing when no zero lies before the end.
    template <class Char>
    std::optional<std::basic_string<Char>> ReadString() {
        std::basic_string<Char> text;
        for (size_t at = m_at; m_bytes.size() - at >= sizeof(Char); at += sizeof(Char)) {
            Char c;
            std::memcpy(&c, m_bytes.data() + at, sizeof(Char));
            if (!c) {
                m_at = at + sizeof(Char);
                return text;
            }
            text += c;
        }
        return {};
    }
    bool Skip(uint64_t count) { return ReadBytes(count).has_value(); }
    bool Seek(uint64_t position) {
        if (position > m_bytes.size()) return false;
        m_at = static_cast<size_t>(position);
        return true;
    }

private:
    std::span<const std::byte> m_bytes;
    size_t m_at = 0;
};

class ByteWriter {
public:
    template <class T>
    requires std::is_trivially_copyable_v<T>
    void Write(const T& value) { m_bytes.Append(std::as_bytes(std::span(&value, 1))); }
    void WriteBytes(std::span<const std::byte> bytes);
    // And a terminating zero.
    void WriteString(std::string_view text);
    void WriteString(std::u16string_view text);
    // Writes over bytes that are there already: for counts and offsets that are known late.
    template <class T>
    requires std::is_trivially_copyable_v<T>
    void Patch(size_t position, const T& value) {
        ASSERT(position <= m_bytes.Count() && sizeof(T) <= m_bytes.Count() - position);
        std::memcpy(m_bytes.data() + position, &value, sizeof(T));
    }

    size_t Position() const { return m_bytes.Count(); }
    std::span<const std::byte> Bytes() const { return {m_bytes.data(), m_bytes.Count()}; }
    ByteArray Take() { return std::move(m_bytes); }

private:
    ByteArray m_bytes;
};
