#include "Net/Conn/NetStream.h"

#include <asio/connect.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/write.hpp>

#include "Base/Os/Seal.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Log.h"
#include "Net/Conn/NetLoopState.h"

using asio::ip::tcp;

namespace {

constexpr size_t READ_BYTES = 0x10000;
constexpr uint32_t LINGER_MS = 5'000;
constexpr uint32_t ACCEPT_RETRY_MS = 100;

// TCP normally doubles the pause before each retransmission. So after an outage, a connection can stay dead
// for as long again, which a player sees as a frozen loading screen. Limiting the pause needs Linux 6.15.
void LimitRetryPause(int socket) {
    constexpr int TCP_RETRY_PAUSE_MAX_MS = 44, PAUSE_MS = 1000;
    // With short pauses, TCP would reach its maximum number of tries too soon.
    constexpr int GIVE_UP_MS = 60'000;
    if (!setsockopt(socket, IPPROTO_TCP, TCP_RETRY_PAUSE_MAX_MS, &PAUSE_MS, sizeof(PAUSE_MS)))
        setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &GIVE_UP_MS, sizeof(GIVE_UP_MS));
}

NetAddress ToAddress(const tcp::endpoint& endpoint) {
    return NetAddressParse({endpoint.address().to_string(), endpoint.port()}).value_or(NetAddress());
}

}  // namespace

// Stays alive until its owner and all of its operations have released it, so each handler first checks
// whether it is still wanted.
class NetSocket : public std::enable_shared_from_this<NetSocket> {
public:
    NetSocket(CNetLoop& loop, tcp::socket socket)
        : m_state(loop.GetState()), m_socket(std::move(socket)), m_resolver(m_state.io), m_linger(loop) {
        m_state.sockets.insert(this);
    }
    ~NetSocket() { m_state.sockets.erase(this); }

    void Connect(const NetHost& host) {
        if (OsIsSealed()) return Connect(std::vector<tcp::endpoint>());  // which ends as where nobody answers
        if (const auto address = NetAddressParse(host))
            return Connect({{asio::ip::make_address(host.name), host.port}});
        m_resolver.async_resolve(host.name, std::to_string(host.port), tcp::resolver::numeric_service,
                                 [this, self = shared_from_this()](asio::error_code error, auto found) {
                                     if (m_phase == CLOSED) return;
                                     if (error) return End(NET_ERR_CONNECT_FAILED, error);
                                     Connect({found.begin(), found.end()});
                                 });
    }
    void Accepted() {
        Open();
        asio::error_code error;
        const tcp::endpoint remote = m_socket.remote_endpoint(error);
        for (NetSocket* other : m_state.sockets) {
            if (!other->m_awaitsTwin || other->m_socket.local_endpoint(error) != remote) continue;
            other->m_awaitsTwin = false;
            m_twin = other->m_sent;
            other->m_twin = m_sent;
        }
    }
    void Start(NetStreamEvents events) {
        m_events = std::make_shared<NetStreamEvents>(std::move(events));
        Read();
    }
    void Write(std::span<const std::byte> bytes) {
        if (m_phase == CLOSED) return;
        m_waiting.Append(bytes);
        m_sent->bytes += bytes.size();
        if (m_phase != OPEN || std::exchange(m_isWriting, true)) return;
        asio::post(m_state.io, [self = shared_from_this()] { self->Flush(); });
    }
    size_t GetUnsentBytes() const { return m_phase == CLOSED ? 0 : m_waiting.Count() + m_leaving.Count(); }
    void SetPaused(bool isPaused) {
        m_isPaused = isPaused;
        Read();
    }
    NetAddress GetPeer() const { return m_peer; }

    // Called when the owner destroys its stream.
    void Release() {
        m_events.reset();
        if (m_phase != OPEN) return Abort();
        // Closing a socket with unread data resets the connection, and the other end might lose the last
        // bytes. So this continues to read until the other end closes too.
        m_phase = LINGERING;
        m_linger.Start(LINGER_MS, [self = shared_from_this()] { self->Abort(); });
        SetPaused(false);
        if (!m_isWriting) Flush();
    }
    void Abort() {
        m_phase = CLOSED;
        m_sent->hasEnded = true;
        m_resolver.cancel();
        asio::error_code ignored;
        m_socket.close(ignored);
        m_linger.Stop();
    }

    bool IsUnderWay() const {
        if (m_phase == CLOSED) return false;
        if (m_phase == CONNECTING || (m_awaitsTwin && m_state.listeningPorts.contains(m_peer.port)))
            return true;
        return m_isReading && m_twin && (m_twin->hasEnded || m_twin->bytes > m_receivedBytes);
    }

private:
    enum EPhase { CONNECTING, OPEN, LINGERING, CLOSED };
    struct Sent {
        uint64_t bytes = 0;
        bool hasEnded = false;
    };

    void Connect(const std::vector<tcp::endpoint>& endpoints) {
        m_awaitsTwin = true;
        asio::async_connect(m_socket, endpoints,
                            [this, self = shared_from_this()](asio::error_code error, auto) {
                                if (m_phase == CLOSED) return;
                                if (error) return End(NET_ERR_CONNECT_FAILED, error);
                                Open();
                                Read();
                                if (!m_waiting.IsEmpty()) Flush();
                                if (const auto events = m_events) events->onConnected();
                            });
    }
    void Open() {
        m_phase = OPEN;
        asio::error_code ignored;
        m_socket.set_option(tcp::no_delay(true), ignored);
        LimitRetryPause(m_socket.native_handle());
        m_peer = ToAddress(m_socket.remote_endpoint(ignored));
    }

    void Read() {
        const bool isWanted = (m_phase == OPEN && m_events) || m_phase == LINGERING;
        if (!isWanted || m_isPaused || std::exchange(m_isReading, true)) return;
        m_incoming.SetCountRaw(READ_BYTES);
        m_socket.async_read_some(
            asio::buffer(m_incoming.data(), m_incoming.Count()),
            [self = shared_from_this()](auto error, size_t count) { self->OnRead(error, count); });
    }
    void OnRead(asio::error_code error, size_t count) {
        if (error) return End(NET_ERR_CONNECTION_LOST, error);
        m_receivedBytes += count;
        // m_isReading is still set, so that the event can't start a read that would overwrite its bytes.
        if (const auto events = m_events; events && m_phase == OPEN)
            events->onData(std::span(m_incoming).first(count));
        m_isReading = false;
        Read();
    }

    void Flush() {
        if (m_phase == CLOSED) return;
        m_leaving.Clear();
        m_isWriting = !m_waiting.IsEmpty();
        if (!m_isWriting) return OnDrained();
        std::swap(m_leaving, m_waiting);
        asio::async_write(m_socket, asio::buffer(m_leaving.data(), m_leaving.Count()),
                          [self = shared_from_this()](asio::error_code error, size_t) {
                              // The read reports the end, after everything that the other side sent before
                              // it.
                              if (error) self->m_waiting.Clear();
                              self->Flush();
                          });
    }
    void OnDrained() {
        if (const auto events = m_events) return events->onDrained();
        if (m_phase != LINGERING) return;
        asio::error_code ignored;
        m_socket.shutdown(tcp::socket::shutdown_send, ignored);
        m_sent->hasEnded = true;
    }

    void End(ENetError result, asio::error_code error) {
        if (m_phase == CLOSED) return;
        Abort();
        if (const auto events = std::exchange(m_events, nullptr)) events->onEnd(result, error.message());
    }

    NetLoopState& m_state;
    tcp::socket m_socket;
    tcp::resolver m_resolver;
    CNetTimer m_linger;
    std::shared_ptr<NetStreamEvents> m_events;  // shared with the running event, which may replace them
    EPhase m_phase = CONNECTING;
    NetAddress m_peer;
    ByteArray m_incoming;
    ByteArray m_waiting;
    ByteArray m_leaving;
    bool m_isPaused = false;
    bool m_isReading = false;
    bool m_isWriting = false;

    // For stepped loops. The twin is the connection's other end, if that is on the same loop.
    const std::shared_ptr<Sent> m_sent = std::make_shared<Sent>();
    std::shared_ptr<const Sent> m_twin;
    uint64_t m_receivedBytes = 0;
    bool m_awaitsTwin = false;
};

bool NetLoopState::IsAnythingUnderWay() const { return std::ranges::any_of(sockets, &NetSocket::IsUnderWay); }

bool NetLoopState::IsAnythingUnsent() const {
    return std::ranges::any_of(sockets, &NetSocket::GetUnsentBytes);
}

void NetLoopState::AbortSockets() {
    TArray<std::shared_ptr<NetSocket>> all;
    for (NetSocket* socket : sockets) all.Add(socket->shared_from_this());
    for (const auto& socket : all) socket->Abort();
}

namespace {

class Stream final : public INetStream {
public:
    explicit Stream(std::shared_ptr<NetSocket> socket) : m_socket(std::move(socket)) {}
    ~Stream() override { m_socket->Release(); }

    void Start(NetStreamEvents events) override { m_socket->Start(std::move(events)); }
    void Write(std::span<const std::byte> bytes) override { m_socket->Write(bytes); }
    size_t GetUnsentBytes() const override { return m_socket->GetUnsentBytes(); }
    void SetPaused(bool isPaused) override { m_socket->SetPaused(isPaused); }
    NetAddress GetPeer() const override { return m_socket->GetPeer(); }

private:
    const std::shared_ptr<NetSocket> m_socket;
};

class Listener final : public INetListener {
public:
    Listener(CNetLoop& loop, std::function<void(NetStream)> onAccept)
        : m_loop(loop), m_acceptor(loop.GetState().io), m_retry(loop), m_onAccept(std::move(onAccept)) {}
    ~Listener() override { m_loop.GetState().listeningPorts.erase(m_address.port); }

    Result<void> Listen(uint16_t port) {
        asio::error_code error;
        m_acceptor.open(tcp::v4(), error);
        if (!error) m_acceptor.set_option(tcp::acceptor::reuse_address(true), error);
        if (!error) m_acceptor.bind({asio::ip::address_v4::loopback(), port}, error);
        if (!error) m_acceptor.listen(tcp::acceptor::max_listen_connections, error);
        if (error) return Fail("Can't listen on port %u: %s", port, error.message());
        m_address = ToAddress(m_acceptor.local_endpoint(error));
        m_loop.GetState().listeningPorts.insert(m_address.port);
        Accept();
        return {};
    }
    NetAddress GetAddress() const override { return m_address; }

private:
    void Accept() {
        m_acceptor.async_accept(
            [this, alive = std::weak_ptr(m_alive)](asio::error_code error, tcp::socket accepted) {
                if (alive.expired()) return;
                if (error) {
                    LogPrintfThrottled(LOG_ERROR, "Can't accept a connection: %s", error.message());
                    return m_retry.Start(ACCEPT_RETRY_MS, [this] { Accept(); });
                }
                const auto socket = std::make_shared<NetSocket>(m_loop, std::move(accepted));
                socket->Accepted();
                Accept();
                m_onAccept(std::make_unique<Stream>(socket));
            });
    }

    CNetLoop& m_loop;
    tcp::acceptor m_acceptor;
    CNetTimer m_retry;
    const std::function<void(NetStream)> m_onAccept;
    NetAddress m_address;
    const std::shared_ptr<bool> m_alive = std::make_shared<bool>();
};

}  // namespace

Result<TArray<NetAddress>> NetLookUp(const NetHost& host) {
    if (OsIsSealed()) return Fail("a playback looks up no servers");
    asio::io_context io;
    asio::error_code error;
    TArray<NetAddress> addresses;
    for (const auto& found : tcp::resolver(io).resolve(host.name, std::to_string(host.port),
                                                       tcp::resolver::numeric_service, error))
        addresses.Add(ToAddress(found.endpoint()));
    if (error) return Fail("%s", error.message());
    return addresses;
}

NetStream NetConnect(CNetLoop& loop, const NetHost& host) {
    const auto socket = std::make_shared<NetSocket>(loop, tcp::socket(loop.GetState().io));
    socket->Connect(host);
    return std::make_unique<Stream>(socket);
}

Result<std::unique_ptr<INetListener>> NetListen(CNetLoop& loop, uint16_t port,
                                                std::function<void(NetStream stream)> onAccept) {
    auto listener = std::make_unique<Listener>(loop, std::move(onAccept));
    TRY(listener->Listen(port));
    return listener;
}
