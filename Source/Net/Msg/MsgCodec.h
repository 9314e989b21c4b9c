// Encoding messages to their wire format, and decoding them, without allocating. Any thread may call.
//
//     const TMsgEncoded encoded(QuestMsgAdd{.quest = 7});             // converts to a span of bytes
//     const std::optional<QuestMsgAdd> add = MsgDecode<QuestMsgAdd>(encoded);
#pragma once

#include <cstring>
#include <optional>

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Str.h"
#include "Net/Msg/MsgDef.h"
#include "Net/Msg/MsgMembers.h"

// How a field's type is sent: FIELD is its layout, Write needs enough room, and Read gets bytes that
// MsgMeasure has accepted and returns whether the value is valid. Write and Read advance their pointer.
template <class T>
struct TMsgCodec;

template <class T>
requires std::is_arithmetic_v<T> || std::is_enum_v<T>
struct TMsgCodec<T> {
    static_assert(!std::is_same_v<T, double>);
    static constexpr MsgField FIELD = {std::is_floating_point_v<T> ? MSG_FIELD_FLOAT
                                       : std::is_signed_v<T>       ? MSG_FIELD_SIGNED
                                                                   : MSG_FIELD_UNSIGNED,
                                       sizeof(T), sizeof(T)};

    static void Write(std::byte*& out, T value) {
        std::memcpy(out, &value, sizeof(T));
        out += sizeof(T);
    }
    static bool Read(const std::byte*& in, T& value) {
        if constexpr (std::is_same_v<T, bool>)
            value = *in != std::byte{0};
        else
            std::memcpy(&value, in, sizeof(T));
        in += sizeof(T);
        if constexpr (std::is_floating_point_v<T>) return __builtin_isfinite(value);
        return true;
    }
};

template <>
struct TMsgCodec<MsgFloatOrInfinity> : TMsgCodec<float> {
    static bool Read(const std::byte*& in, MsgFloatOrInfinity& field) {
        return TMsgCodec<float>::Read(in, field.value) || __builtin_isinf(field.value);
    }
};

template <>
struct TMsgCodec<MsgAnyFloat> : TMsgCodec<float> {
    static bool Read(const std::byte*& in, MsgAnyFloat& field) {
        TMsgCodec<float>::Read(in, field.value);
        return true;
    }
};

template <class Wire, auto CHECK, class T>
struct TMsgCodec<TMsgChecked<Wire, CHECK, T>> : TMsgCodec<Wire> {
    static void Write(std::byte*& out, const TMsgChecked<Wire, CHECK, T>& field) {
        TMsgCodec<Wire>::Write(out, static_cast<Wire>(field.value));
    }
    static bool Read(const std::byte*& in, TMsgChecked<Wire, CHECK, T>& field) {
        Wire wire = {};
        if (!TMsgCodec<Wire>::Read(in, wire) || !CHECK(wire)) return false;
        field.value = static_cast<T>(wire);
        return true;
    }
};

// Arrays of integers are copied as one block.
template <class T>
constexpr bool MSG_IS_BLOCK = (std::is_integral_v<T> || std::is_enum_v<T>)&&!std::is_same_v<T, bool>;

template <class T>
void MsgWriteItems(std::byte*& out, const T* items, size_t count) {
    if constexpr (MSG_IS_BLOCK<T>) {
        if (count) std::memcpy(out, items, count * sizeof(T));
        out += count * sizeof(T);
    } else {
        for (size_t i = 0; i < count; ++i) TMsgCodec<T>::Write(out, items[i]);
    }
}
template <class T>
bool MsgReadItems(const std::byte*& in, T* items, size_t count) {
    if constexpr (MSG_IS_BLOCK<T>) {
        std::memcpy(items, in, count * sizeof(T));
        in += count * sizeof(T);
    } else {
        for (size_t i = 0; i < count; ++i)
            if (!TMsgCodec<T>::Read(in, items[i])) return false;
    }
    return true;
}

constexpr MsgField MsgListField(EMsgField type, uint32_t countBytes, const MsgField& item,
                                uint32_t maxItems) {
    return {type, countBytes, countBytes + maxItems * item.maxBytes, maxItems, &item};
}

template <size_t N>
struct TMsgCodec<TMsgUnits<N>> {
    static constexpr MsgField FIELD = MsgListField(MSG_FIELD_TEXT, 2, TMsgCodec<char16_t>::FIELD, N - 1);

    static void Write(std::byte*& out, const TMsgUnits<N>& text) {
        TMsgCodec<uint16_t>::Write(out, text.m_length);
        MsgWriteItems(out, text.m_units, text.m_length);
    }
    static bool Read(const std::byte*& in, TMsgUnits<N>& text) {
        uint16_t length;
        TMsgCodec<uint16_t>::Read(in, length);
        MsgReadItems(in, text.m_units, length);
        text.m_units[length] = 0;
        text.m_length = static_cast<uint16_t>(std::char_traits<char16_t>::length(text.m_units));
        return true;
    }
};

template <size_t N>
struct TMsgCodec<TMsgText<N>> : TMsgCodec<TMsgUnits<N>> {
    static bool Read(const std::byte*& in, TMsgText<N>& text) {
        TMsgCodec<TMsgUnits<N>>::Read(in, text);
        text.m_length = static_cast<uint16_t>(StrFlatten({text.m_units, text.m_length}));
        text.m_units[text.m_length] = 0;
        return true;
    }
};

template <class T, size_t N, class Counter>
struct TMsgCodec<TMsgItems<T, N, Counter>> {
    static constexpr MsgField FIELD = MsgListField(MSG_FIELD_LIST, sizeof(Counter), TMsgCodec<T>::FIELD, N);

    static void Write(std::byte*& out, const TMsgItems<T, N, Counter>& list) {
        TMsgCodec<Counter>::Write(out, list.m_count);
        MsgWriteItems(out, list.m_items, list.m_count);
    }
    static bool Read(const std::byte*& in, TMsgItems<T, N, Counter>& list) {
        TMsgCodec<Counter>::Read(in, list.m_count);
        return MsgReadItems(in, list.m_items, list.m_count);
    }
};

template <size_t N>
struct TMsgCodec<TMsgBytes<N>> {
    static_assert(N <= UINT16_MAX);
    static constexpr MsgField FIELD = MsgListField(MSG_FIELD_LIST, 2, TMsgCodec<std::byte>::FIELD, N);

    static void Write(std::byte*& out, const TMsgBytes<N>& bytes) {
        TMsgCodec<uint16_t>::Write(out, static_cast<uint16_t>(bytes.size()));
        MsgWriteItems(out, bytes.data(), bytes.size());
    }
    static bool Read(const std::byte*& in, TMsgBytes<N>& bytes) {
        uint16_t count;
        TMsgCodec<uint16_t>::Read(in, count);
        bytes = std::span(in, count);
        in += count;
        return true;
    }
};

template <class T, size_t N>
struct TMsgCodec<std::array<T, N>> {
    static constexpr const MsgField& ITEM = TMsgCodec<T>::FIELD;
    static constexpr MsgField FIELD = {MSG_FIELD_ARRAY, ITEM.minBytes* N, ITEM.maxBytes* N, N, &ITEM};

    static void Write(std::byte*& out, const std::array<T, N>& items) { MsgWriteItems(out, items.data(), N); }
    static bool Read(const std::byte*& in, std::array<T, N>& items) {
        return MsgReadItems(in, items.data(), N);
    }
};

template <size_t N>
struct TMsgCodec<TMsgSecret<N>> {
    static constexpr MsgField FIELD = {MSG_FIELD_SECRET, N, N};

    static void Write(std::byte*& out, const TMsgSecret<N>& secret) {
        MsgWriteItems(out, secret.bytes.data(), N);
    }
    static bool Read(const std::byte*& in, TMsgSecret<N>& secret) {
        return MsgReadItems(in, secret.bytes.data(), N);
    }
};

// The visitors of a record's members aren't lambdas, so that records with the same member types share their
// code.
template <class... Members>
struct TMsgLayout {
    static constexpr std::array<const MsgField*, sizeof...(Members)> MEMBERS = {
        &TMsgCodec<Members>::FIELD...};
    static constexpr uint32_t MIN_BYTES = (TMsgCodec<Members>::FIELD.minBytes + ... + 0);
    static constexpr uint32_t MAX_BYTES = (TMsgCodec<Members>::FIELD.maxBytes + ... + 0);
};
struct MsgTakeLayout {
    template <class... Members>
    constexpr TMsgLayout<Members...> operator()(const Members&...) const {
        return {};
    }
};
struct MsgWriteMembers {
    std::byte* out;

    template <class... Members>
    std::byte* operator()(const Members&... members) const {
        std::byte* at = out;
        (TMsgCodec<Members>::Write(at, members), ...);
        return at;
    }
};
struct MsgReadMembers {
    const std::byte* in;

    // Returns null if a value is refused.
    template <class... Members>
    const std::byte* operator()(Members&... members) const {
        const std::byte* at = in;
        return (TMsgCodec<Members>::Read(at, members) && ...) ? at : nullptr;
    }
};

// All other types are records: a message, or a struct in one.
template <class Record>
struct TMsgCodec {
    static_assert(std::is_aggregate_v<Record> && std::is_class_v<Record>, "Msg.h lists the types of fields");
    using Members = TMsgMembers<MsgCountMembers<Record>()>;
    using Layout = decltype(Members::Visit(MSG_SAMPLE<Record>.record, MsgTakeLayout()));

    static constexpr MsgField FIELD = {
        .type = MSG_FIELD_RECORD,
        .minBytes = Layout::MIN_BYTES,
        .maxBytes = Layout::MAX_BYTES,
        .members = Layout::MEMBERS,
        .signature = MsgGetSignature<Members::Visit(MSG_SAMPLE<Record>.record, MsgTakeAddresses())>(),
    };

    static void Write(std::byte*& out, const Record& record) {
        out = Members::Visit(record, MsgWriteMembers{out});
    }
    static bool Read(const std::byte*& in, Record& record) {
        in = Members::Visit(record, MsgReadMembers{in});
        if constexpr (requires { record.IsValid(); })
            return in && record.IsValid();
        else
            return in;
    }
};

template <class Message>
inline constexpr MsgDef MSG_DEF = {TMsgIdOf<Message>::ID, &TMsgCodec<Message>::FIELD};

// The definitions of all messages from code FIRST to LAST that have been declared so far.
template <EMsgChannel CHANNEL, EMsgDirection DIRECTION, uint16_t FIRST, uint16_t LAST>
consteval auto MsgListDefs() {
    TMsgList<const MsgDef*, LAST - FIRST + 1> defs;
    const auto add = [&]<class Message>(Message*) {
        if constexpr (!std::is_void_v<Message>) defs.Add(&MSG_DEF<Message>);
    };
    [&]<uint16_t... OFFSETS>(std::integer_sequence<uint16_t, OFFSETS...>) {
        (add(static_cast<typename TMsgOfCode<CHANNEL, DIRECTION, FIRST + OFFSETS>::Type*>(nullptr)), ...);
    }
    (std::make_integer_sequence<uint16_t, LAST - FIRST + 1>());
    return defs;
}

// A message in its wire format.
template <class Message>
class TMsgEncoded {
public:
    explicit TMsgEncoded(const Message& message) {
        std::byte* out = m_bytes;
        TMsgCodec<uint16_t>::Write(out, TMsgIdOf<Message>::ID.code);
        TMsgCodec<Message>::Write(out, message);
        m_count = static_cast<size_t>(out - m_bytes);
    }

    std::span<const std::byte> Bytes() const { return {m_bytes, m_count}; }
    operator std::span<const std::byte>() const { return Bytes(); }

private:
    static constexpr size_t CAPACITY = MSG_CODE_BYTES + TMsgCodec<Message>::FIELD.maxBytes;
    static_assert(CAPACITY <= MSG_MAX_BYTES);

    size_t m_count;
    std::byte m_bytes[CAPACITY];
};

// A record that is no message, and so has no code.
template <class Record>
ByteArray MsgEncodeRecord(const Record& record) {
    ByteArray bytes;
    bytes.SetCountRaw(TMsgCodec<Record>::FIELD.maxBytes);
    std::byte* out = bytes.data();
    TMsgCodec<Record>::Write(out, record);
    bytes.SetCountRaw(static_cast<size_t>(out - bytes.data()));
    return bytes;
}

// Nothing unless the bytes are exactly one such record with valid values.
template <class Record>
std::optional<Record> MsgDecodeRecord(std::span<const std::byte> bytes) {
    std::optional<Record> record;
    const std::byte* in = bytes.data();
    if (MsgIsWhole(TMsgCodec<Record>::FIELD, bytes) && !TMsgCodec<Record>::Read(in, record.emplace()))
        record.reset();
    return record;
}

// The same for a message.
template <class Message>
std::optional<Message> MsgDecode(std::span<const std::byte> bytes) {
    if (ByteCursor(bytes).Read<uint16_t>() != TMsgIdOf<Message>::ID.code) return {};
    return MsgDecodeRecord<Message>(bytes.subspan(MSG_CODE_BYTES));
}

template <class Message>
std::string MsgDump(const Message& message) {
    return MsgDump(MSG_DEF<Message>, TMsgEncoded(message));
}
