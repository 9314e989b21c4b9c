#include "Net/Conn/Conn.h"

#include "Base/Os/Exe.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Log.h"
#include "Net/Conn/MsgPerf.h"

MSG_TO_SERVER(CONTROL, MSG_FIRST_CONTROL_CODE, ControlMsgPing) { uint32_t sentMs; };
MSG_TO_CLIENT(CONTROL, MSG_FIRST_CONTROL_CODE, ControlMsgPong) { uint32_t sentMs; };

namespace {

constexpr uint64_t MS_PER_SECOND = 1000;

template <class Record>
std::span<const std::byte> BytesOf(const Record& record) {
    return std::as_bytes(std::span(&record, 1));
}

}  // namespace

CMsgConn::CMsgConn(CNetLoop& loop, NetStream stream, MsgConnEvents events, const MsgConnLimits& limits)
    : m_loop(loop),
      m_stream(std::move(stream)),
      m_owner(std::make_shared<Owner>(Owner{std::move(events)})),
      m_limits(limits),
      m_deadline(loop),
      m_pingTimer(loop),
      m_rateTimer(loop) {}

CMsgConn::~CMsgConn() { m_owner->isListening = false; }

void CMsgConn::StartClient(EMsgChannel channel, const DhNumber& serverPublic) {
    m_client.emplace(channel, ProgramGetBuild(), serverPublic);
    Write(BytesOf(m_client->GetHello()));
    Start();
}

void CMsgConn::StartServer(const DhNumber& privateValue, uint32_t oldestBuild) {
    m_server = {privateValue, oldestBuild};
    Start();
}

void CMsgConn::Start() {
    m_stream->Start({
        .onData = [this](std::span<std::byte> bytes) { OnData(bytes); },
        .onDrained =
            [this, owner = m_owner] {
                if (IsOpen()) owner->events.onDrained();
            },
        .onEnd = [this](ENetError error, const std::string& reason) { Close(error, reason); },
    });
    m_deadline.Start(m_limits.handshakeMs, [this] {
        Close(GetPeer().IsEmpty() ? NET_ERR_CONNECT_FAILED : NET_ERR_TIMEOUT, "no handshake in time");
    });
}

void CMsgConn::Close(ENetError error, std::string_view reason) {
    if (!m_stream) return;
    m_lastPeer = m_stream->GetPeer();
    const bool isUsual =
        error == NET_ERR_CANCELED || error == NET_ERR_CONNECT_FAILED || error == NET_ERR_CONNECTION_LOST;
    LogPrintf(isUsual ? LOG_DEBUG : LOG_ERROR, "Connection %s ends with error %u: %s",
              NetAddressFormat(m_lastPeer), error, reason);
    m_stream.reset();
    m_owner->isListening = false;
    m_pingTimer.Stop();
    m_rateTimer.Stop();
    m_deadline.Start(0, [owner = m_owner, error] { owner->events.onClose(error); });
}

void CMsgConn::SendEncoded(std::span<const std::byte> bytes) {
    if (!m_stream) return;
    if (GetUnsentBytes() + bytes.size() > m_limits.unsentBytes)
        return Close(NET_ERR_TIMEOUT, "the peer doesn't read");
    if (!m_ciphers) return m_early.Append(bytes);
    m_scratch.Assign(bytes);
    m_ciphers->out.Crypt(m_scratch);
    Write(m_scratch);
}

void CMsgConn::Write(std::span<const std::byte> bytes) {
    if (m_client) MsgPerfCount(MSG_PERF_OUT, bytes.size());
    m_stream->Write(bytes);
}

size_t CMsgConn::GetUnsentBytes() const {
    return m_stream ? m_early.Count() + m_stream->GetUnsentBytes() : 0;
}

void CMsgConn::OnData(std::span<std::byte> bytes) {
    if (m_client) MsgPerfCount(MSG_PERF_IN, bytes.size());
    LimitRate(bytes.size());
    if (!m_ciphers && !TakeHandshake(bytes)) return;
    m_ciphers->in.Crypt(bytes);
    TakeMessages(bytes);
}

// Moves `bytes` past the handshake. Returns whether messages can follow.
bool CMsgConn::TakeHandshake(std::span<std::byte>& bytes) {
    const size_t size = m_client ? sizeof(MsgWelcome) : sizeof(MsgHello);
    const size_t taken = std::min(bytes.size(), size - m_partial.Count());
    m_partial.Append(bytes.first(taken));
    bytes = bytes.subspan(taken);
    if (m_partial.Count() < size) return false;

    const Result<MsgCiphers> ciphers = FinishHandshake();
    m_partial.Clear();
    if (!ciphers) {
        Close(static_cast<ENetError>(ciphers.ErrorCode()), ciphers.Error());
        return false;
    }
    m_ciphers = *ciphers;
    m_heardMs = m_loop.GetMs();
    WatchSilence();
    if (m_client) Ping();
    if (!m_early.IsEmpty()) SendEncoded(std::exchange(m_early, {}));

    const auto owner = m_owner;
    if (owner->isListening) owner->events.onOpen();
    return owner->isListening;
}

Result<MsgCiphers> CMsgConn::FinishHandshake() {
    ByteCursor cursor(m_partial);
    if (m_client) return m_client->Finish(*cursor.Read<MsgWelcome>());

    const MsgServerHandshake answer =
        TRY(MsgAnswerHello(*cursor.Read<MsgHello>(), m_server->privateValue, m_server->oldestBuild));
    Write(BytesOf(answer.welcome));
    if (answer.welcome.result != NET_SUCCESS) return FailCode(answer.welcome.result, "the client is too old");
    return answer.ciphers;
}

void CMsgConn::TakeMessages(std::span<const std::byte> bytes) {
    // Moved out of the connection, since a handler may destroy it.
    ByteArray joined = std::move(m_partial);
    if (!joined.IsEmpty()) {
        joined.Append(bytes);
        bytes = joined;
    }

    const auto owner = m_owner;
    const uint64_t nowMs = m_loop.GetMs();
    while (const std::optional<uint16_t> code = ByteCursor(bytes).Read<uint16_t>()) {
        const MsgExtent extent =
            *code >= MSG_FIRST_CONTROL_CODE ? TakeControlMessage(bytes) : owner->events.onMessage(bytes);
        if (!owner->isListening) return;
        if (extent.status == MSG_INCOMPLETE) break;
        if (extent.status == MSG_UNKNOWN_CODE || extent.status == MSG_MALFORMED)
            return Close(NET_ERR_PROTOCOL, StrPrintf("message %#x is unknown or malformed", *code));
        bytes = bytes.subspan(extent.bytes);
        m_heardMs = nowMs;
    }
    if (bytes.size() > MSG_MAX_BYTES) return Close(NET_ERR_PROTOCOL, "a message is too long");
    if (joined.IsEmpty())
        joined.Append(bytes);
    else
        joined.RemoveAt(0, joined.Count() - bytes.size());
    m_partial = std::move(joined);
}

MsgExtent CMsgConn::TakeControlMessage(std::span<const std::byte> stream) {
    const MsgExtent extent = MsgMeasure(m_client ? MSG_DEF<ControlMsgPong> : MSG_DEF<ControlMsgPing>, stream);
    if (extent.status != MSG_OK) return extent;
    const auto bytes = stream.first(extent.bytes);
    if (m_client) {
        const auto pong = MsgDecode<ControlMsgPong>(bytes);
        if (!pong) return {MSG_UNKNOWN_CODE};
        m_owner->events.onPing(
            std::min(static_cast<uint32_t>(m_loop.GetMs()) - pong->sentMs, m_limits.silenceMs));
    } else {
        const auto ping = MsgDecode<ControlMsgPing>(bytes);
        if (!ping) return {MSG_UNKNOWN_CODE};
        MsgConnSend(*this, ControlMsgPong{ping->sentMs});
    }
    return extent;
}

void CMsgConn::Ping() {
    m_pingTimer.Start(m_limits.pingMs, [this] { Ping(); });
    MsgConnSend(*this, ControlMsgPing{static_cast<uint32_t>(m_loop.GetMs())});
}

void CMsgConn::WatchSilence() {
    const uint64_t nowMs = m_loop.GetMs();
    // A paused connection receives nothing, so the peer's silence doesn't count.
    if (m_isPaused) m_heardMs = nowMs;
    const uint64_t endMs = m_heardMs + m_limits.silenceMs;
    if (nowMs >= endMs) return Close(NET_ERR_TIMEOUT, "the peer is silent");
    m_deadline.Start(endMs - nowMs, [this] { WatchSilence(); });
}

void CMsgConn::LimitRate(size_t bytes) {
    const uint64_t nowMs = m_loop.GetMs();
    if (std::exchange(m_rateSecond, nowMs / MS_PER_SECOND) != nowMs / MS_PER_SECOND) m_rateBytes = 0;
    m_rateBytes += bytes;
    if (m_rateBytes < m_limits.inBytesPerSecond) return;
    m_rateTimer.Start(MS_PER_SECOND - nowMs % MS_PER_SECOND, [this] { UpdatePause(); });
    UpdatePause();
}

void CMsgConn::SetPaused(bool isPaused) {
    if (std::exchange(m_isPaused, isPaused)) m_heardMs = m_loop.GetMs();
    UpdatePause();
}

void CMsgConn::UpdatePause() {
    if (m_stream) m_stream->SetPaused(m_isPaused || m_rateTimer.IsRunning());
}
