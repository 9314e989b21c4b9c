// Sending messages. A connection is used on one thread, and sends messages in the order of the calls.
//
//     MsgConnSend(NetGameClientGetGameConn(), AgentMsgLagBegin{});
//
// Tests replace a connection by a recorder:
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
    // Sends one complete message in its wire format. Never blocks. Does nothing if the connection isn't open.
    virtual void Send(const MsgDef& def, std::span<const std::byte> bytes) = 0;
};

template <class Message>
void MsgConnSend(IMsgConn& conn, const Message& message) {
    conn.Send(MSG_DEF<Message>, TMsgEncoded(message));
}
// Does nothing if `conn` is null.
template <class Message>
void MsgConnSend(IMsgConn* conn, const Message& message) {
    if (conn) MsgConnSend(*conn, message);
}

// Records the messages that are sent.
class CMsgRecorder final : public IMsgConn {
public:
    struct Sent {
        const MsgDef* def;
        ByteArray bytes;
    };

    void Send(const MsgDef& def, std::span<const std::byte> bytes) override;

    // All valid messages of one type.
    template <class Message>
    TArray<Message> Find() const {
        TArray<Message> found;
        for (const Sent& sent : m_sent)
            if (const auto message = MsgDecode<Message>(sent.bytes)) found.Add(*message);
        return found;
    }
    // Returns all messages and clears the recorder.
    TArray<Sent> Take();
    // Like Take, but as text with one line for each message.
    std::string TakeDump();

private:
    TArray<Sent> m_sent;
};
