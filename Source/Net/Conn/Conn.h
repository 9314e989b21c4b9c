// A message connection, for clients and servers: the handshake, encryption, cutting the stream into messages,
// keep-alives, and limits for a peer that is silent, floods or never reads. Used on its loop's thread.
// Destroying it closes it, and is allowed inside its own events.
//
//     m_conn = std::make_unique<CMsgConn>(loop, NetConnect(loop, host), MsgConnEvents{
//         .onMessage = [this](std::span<const std::byte> stream) { return m_channel.Dispatch(stream); },
//         .onClose = [this](ENetError error) { TryAgainLater(); }});
//     m_conn->StartClient(MSG_CHANNEL_FILE, serverKey);
//     MsgConnSend(*m_conn, FileMsgRequest{id});                             // waits for the handshake
#pragma once

#include "Net/Conn/Handshake.h"
#include "Net/Conn/NetStream.h"
#include "Net/Msg/MsgConn.h"

// The connection itself uses these codes, on every channel.
constexpr uint16_t MSG_FIRST_CONTROL_CODE = 0xff00;

// No event is called from inside one of the connection's functions.
struct MsgConnEvents {
    std::function<void()> onOpen = [] {};
    // Handles the message at the start of the stream, as a channel's Dispatch does.
    std::function<MsgExtent(std::span<const std::byte> stream)> onMessage = {};
    // The system has taken everything that was sent: now is the time to send the next part of large data.
    std::function<void()> onDrained = [] {};
    // The client has measured a round trip.
    std::function<void(uint32_t roundTripMs)> onPing = [](uint32_t) {};
    // The last event. The reason is in the log.
    std::function<void(ENetError error)> onClose = [](ENetError) {};
};

struct MsgConnLimits {
    uint32_t handshakeMs = 10'000;
    uint32_t pingMs = 5'000;      // the client's keep-alive
    uint32_t silenceMs = 30'000;  // without a complete message
    size_t unsentBytes = 4 << 20;
    size_t inBytesPerSecond = SIZE_MAX;  // more is delayed
};

class CMsgConn final : public IMsgConn {
public:
    CMsgConn(CNetLoop& loop, NetStream stream, MsgConnEvents events, const MsgConnLimits& limits = {});
    ~CMsgConn() override;

    // Call one of these, once.
    void StartClient(EMsgChannel channel, const DhNumber& serverPublic);
    void StartServer(const DhNumber& privateValue, uint32_t oldestBuild = 0);

    void Send(const MsgDef&, std::span<const std::byte> bytes) override { SendEncoded(bytes); }
    // Sends one or more complete messages.
    void SendEncoded(std::span<const std::byte> bytes);
    size_t GetUnsentBytes() const;

    // For a receiver that can't keep up. Messages that have arrived are still delivered.
    void SetPaused(bool isPaused);
    // Delivers no more messages, and calls onClose soon. Messages that were sent before still go out.
    void Close(ENetError error, std::string_view reason);

    bool IsOpen() const { return m_stream && m_ciphers; }
    // Empty before the connection is established. Kept after the end.
    NetAddress GetPeer() const { return m_stream ? m_stream->GetPeer() : m_lastPeer; }

private:
    struct Server {
        DhNumber privateValue;
        uint32_t oldestBuild;
    };

    void Start();
    void OnData(std::span<std::byte> bytes);
    bool TakeHandshake(std::span<std::byte>& bytes);
    Result<MsgCiphers> FinishHandshake();
    void TakeMessages(std::span<const std::byte> bytes);
    MsgExtent TakeControlMessage(std::span<const std::byte> stream);
    void Write(std::span<const std::byte> bytes);
    void Ping();
    void WatchSilence();
    void LimitRate(size_t bytes);
    void UpdatePause();

    CNetLoop& m_loop;
    NetStream m_stream;  // null after the end
    // Each call of an event holds this too, and sees in it whether the connection still exists.
    struct Owner {
        MsgConnEvents events;
        bool isListening = true;
    };
    const std::shared_ptr<Owner> m_owner;
    const MsgConnLimits m_limits;
    NetAddress m_lastPeer;

    std::optional<CClientHandshake> m_client;
    std::optional<Server> m_server;
    std::optional<MsgCiphers> m_ciphers;
    ByteArray m_partial;  // the beginning of a handshake or message
    ByteArray m_early;    // sent before the end of the handshake
    ByteArray m_scratch;

    CNetTimer m_deadline;
    CNetTimer m_pingTimer;
    CNetTimer m_rateTimer;
    uint64_t m_heardMs = 0;
    uint64_t m_rateSecond = 0;
    size_t m_rateBytes = 0;
    bool m_isPaused = false;
};
