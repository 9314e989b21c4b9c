#include <gtest/gtest.h>

#include <cmath>

#include "Base/Rtl/Coord.h"
#include "Net/Msg/MsgChannel.h"
#include "Net/Msg/MsgConn.h"

enum EColor : uint8_t { RED, GREEN, COLORS };
inline bool IsShout(const TMsgText<4>& text) { return text.View().ends_with(u'!'); }

MSG_TO_CLIENT(TEST, 1, Bare){};
MSG_TO_CLIENT(TEST, 0x129, Move) {
    uint32_t agent;
    Coord2f target;
    uint16_t plane;
    int8_t turn;
    bool isRunning;
};
struct Slot {
    uint8_t index;
    TMsgText<3> label;
};
MSG_TO_CLIENT(TEST, 3, Mixed) {
    TMsgText<4> name;
    TMsgList<uint32_t, 2> values;
    TMsgRecords<Slot, 2> slots;
    TMsgBlob<2> id;
    TMsgSecret<1> key;
    TMsgBytes<3> data;
};
MSG_TO_SERVER(TEST, 1, Written) {
    TMsgUnits<8> coded;
    TMsgText<8> said;
    uint8_t after;
};
MSG_TO_CLIENT(TEST, 4, Checked) {
    TMsgBelow<uint32_t, COLORS, EColor> color = RED;
    TMsgChecked<TMsgText<4>, IsShout> shout = u"ho!";
    float speed = 1;
    MsgFloatOrInfinity range = INFINITY;

    bool IsValid() const { return speed <= range; }
};

namespace {

ByteArray Bytes(std::initializer_list<uint8_t> values) {
    return ByteArray(std::as_bytes(std::span(values.begin(), values.size())));
}

const ByteArray MIXED = Bytes({3, 0, 2, 0,   'H', 0, 0xac, 0x20, 1,   0,   4,    3, 2, 1,   2,
                               7, 1, 0, 'x', 0,   8, 0,    0,    0xa, 0xb, 0x55, 2, 0, 0xa, 0xb});

struct Receiver {
    std::string seen;
    CMsgChannel channel;

    template <class Message>
    void On(const Message& message) {
        seen += MsgDump(message);
    }
    Receiver() {
        constexpr auto handlers = MsgHandlers<&Receiver::On<Bare>, &Receiver::On<Move>, &Receiver::On<Mixed>,
                                              &Receiver::On<Checked>>();
        static_assert(MsgHandlesAll<0, 0x200, MSG_CHANNEL_TEST>(handlers));
        static_assert(!MsgHandlesAll<0, 0x200, MSG_CHANNEL_TEST>(MsgHandlers<&Receiver::On<Bare>>()));
        channel.Register(handlers, *this);
    }
};

TEST(Msg, HasItsWireForm) {
    const TMsgBlob<2> id = {std::byte{0xa}, std::byte{0xb}};
    CMsgRecorder conn;
    MsgConnSend(conn, Bare{});
    MsgConnSend(conn, Move{0x01020304, {1, -2}, 5, -1, true});
    MsgConnSend(conn, Mixed{u"H€", {0x01020304}, {{7, u"x"}, {8, u""}}, id, {{std::byte{0x55}}}, {id}});
    EXPECT_EQ(conn.Find<Move>()[0].target.y, -2);

    const auto sent = conn.Take();
    EXPECT_EQ(sent[0].bytes, Bytes({1, 0}));
    EXPECT_EQ(sent[1].bytes, Bytes({0x29, 1, 4, 3, 2, 1, 0, 0, 0x80, 0x3f, 0, 0, 0, 0xc0, 5, 0, 0xff, 1}));
    EXPECT_EQ(sent[2].bytes, MIXED);

    Receiver receiver;
    for (const auto& message : sent)
        EXPECT_EQ(receiver.channel.Dispatch(message.bytes).bytes, message.bytes.Count());
    EXPECT_EQ(
        receiver.seen,
        "Bare{}"
        "Move{agent: 16909060, target: {x: 1, y: -2}, plane: 5, turn: -1, isRunning: 1}"
        R"(Mixed{name: "H\u20ac", values: [16909060], slots: [{index: 7, label: "x"}, {index: 8, label: ""}], )"
        "id: [10, 11], key: (secret), data: [10, 11]}");
}

TEST(Msg, TellsWhatIsWrongBeforeAnyHandlerRuns) {
    Receiver receiver;
    for (size_t size = 0; size < MIXED.Count(); ++size)
        EXPECT_EQ(receiver.channel.Dispatch(std::span(MIXED).first(size)).status, MSG_INCOMPLETE) << size;
    EXPECT_EQ(receiver.channel.Dispatch(Bytes({2, 0})).status, MSG_UNKNOWN_CODE);
    EXPECT_EQ(receiver.channel.Dispatch(Bytes({0xff, 0xff})).status, MSG_UNKNOWN_CODE);

    // Each count in turn is one above its limit.
    for (const auto& [at, count] : {std::pair(2, 4), {8, 3}, {14, 3}, {16, 3}, {26, 4}}) {
        ByteArray bytes = MIXED;
        bytes[at] = std::byte(count);
        EXPECT_EQ(receiver.channel.Dispatch(bytes).status, MSG_MALFORMED) << at;
    }

    for (const Checked& wrong : {Checked{.color = COLORS}, Checked{.shout = u"ho"},
                                 Checked{.speed = -INFINITY}, Checked{.range = NAN}, Checked{.range = 0}})
        EXPECT_EQ(receiver.channel.Deliver(wrong), MSG_REFUSED) << MsgDump(wrong);
    // 0x101 would be GREEN in a byte.
    ByteArray wide(TMsgEncoded(Checked{.color = GREEN}).Bytes());
    wide[3] = std::byte{1};
    EXPECT_EQ(receiver.channel.Dispatch(wide).status, MSG_REFUSED);

    EXPECT_EQ(receiver.seen, "");
    EXPECT_EQ(receiver.channel.Deliver(Checked{}), MSG_OK);
}

TEST(Msg, TextsAreCutBetweenCharactersAndAtAZero) {
    EXPECT_EQ(TMsgText<4>(u"abcdef").View(), u"abc");
    EXPECT_EQ(TMsgText<4>(u"ab😀").View(), u"ab");
    ByteArray bytes = MIXED;
    bytes[6] = bytes[7] = std::byte{0};
    EXPECT_EQ(MsgDecode<Mixed>(bytes)->name.View(), u"H");
}

TEST(Msg, WhatPeopleWriteArrivesAsOneLine) {
    const std::u16string_view written = u"a\n\u202Eb\x01";
    const Written arrived = *MsgDecode<Written>(TMsgEncoded(Written{written, written, 7}));
    EXPECT_EQ(arrived.coded.View(), written);
    EXPECT_EQ(arrived.said.View(), u"a b");
    EXPECT_EQ(arrived.said.View().data()[3], 0);
    EXPECT_EQ(arrived.after, 7);
}

TEST(Msg, GeneratedMessagesAreWellFormed) {
    int sender = 0;
    TMsgChannel<int> channel;
    channel.On([](int& calls, const Mixed&) { ++calls; });
    ByteArray noise;
    for (uint32_t i = 0; i < 20'000; ++i) noise.Add(std::byte((i * i * 2654435761u) >> 24));

    int count = 0;
    for (std::span<const std::byte> choices = noise; !choices.empty(); ++count) {
        ByteArray bytes;
        MsgGenerate(*channel.GetDefs()[0], choices, bytes);
        ASSERT_EQ(channel.Dispatch(sender, bytes).bytes, bytes.Count());
    }
    EXPECT_EQ(sender, count);
}

}  // namespace
