// A game server's messages as part of an input: well-formed, with any values. The seeds are what the sandbox
// really sends, as most texts made by chance are refused.
#pragma once

#include "Base/Rtl/ByteCursor.h"
#include "Fuzz/Fuzz.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/GameStage/GameStage.h"

using GameMessages = TArray<CMsgRecorder::Sent>;

// All that a player hears who enters that mission and looks on for a while, or plays.
inline GameMessages FuzzRecordGame(
    uint32_t mission, const std::function<void(CGameStage&, CBarePlayer&)>& play = [](auto& stage, auto&) {
        stage.Advance(3000);
    }) {
    CGameStage stage;
    CBarePlayer& player = stage.AddPlayer(u"Ada Quill", mission);
    play(stage, player);
    GameMessages messages = player.heard.Take();
    messages.RemoveIf(
        [](const CMsgRecorder::Sent& sent) { return !MsgChannelGet().FindDef(sent.def->id.code); });
    return messages;
}

// Reads a choice among so many from the start of the input; 0 at its end.
inline uint32_t FuzzChoose(std::span<const std::byte>& input, uint32_t count) {
    uint32_t choice = 0;
    for (uint64_t reach = 1; reach < count && !input.empty(); reach <<= 8)
        choice = choice << 8 | std::to_integer<uint32_t>(std::exchange(input, input.subspan(1))[0]);
    return choice % count;
}

inline ByteArray FuzzTakeMessage(std::span<const std::byte>& input) {
    static const TArray<const MsgDef*> s_defs = MsgChannelGet().GetDefs();
    ByteArray message;
    MsgGenerate(*s_defs[FuzzChoose(input, static_cast<uint32_t>(s_defs.Count()))], input, message);
    return message;
}

// Appends the choices that MsgGenerate makes the field of.
inline void FuzzPutField(const MsgField& field, ByteCursor& message, ByteArray& input) {
    const auto putNumber = [&] {
        const std::span<const std::byte> bytes = *message.ReadBytes(field.minBytes);
        uint64_t number = 0;
        std::memcpy(&number, bytes.data(), bytes.size());
        constexpr uint64_t smallValues = 16;
        if (number < smallValues && field.type != MSG_FIELD_FLOAT)
            input.Add(std::byte(number));
        else
            input.Add(std::byte{0xFF}), input.Append(bytes);
        return number;
    };
    const auto putItems = [&](uint64_t count) {
        for (; count; --count) FuzzPutField(*field.item, message, input);
    };
    switch (field.type) {
        case MSG_FIELD_UNSIGNED:
        case MSG_FIELD_SIGNED:
        case MSG_FIELD_FLOAT: putNumber(); return;
        case MSG_FIELD_SECRET: message.Skip(field.minBytes); return;
        case MSG_FIELD_TEXT:
        case MSG_FIELD_LIST: return putItems(putNumber());
        case MSG_FIELD_ARRAY: return putItems(field.maxItems);
        case MSG_FIELD_RECORD:
            for (const MsgField* member : field.members) FuzzPutField(*member, message, input);
    }
}

// What FuzzTakeMessage makes the same message of.
inline void FuzzPutMessage(const CMsgRecorder::Sent& sent, ByteArray& input) {
    const TArray<const MsgDef*> defs = MsgChannelGet().GetDefs();
    const size_t index =
        std::ranges::find(defs, sent.def->id.code, [](auto* def) { return def->id.code; }) - defs.begin();
    if (defs.Count() > 0x100) input.Add(std::byte(index >> 8));
    input.Add(std::byte(index));
    ByteCursor message(std::span(sent.bytes).subspan(MSG_CODE_BYTES));
    FuzzPutField(*sent.def->fields, message, input);
}

// In pieces of about that size, and before each message the byte that asks for one.
inline std::vector<ByteArray> FuzzMakeSeeds(const GameMessages& messages, std::byte before, size_t size) {
    std::vector<ByteArray> seeds;
    for (const CMsgRecorder::Sent& sent : messages) {
        if (seeds.empty() || seeds.back().Count() >= size) seeds.emplace_back();
        seeds.back().Add(before);
        FuzzPutMessage(sent, seeds.back());
    }
    return seeds;
}
