// What every message server is made of: its clients' connections behind a bad line, and the channel with its
// handlers. Everything happens on the port's loop.
//
//     struct Visitor : CServerPeer {                               // what the server keeps for each client
//         uint32_t asked = 0;
//     };
//     TMsgServer<Visitor> server(port, MSG_CHANNEL_FILE);
//     server.channel.On([](Visitor& visitor, const FileMsgRequest&) { MsgConnSend(visitor, answer); });
#pragma once

#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Port/BadLine.h"
#include "Sandbox/Server/Port/ServerPort.h"

// The server's end of one client's connection.
class CServerPeer : public IMsgConn {
public:
    void Send(const MsgDef& def, std::span<const std::byte> bytes) override;
    size_t GetUnsentBytes() const { return m_conn->GetUnsentBytes(); }
    // What was sent still leaves. The peer lives on until the server's onClose, which follows soon.
    void Close(std::string_view reason) { m_conn->Close(NET_ERR_CANCELED, reason); }
    bool IsOpen() const { return m_conn->IsOpen(); }

private:
    template <class Peer>
    friend class TMsgServer;

    CBadLine* m_line = nullptr;
    std::unique_ptr<CMsgConn> m_conn;
    ByteArray m_late;  // the message that the next one overtakes
};

// What a client may ask of a server unless that says otherwise.
constexpr MsgConnLimits SERVER_LIMITS = {.inBytesPerSecond = 256 << 10};
constexpr size_t SERVER_PEERS_MAX = 512;

// A Peer is a CServerPeer, and is made from the loop or from nothing.
template <class Peer>
class TMsgServer {
public:
    TMsgServer(CServerPort& port, EMsgChannel channelId, const MsgConnLimits& limits = SERVER_LIMITS)
        : line(port.GetLoop()), m_port(port), m_channelId(channelId), m_limits(limits) {
        port.SetServer(channelId, [this](NetStream stream, ByteArray received) {
            if (m_peers.size() < SERVER_PEERS_MAX) Accept(line.Wrap(std::move(stream), std::move(received)));
        });
    }
    // Doesn't call onClose.
    ~TMsgServer() { m_port.SetServer(m_channelId, nullptr); }

    TMsgChannel<Peer> channel;
    CBadLine line;
    uint32_t oldestBuild = 0;  // older clients are told to update

    std::function<void(Peer&)> onOpen = [](Peer&) {};
    // A server that looks at the peer first puts something else here.
    std::function<MsgExtent(Peer&, std::span<const std::byte>)> onMessage = [this](Peer& peer, auto stream) {
        return channel.Dispatch(peer, stream);
    };
    std::function<void(Peer&)> onDrained = [](Peer&) {};
    // Hears also of a peer that never opened. The peer is destroyed afterwards.
    std::function<void(Peer&)> onClose = [](Peer&) {};

    // Returns also those that are opening or closing, to which sending does no harm.
    std::list<Peer>& GetPeers() { return m_peers; }

private:
    void Accept(NetStream stream) {
        if constexpr (std::is_default_constructible_v<Peer>)
            m_peers.emplace_back();
        else
            m_peers.emplace_back(m_port.GetLoop());
        const auto peer = std::prev(m_peers.end());
        const auto close = [this, peer](ENetError) {
            onClose(*peer);
            m_peers.erase(peer);
        };
        MsgConnEvents events = {
            .onOpen = [this, peer] { onOpen(*peer); },
            .onMessage = [this, peer](std::span<const std::byte> bytes) { return onMessage(*peer, bytes); },
            .onDrained = [this, peer] { onDrained(*peer); },
            .onClose = close,
        };
        CServerPeer& base = *peer;
        base.m_line = &line;
        base.m_conn =
            std::make_unique<CMsgConn>(m_port.GetLoop(), std::move(stream), std::move(events), m_limits);
        base.m_conn->StartServer(m_port.GetPrivateKey(), oldestBuild);
    }

    CServerPort& m_port;
    const EMsgChannel m_channelId;
    const MsgConnLimits m_limits;
    std::list<Peer> m_peers;
};
