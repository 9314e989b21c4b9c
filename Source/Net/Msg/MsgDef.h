// A message's layout as data, for code that doesn't know its type: cutting a stream into messages, dumps and
// fuzzing. MSG_DEF<Message> (see MsgCodec.h) is made from the declaration. Any thread may call.
//
//     LogPrintf(LOG_DEBUG, "%s", MsgDump(MSG_DEF<QuestMsgAdd>, bytes));      QuestMsgAdd{quest: 7, ...}
#pragma once

#include "Base/Rtl/Array.h"
#include "Net/Msg/Msg.h"

constexpr size_t MSG_CODE_BYTES = sizeof(uint16_t);
// The maximum length of a message, which limits how much a peer can make the receiver store.
constexpr size_t MSG_MAX_BYTES = 0x11000;

enum EMsgField : uint8_t {
    MSG_FIELD_UNSIGNED,
    MSG_FIELD_SIGNED,
    MSG_FIELD_FLOAT,
    MSG_FIELD_SECRET,
    MSG_FIELD_TEXT,    // a list of UTF-16 units
    MSG_FIELD_LIST,    // a count, then the items
    MSG_FIELD_ARRAY,   // always maxItems items
    MSG_FIELD_RECORD,  // its members
};

struct MsgField {
    EMsgField type;
    uint32_t minBytes;  // for a text or list: the width of its count
    uint32_t maxBytes;
    uint32_t maxItems = 0;
    const MsgField* item = nullptr;
    std::span<const MsgField* const> members = {};
    const char* signature = "";  // the compiler's description of the members, with their names

    constexpr bool IsFixed() const { return minBytes == maxBytes; }
};

struct MsgDef {
    MsgId id;
    const MsgField* fields;
};

enum EMsgStatus : uint8_t {
    MSG_OK,
    MSG_INCOMPLETE,    // more bytes are needed
    MSG_UNKNOWN_CODE,  // after this and MSG_MALFORMED, the rest of the stream can't be read
    MSG_MALFORMED,     // a count is above its field's limit
    MSG_REFUSED,       // well-formed, but with an invalid value
};

struct MsgExtent {
    EMsgStatus status;
    uint32_t bytes = 0;  // including the code; for MSG_OK and MSG_REFUSED
};

// The length of the message at the start of `bytes`, which include its code.
MsgExtent MsgMeasure(const MsgDef& def, std::span<const std::byte> bytes);

// Whether the bytes are exactly one such field.
bool MsgIsWhole(const MsgField& field, std::span<const std::byte> bytes);

// One line with the names of the message and its fields. Secrets are omitted.
std::string MsgDump(const MsgDef& def, std::span<const std::byte> bytes);

// Appends a well-formed message with arbitrary values, preferring small and extreme ones. `choices` decides
// the values, and is moved past the bytes that were used. When it is empty, the remaining values are zero.
void MsgGenerate(const MsgDef& def, std::span<const std::byte>& choices, ByteArray& out);
