// TCP streams and listeners. They belong to their loop's thread, and close when they go, which may be from
// inside one of their own events.
//
//     m_stream = NetConnect(loop, {"127.0.0.1", 7480});
//     m_stream->Start({.onData = [this](std::span<std::byte> bytes) { ... }});
//     m_stream->Write(greeting);                                        // leaves once it is connected
#pragma once

#include <span>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Net/Conn/NetAddress.h"
#include "Net/Conn/NetError.h"
#include "Net/Conn/NetLoop.h"

// None is called from inside one of the stream's functions.
struct NetStreamEvents {
    // Only of a stream that was started before that.
    std::function<void()> onConnected = [] {};
    // The bytes may be changed, and live as long as the call.
    std::function<void(std::span<std::byte> bytes)> onData = [](auto) {};
    // The system has taken all that was written.
    std::function<void()> onDrained = [] {};
    // The last event: NET_ERR_CONNECT_FAILED or NET_ERR_CONNECTION_LOST.
    std::function<void(ENetError error, const std::string& reason)> onEnd = [](auto, auto&) {};
};

class INetStream {
public:
    // What was written is still sent, as long as the other end takes it within a few seconds.
    virtual ~INetStream() = default;

    // Nothing is read before this. A second call replaces the events.
    virtual void Start(NetStreamEvents events) = 0;
    // Never waits. What is written in one turn of the loop leaves together.
    virtual void Write(std::span<const std::byte> bytes) = 0;
    virtual size_t GetUnsentBytes() const = 0;
    // Holds the other end back. One more piece may come after the call.
    virtual void SetPaused(bool isPaused) = 0;
    // Empty until it is connected.
    virtual NetAddress GetPeer() const = 0;
};
using NetStream = std::unique_ptr<INetStream>;

// Asks the system, and waits for its answer. Any thread may call.
Result<TArray<NetAddress>> NetLookUp(const NetHost& host);
// Looks the name up and tries each of its addresses.
NetStream NetConnect(CNetLoop& loop, const NetHost& host);

class INetListener {
public:
    virtual ~INetListener() = default;
    virtual NetAddress GetAddress() const = 0;
};

// On loopback only. With port 0 the system chooses one.
Result<std::unique_ptr<INetListener>> NetListen(CNetLoop& loop, uint16_t port,
                                                std::function<void(NetStream stream)> onAccept);
