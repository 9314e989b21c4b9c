// A bad line between a server and its clients, for tests and for playing as if from far away. It delays,
// jitters and stalls, always keeping the order; it cuts connections; and it can make the server lie or
// mix up its messages. Its
// settings may change at any time, on the loop's thread, and hold for every connection of the server.
//
//     server.line.delayMs = 150;                                   // a round trip of 300 ms
//     server.line.Stall(5'000);
//     server.line.cutAfterBytesOut = 1'000;                        // once
//     server.line.Lie([](AuthMsgCharacter& character) { character.name = u""; });
#pragma once

#include <list>

#include "Base/Rtl/Random.h"
#include "Net/Conn/NetStream.h"
#include "Net/Msg/MsgCodec.h"

class CBadLine {
public:
    explicit CBadLine(CNetLoop& loop);
    ~CBadLine();

    // For each direction. The jitter comes on top, from 0 to so much.
    uint32_t delayMs = 0;
    uint32_t jitterMs = 0;
    CRandom random{1};

    // These count down, "out" being toward the clients. The connection that brings one to zero is cut there,
    // and the setting is gone.
    std::optional<uint64_t> cutAfterBytesOut;
    std::optional<uint64_t> cutAfterBytesIn;
    std::optional<uint64_t> cutAfterMessagesOut;  // at 0 the server has done its work, but its answer is lost

    // About one message of so many, toward the clients, arrives after the next one. 0 keeps the order.
    uint32_t swapEvery = 0;

    // Gets each message that the server sends, and may change, lengthen or empty it.
    std::function<void(const MsgDef& def, ByteArray& bytes)> lie;
    // Does the same for messages of one type, with a function that takes a reference to one.
    template <class Function>
    void Lie(Function change) {
        LieAbout(std::function(std::move(change)));
    }

    // Nothing passes for so long.
    void Stall(uint32_t ms) { m_stallEndMs = m_loop.GetMs() + ms; }
    // Cuts all connections now. What is on the way is lost.
    void Cut();

    // The server's end of a connection, behind this line, which outlives it. It is started at once;
    // `received` has been read from it already.
    NetStream Wrap(NetStream stream, ByteArray received);

private:
    class Connection;
    class Stream;

    template <class Message>
    void LieAbout(std::function<void(Message&)> change) {
        lie = [change](const MsgDef&, ByteArray& bytes) {
            std::optional<Message> message = MsgDecode<Message>(bytes);
            if (!message) return;
            change(*message);
            bytes.Assign(TMsgEncoded(*message));
        };
    }

    CNetLoop& m_loop;
    uint64_t m_stallEndMs = 0;
    std::list<std::unique_ptr<Connection>> m_connections;
};
