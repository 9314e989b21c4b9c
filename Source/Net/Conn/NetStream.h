// TCP streams and listeners. Used on their loop's thread. Destroying them closes them, and is allowed inside
// their own events.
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

// No event is called from inside one of the stream's functions.
struct NetStreamEvents {
    // Only called if the stream was started before it was connected.
    std::function<void()> onConnected = [] {};
    // The function may change the bytes. They are valid only during the call.
    std::function<void(std::span<std::byte> bytes)> onData = [](auto) {};
    // The system has taken everything that was written.
    std::function<void()> onDrained = [] {};
    // The last event: NET_ERR_CONNECT_FAILED or NET_ERR_CONNECTION_LOST.
    std::function<void(ENetError error, const std::string& reason)> onEnd = [](auto, auto&) {};
};

class INetStream {
public:
    // Written data are still sent if the other end takes them within a few seconds.
    virtual ~INetStream() = default;

    // Reading begins with this call. A second call replaces the events.
    virtual void Start(NetStreamEvents events) = 0;
    // Never blocks. Everything written in one turn of the loop is sent together.
    virtual void Write(std::span<const std::byte> bytes) = 0;
    virtual size_t GetUnsentBytes() const = 0;
    // Stops reading, which slows down the sender. onData may be called once more.
    virtual void SetPaused(bool isPaused) = 0;
    // Empty until it is connected.
    virtual NetAddress GetPeer() const = 0;
};
using NetStream = std::unique_ptr<INetStream>;

// A name lookup by the system, which may block. Any thread may call.
Result<TArray<NetAddress>> NetLookUp(const NetHost& host);
// Looks up the name, and tries all of its addresses.
NetStream NetConnect(CNetLoop& loop, const NetHost& host);

class INetListener {
public:
    virtual ~INetListener() = default;
    virtual NetAddress GetAddress() const = 0;
};

// Listens on the loopback address only. With port 0, the system chooses a port.
Result<std::unique_ptr<INetListener>> NetListen(CNetLoop& loop, uint16_t port,
                                                std::function<void(NetStream stream)> onAccept);
