// Declaring network messages. A message is a plain struct with a channel, a direction and a code. On the wire
// it is the code in 16 bits and then the fields in their order, little-endian and without padding. Encoding,
// decoding, its MsgDef, a dump and random samples all follow from the declaration, for client and server.
//
//     MSG_TO_CLIENT(GAME, 0x49, QuestMsgAdd) {
//         uint32_t quest;
//         Coord2f marker;
//         TMsgBelow<uint16_t, MAPS> map;
//         TMsgText<8> title;
//     };
//     MSG_TO_SERVER(GAME, 0x0c, AgentMsgLagBegin){};
//
// A field is one of
//   - an integer or enumeration, as wide on the wire as its type; a bool, which takes a byte;
//   - a float, which must be finite (but see MsgFloatOrInfinity);
//   - a std::array of fields, or a plain struct of fields, such as Coord2f;
//   - one of the types below.
// If a message or struct has a `bool IsValid() const`, it is checked too. A message that fails a check never
// reaches its handler.
//
// Declarations stand outside all namespaces. Two messages with the same code don't compile. Declaring needs
// only this header. Senders include MsgConn.h, receivers MsgChannel.h.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "Base/Rtl/Assert.h"

// Each channel numbers its messages independently, and so does each direction.
enum EMsgChannel : uint8_t {
    MSG_CHANNEL_GAME,
    MSG_CHANNEL_AUTH,
    MSG_CHANNEL_FILE,
    MSG_CHANNEL_CONTROL,  // between connections, on every channel
    MSG_CHANNEL_TEST,     // for tests
    MSG_CHANNELS,
};
enum EMsgDirection : uint8_t { MSG_DIRECTION_TO_CLIENT, MSG_DIRECTION_TO_SERVER };

struct MsgId {
    EMsgChannel channel;
    EMsgDirection direction;
    uint16_t code;
    const char* name;
};

// Maps a message to its id, and an id to its message. Only the macros specialise these templates.
template <class Message>
struct TMsgIdOf;
template <EMsgChannel CHANNEL, EMsgDirection DIRECTION, uint16_t CODE>
struct TMsgOfCode {
    using Type = void;
};

#define MSG_DECLARE(channel, direction, code, Name)                    \
    struct Name;                                                       \
    template <>                                                        \
    struct TMsgIdOf<Name> {                                            \
        static constexpr MsgId ID = {channel, direction, code, #Name}; \
    };                                                                 \
    template <>                                                        \
    struct TMsgOfCode<channel, direction, code> {                      \
        using Type = Name;                                             \
    };                                                                 \
    struct Name
#define MSG_TO_CLIENT(channel, code, Name) \
    MSG_DECLARE(MSG_CHANNEL_##channel, MSG_DIRECTION_TO_CLIENT, code, Name)
#define MSG_TO_SERVER(channel, code, Name) \
    MSG_DECLARE(MSG_CHANNEL_##channel, MSG_DIRECTION_TO_SERVER, code, Name)

// Fewer than N UTF-16 units, unchanged: a 16-bit length, then the units. Longer texts are cut, and the text
// ends at the first zero. For coded strings (Engine/Text); texts written by people use TMsgText.
template <size_t N>
class TMsgUnits {
public:
    constexpr TMsgUnits() = default;
    constexpr TMsgUnits(std::u16string_view text) {
        text = text.substr(0, text.find(u'\0'));
        if (text.size() >= N) text = text.substr(0, IsLeadSurrogate(text[N - 2]) ? N - 2 : N - 1);
        m_length = static_cast<uint16_t>(text.copy(m_units, N - 1));
    }
    constexpr TMsgUnits(const char16_t* text) : TMsgUnits(std::u16string_view(text)) {}
    TMsgUnits(const std::u16string& text) : TMsgUnits(std::u16string_view(text)) {}

    // A zero follows the view.
    constexpr std::u16string_view View() const { return {m_units, m_length}; }
    constexpr operator std::u16string_view() const { return View(); }
    constexpr bool IsEmpty() const { return !m_length; }
    constexpr bool operator==(const TMsgUnits& other) const { return View() == other.View(); }

private:
    static_assert(N >= 2 && N <= UINT16_MAX);
    template <class T>
    friend struct TMsgCodec;

    static constexpr bool IsLeadSurrogate(char16_t unit) { return (unit & 0xfc00) == 0xd800; }

    uint16_t m_length = 0;
    char16_t m_units[N] = {};
};

// For names and other texts written by people. Same wire format as TMsgUnits, but the text arrives as one
// plain line (StrFlatten), so that players can't imitate the lines of others.
template <size_t N>
class TMsgText : public TMsgUnits<N> {
public:
    using TMsgUnits<N>::TMsgUnits;
};

// A count, and then up to N items. Adding more than N is an assertion.
template <class T, size_t N, class Counter>
class TMsgItems {
public:
    static constexpr size_t CAPACITY = N;

    constexpr TMsgItems() = default;
    constexpr TMsgItems(std::span<const T> items) {
        for (const T& item : items) Add(item);
    }
    constexpr TMsgItems(std::initializer_list<T> items) : TMsgItems(std::span(items.begin(), items.size())) {}

    constexpr void Add(const T& item) {
        ASSERT(!IsFull());
        m_items[m_count++] = item;
    }
    constexpr size_t Count() const { return m_count; }
    constexpr bool IsEmpty() const { return !m_count; }
    constexpr bool IsFull() const { return m_count == N; }
    constexpr const T& operator[](size_t index) const {
        ASSERT(index < m_count);
        return m_items[index];
    }
    constexpr bool operator==(const TMsgItems& other) const {
        return std::equal(begin(), end(), other.begin(), other.end());
    }

    // The lower-case names make std::span and loops work.
    constexpr const T* data() const { return m_items; }
    constexpr size_t size() const { return m_count; }
    constexpr const T* begin() const { return m_items; }
    constexpr const T* end() const { return m_items + m_count; }

private:
    static_assert(N == static_cast<Counter>(N), "the count doesn't fit");
    template <class U>
    friend struct TMsgCodec;

    Counter m_count = 0;
    T m_items[N] = {};
};
template <class T, size_t N>
using TMsgList = TMsgItems<T, N, uint16_t>;
template <class Record, size_t N>
using TMsgRecords = TMsgItems<Record, N, uint8_t>;

// For large blocks: borrowed bytes, with the wire format of a TMsgList of bytes. A handler may use them only
// during its call.
template <size_t N>
struct TMsgBytes : std::span<const std::byte> {
    constexpr TMsgBytes() = default;
    constexpr TMsgBytes(std::span<const std::byte> bytes) : std::span<const std::byte>(bytes) {
        ASSERT(bytes.size() <= N);
    }
};

// Exactly N bytes.
template <size_t N>
using TMsgBlob = std::array<std::byte, N>;

// Exactly N bytes that are left out of dumps.
template <size_t N>
struct TMsgSecret {
    TMsgBlob<N> bytes;
};

// A field that is sent as a Wire, and accepted if the function CHECK returns true for it. Used like the T
// that it contains:
//
//     template <size_t N>
//     using TMsgCodedText = TMsgChecked<TMsgText<N>, IsCodedText>;
template <class Wire, auto CHECK, class T = Wire>
struct TMsgChecked {
    T value = {};

    constexpr TMsgChecked() = default;
    constexpr TMsgChecked(const T& from) : value(from) {}
    constexpr TMsgChecked(std::u16string_view text) requires std::is_class_v<T> : value(text) {}
    TMsgChecked(const std::u16string& text) requires std::is_class_v<T> : value(text) {}
    constexpr TMsgChecked(const char16_t* text) requires std::is_class_v<T> : value(text) {}

    constexpr operator const T&() const { return value; }
    constexpr const T& operator*() const { return value; }
    constexpr const T* operator->() const { return &value; }
};

// A number below END, or an enumeration T that is sent with another width: TMsgBelow<uint32_t, COLORS,
// EColor>.
template <uint64_t END>
constexpr bool MsgIsBelow(uint64_t value) {
    return value < END;
}
template <class Wire, uint64_t END, class T = Wire>
using TMsgBelow = TMsgChecked<Wire, MsgIsBelow<END>, T>;

// A float for which infinity stands for none. NaN is still refused.
struct MsgFloatOrInfinity {
    float value = 0;

    constexpr MsgFloatOrInfinity() = default;
    constexpr MsgFloatOrInfinity(float from) : value(from) {}
    constexpr operator float() const { return value; }
};

// For receivers that accept messages even with a NaN, and check the number themselves.
struct MsgAnyFloat : MsgFloatOrInfinity {
    using MsgFloatOrInfinity::MsgFloatOrInfinity;
};
