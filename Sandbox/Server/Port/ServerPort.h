// The one port on loopback behind which all message servers stand, for clients of their own user. A client's
// hello names the channel it wants. The port belongs to its loop's thread, and outlives its servers.
//
//     const auto port = TRY(CServerPort::Open(loop));
//     TMsgServer<Visitor> server(*port, MSG_CHANNEL_FILE);                   // see MsgServer.h
//     client.Connect(port->GetHost(), port->GetPublicKey());
#pragma once

#include <list>

#include "Net/Conn/Conn.h"

class CServerPort {
public:
    // With port 0 the system chooses one.
    static Result<std::unique_ptr<CServerPort>> Open(CNetLoop& loop,
                                                     const DhNumber& privateKey = CptRandom<DH_BYTES>(),
                                                     uint16_t port = 0);

    CNetLoop& GetLoop() const { return m_loop; }
    NetAddress GetAddress() const { return m_listener->GetAddress(); }
    NetHost GetHost() const { return NetAddressGetHost(GetAddress()); }
    const DhNumber& GetPrivateKey() const { return m_privateKey; }
    DhNumber GetPublicKey() const { return CptDhGetPublic(m_privateKey); }

    // Who gets the channel's connections, with the bytes that have been read from each. Null turns them away.
    using Server = std::function<void(NetStream stream, ByteArray received)>;
    void SetServer(EMsgChannel channel, Server server) { m_servers.at(channel) = std::move(server); }

private:
    // A connection that has yet to say what it wants.
    struct Caller {
        explicit Caller(CNetLoop& loop) : deadline(loop) {}

        NetStream stream;
        ByteArray received;
        CNetTimer deadline;
    };

    CServerPort(CNetLoop& loop, const DhNumber& privateKey) : m_loop(loop), m_privateKey(privateKey) {}

    void Accept(NetStream stream);
    void Route(std::list<Caller>::iterator caller);

    CNetLoop& m_loop;
    const DhNumber m_privateKey;
    std::unique_ptr<INetListener> m_listener;
    std::array<Server, MSG_CHANNELS> m_servers;
    std::list<Caller> m_callers;
};
