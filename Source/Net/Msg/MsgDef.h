// A message's layout as data, for what needn't know its type: cutting a stream into messages, dumps and
// fuzzing. MSG_DEF<Message> (see MsgCodec.h) makes one from the declaration. Any thread may use them.
//
//     LogPrintf(LOG_DEBUG, "%s", MsgDump(MSG_DEF<QuestMsgAdd>, bytes));      QuestMsgAdd{quest: 7, ...}
#pragma once

#include "Base/Rtl/Array.h"
#include "Net/Msg/Msg.h"

constexpr size_t MSG_CODE_BYTES = sizeof(uint16_t);
// No message is longer, so a peer can't make anybody keep more than this of one.
constexpr size_t MSG_MAX_BYTES = 0x11000;

enum EMsgField : uint8_t {
    MSG_FIELD_UNSIGNED,
    MSG_FIELD_SIGNED,
    MSG_FIELD_FLOAT,
    MSG_FIELD_SECRET,
    MSG_FIELD_TEXT,    // a list of UTF-16 units
    MSG_FIELD_LIST,    // a count, then so many items
    MSG_FIELD_ARRAY,   // always maxItems items
    MSG_FIELD_RECORD,  // its members
};

struct MsgField {
    EMsgField type;
    uint32_t minBytes;  // of a text or list, this is the width of its count
    uint32_t maxBytes;
    uint32_t maxItems = 0;
    const MsgField* item = nullptr;
    std::span<const MsgField* const> members = {};
    const char* signature = "";  // the compiler's words for the members, which hold their names

    constexpr bool IsFixed() const { return minBytes == maxBytes; }
};

struct MsgDef {
    MsgId id;
    const MsgField* fields;
};

enum EMsgStatus : uint8_t {
    MSG_OK,
    MSG_INCOMPLETE,    // more bytes are needed
    MSG_UNKNOWN_CODE,  // after this and the next, the rest of the stream makes no sense
    MSG_MALFORMED,     // a count is above its field's limit
    MSG_REFUSED,       // well-formed, but a value fails its check
};

struct MsgExtent {
    EMsgStatus status;
    uint32_t bytes = 0;  // with the code; for MSG_OK and MSG_REFUSED
};

// The length of the message at the start of the bytes, which begin with its code.
MsgExtent MsgMeasure(const MsgDef& def, std::span<const std::byte> bytes);

// One line with the names of the message and its fields. Secrets are left out.
std::string MsgDump(const MsgDef& def, std::span<const std::byte> bytes);

// Appends a well-formed message with any values, small and extreme ones preferred. The choices are taken from
// the start of `choices`, which is moved behind them; when they run out, the rest is zero.
void MsgGenerate(const MsgDef& def, std::span<const std::byte>& choices, ByteArray& out);
