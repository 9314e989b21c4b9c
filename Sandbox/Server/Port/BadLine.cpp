#include "Sandbox/Server/Port/BadLine.h"

#include <deque>

namespace {

// Beyond this the line holds the sender back, as a real one would.
constexpr size_t LINE_CAPACITY_BYTES = 16 << 20;

// For a function that may destroy what holds it.
void CallCopy(auto function, auto&... arguments) { function(arguments...); }

// How much of the piece passes before the cut, if that lies in it.
std::optional<size_t> FindCut(std::optional<uint64_t>& bytesLeft, size_t size) {
    if (!bytesLeft) return {};
    if (*bytesLeft <= size) return *std::exchange(bytesLeft, std::nullopt);
    *bytesLeft -= size;
    return {};
}

// One direction. Pieces leave in their order, each when it is due; an empty one is the end of the stream.
class Lane {
public:
    Lane(CNetLoop& loop, const uint64_t& stallEndMs, std::function<void(ByteArray&)> deliver)
        : m_loop(loop), m_stallEndMs(stallEndMs), m_deliver(std::move(deliver)), m_timer(loop) {}

    bool IsEmpty() const { return m_pieces.empty(); }
    size_t GetBytes() const { return m_bytes; }

    void Add(uint64_t dueMs, std::span<const std::byte> bytes) {
        m_bytes += bytes.size();
        const bool joins = !IsEmpty() && !bytes.empty() && !m_pieces.back().bytes.IsEmpty();
        if (joins && dueMs <= m_pieces.back().dueMs) return m_pieces.back().bytes.Append(bytes);
        m_pieces.push_back({dueMs, ByteArray(bytes)});
        if (!m_timer.IsRunning()) Wait();
    }
    void Clear() {
        m_pieces.clear();
        m_bytes = 0;
        m_timer.Stop();
    }

private:
    struct Piece {
        uint64_t dueMs;
        ByteArray bytes;
    };

    uint64_t GetWaitMs() const {
        const uint64_t nowMs = m_loop.GetMs();
        return std::max({m_pieces.front().dueMs, m_stallEndMs, nowMs}) - nowMs;
    }
    void Wait() {
        m_timer.Start(GetWaitMs(), [this] {
            if (GetWaitMs()) return Wait();
            ByteArray bytes = std::move(m_pieces.front().bytes);
            m_pieces.pop_front();
            m_bytes -= bytes.Count();
            if (!IsEmpty()) Wait();
            CallCopy(m_deliver, bytes);
        });
    }

    CNetLoop& m_loop;
    const uint64_t& m_stallEndMs;
    const std::function<void(ByteArray&)> m_deliver;
    CNetTimer m_timer;
    std::deque<Piece> m_pieces;
    size_t m_bytes = 0;
};

}  // namespace

// The line owns these, so that what a server sent before it closed still takes its time.
class CBadLine::Connection {
public:
    Connection(CBadLine& line, NetStream socket)
        : m_line(line),
          m_socket(std::move(socket)),
          m_peer(m_socket->GetPeer()),
          m_in(line.m_loop, line.m_stallEndMs, [this](ByteArray& bytes) { DeliverIn(bytes); }),
          m_out(line.m_loop, line.m_stallEndMs, [this](ByteArray& bytes) { DeliverOut(bytes); }),
          m_drained(line.m_loop) {
        m_socket->Start({.onData = [this](std::span<std::byte> bytes) { Receive(bytes); },
                         .onDrained = [this] { TellDrained(); },
                         .onEnd = [this](ENetError, const std::string&) { m_in.Add(GetDueMs(), {}); }});
    }

    void Start(NetStreamEvents events) { m_events = std::move(events); }
    NetAddress GetPeer() const { return m_peer; }
    void SetPaused(bool isPaused) {
        m_isPaused = isPaused;
        if (m_socket) m_socket->SetPaused(isPaused || m_in.GetBytes() > LINE_CAPACITY_BYTES);
    }
    size_t GetUnsentBytes() const {
        const size_t beyondLine = std::max(m_out.GetBytes(), LINE_CAPACITY_BYTES) - LINE_CAPACITY_BYTES;
        return m_socket ? m_socket->GetUnsentBytes() + beyondLine : 0;
    }

    void Receive(std::span<std::byte> bytes) {
        if (m_isCut) return;
        const std::optional<size_t> cut = FindCut(m_line.cutAfterBytesIn, bytes.size());
        if (!cut && IsClear(m_in) && m_events) return CallCopy(m_events->onData, bytes);
        if (cut != 0u) m_in.Add(GetDueMs(), bytes.first(cut.value_or(bytes.size())));
        if (cut) EndBothWays();
        SetPaused(m_isPaused);
    }
    void Write(std::span<const std::byte> bytes) {
        if (m_isCut || bytes.empty()) return;
        const std::optional<size_t> cut = FindCut(m_line.cutAfterBytesOut, bytes.size());
        if (!cut && IsClear(m_out)) return m_socket->Write(bytes);
        if (cut != 0u) m_out.Add(GetDueMs(), bytes.first(cut.value_or(bytes.size())));
        if (cut) EndBothWays();
        // A long line takes much before the first byte arrives.
        if (!GetUnsentBytes() && !m_drained.IsRunning()) m_drained.Start(0, [this] { TellDrained(); });
    }
    void Cut() {
        if (m_isCut) return;
        m_in.Clear();
        m_out.Clear();
        m_isCut = true;
        m_socket.reset();
        m_in.Add(0, {});
        m_out.Add(0, {});
    }
    // The server lets go.
    void Release() {
        m_events.reset();
        m_isReleased = true;
        m_out.Add(GetDueMs(), {});
    }

private:
    bool IsClear(const Lane& lane) const {
        return lane.IsEmpty() && !m_line.delayMs && !m_line.jitterMs &&
               m_line.m_stallEndMs <= m_line.m_loop.GetMs();
    }
    uint64_t GetDueMs() {
        const uint32_t jitterMs = m_line.jitterMs ? m_line.random.GetUnsigned() % (m_line.jitterMs + 1) : 0;
        return m_line.m_loop.GetMs() + m_line.delayMs + jitterMs;
    }
    void EndBothWays() {
        m_isCut = true;
        m_in.Add(GetDueMs(), {});
        m_out.Add(GetDueMs(), {});
    }
    void TellDrained() {
        if (m_events && !m_isCut && !GetUnsentBytes()) CallCopy(m_events->onDrained);
    }
    void DeliverIn(ByteArray& bytes) {
        SetPaused(m_isPaused);
        if (!m_events) return;
        if (!bytes.IsEmpty()) return CallCopy(m_events->onData, bytes);
        std::exchange(m_events, std::nullopt)->onEnd(NET_ERR_CONNECTION_LOST, "the line has ended");
    }
    void DeliverOut(ByteArray& bytes) {
        if (!bytes.IsEmpty()) return m_socket ? m_socket->Write(bytes) : void();
        m_socket.reset();
        if (m_isReleased)
            m_line.m_connections.remove_if([this](const auto& kept) { return kept.get() == this; });
    }

    CBadLine& m_line;
    NetStream m_socket;
    const NetAddress m_peer;
    std::optional<NetStreamEvents> m_events;
    Lane m_in;
    Lane m_out;
    CNetTimer m_drained;
    bool m_isPaused = false;
    bool m_isCut = false;
    bool m_isReleased = false;
};

class CBadLine::Stream final : public INetStream {
public:
    explicit Stream(Connection& connection) : m_connection(connection) {}
    ~Stream() override { m_connection.Release(); }

    void Start(NetStreamEvents events) override { m_connection.Start(std::move(events)); }
    void Write(std::span<const std::byte> bytes) override { m_connection.Write(bytes); }
    size_t GetUnsentBytes() const override { return m_connection.GetUnsentBytes(); }
    void SetPaused(bool isPaused) override { m_connection.SetPaused(isPaused); }
    NetAddress GetPeer() const override { return m_connection.GetPeer(); }

private:
    Connection& m_connection;
};

CBadLine::CBadLine(CNetLoop& loop) : m_loop(loop) {}

CBadLine::~CBadLine() = default;

void CBadLine::Cut() {
    for (const auto& connection : m_connections) connection->Cut();
}

NetStream CBadLine::Wrap(NetStream stream, ByteArray received) {
    Connection& connection =
        *m_connections.emplace_back(std::make_unique<Connection>(*this, std::move(stream)));
    connection.Receive(received);
    return std::make_unique<Stream>(connection);
}
