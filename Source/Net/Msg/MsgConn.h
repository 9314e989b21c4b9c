// Sending messages. A connection belongs to one thread, and takes messages in its order of calls.
//
//     MsgConnSend(NetGameClientGetGameConn(), AgentMsgLagBegin{});
//
// Tests put a recorder in a connection's place:
//
//     CMsgRecorder sent;
//     AgentSetConnection(&sent);
//     ...
//     EXPECT_EQ(sent.Find<AgentMsgLagBegin>().Count(), 1u);
#pragma once

#include "Net/Msg/MsgCodec.h"

class IMsgConn {
public:
    virtual ~IMsgConn() = default;
    // One whole message in its wire form. Never waits; on a connection that isn't up, nothing happens.
    virtual void Send(const MsgDef& def, std::span<const std::byte> bytes) = 0;
};

template <class Message>
void MsgConnSend(IMsgConn& conn, const Message& message) {
    conn.Send(MSG_DEF<Message>, TMsgEncoded(message));
}
// Nothing happens without a connection.
template <class Message>
void MsgConnSend(IMsgConn* conn, const Message& message) {
    if (conn) MsgConnSend(*conn, message);
}

// Keeps what is sent.
class CMsgRecorder final : public IMsgConn {
public:
    struct Sent {
        const MsgDef* def;
        ByteArray bytes;
    };

    void Send(const MsgDef& def, std::span<const std::byte> bytes) override;

    // Those of one type that their receiver would accept.
    template <class Message>
    TArray<Message> Find() const {
        TArray<Message> found;
        for (const Sent& sent : m_sent)
            if (const auto message = MsgDecode<Message>(sent.bytes)) found.Add(*message);
        return found;
    }
    // All so far, which the recorder then forgets.
    TArray<Sent> Take();
    // The same as one line for each message.
    std::string TakeDump();

private:
    TArray<Sent> m_sent;
};
