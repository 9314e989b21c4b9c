#include "Vq/Net/Cli/GameLink.h"

#include "Base/Rtl/ByteCursor.h"

namespace {

constexpr size_t BATCH_BYTES = 0x10000;
constexpr size_t UNHANDLED_BYTES_MAX = 1 << 20;

}  // namespace

CGameLink::CGameLink(CNetLoop& loop, const NetServers& servers, CAuthLink& auth, const NetPoster& post)
    : m_loop(loop), m_key(servers.key), m_auth(auth), m_post(post), m_deadline(loop), m_batchTimer(loop) {
    m_door.Register(MsgHandlers<&CGameLink::OnAdmission>(), *this);
    m_control.Register(MsgHandlers<&CGameLink::OnDismiss>(), *this);
}

void CGameLink::Connect(const NetGameTarget& target, std::span<const MsgDef* const> defs) {
    Disconnect(NET_ERR_CANCELED);
    ++m_number;
    m_phase = PHASE_TICKET;
    m_target = target;
    const NetHost host = NetAddressGetHost(target.server);
    if (!m_key || host.name.empty()) return End(NET_ERR_CONNECT_FAILED);

    m_defsByCode.Clear();
    for (const MsgDef* def : defs) {
        m_defsByCode.SetCount(std::max<size_t>(m_defsByCode.Count(), def->id.code + 1));
        m_defsByCode[def->id.code] = def;
    }

    // The handshake and the request for the ticket run in parallel.
    const auto onClose = [this](ENetError error) {
        End(m_phase == PHASE_PLAYING && error == NET_ERR_TIMEOUT ? NET_ERR_CONNECTION_LOST : error);
    };
    m_conn = std::make_unique<CMsgConn>(
        m_loop, NetConnect(m_loop, host),
        MsgConnEvents{.onMessage = [this](auto stream) { return OnMessage(stream); },
                      .onPing = [this](uint32_t ms) { m_post(NET_POSTED_PING, ms); },
                      .onClose = onClose});
    m_conn->StartClient(MSG_CHANNEL_GAME, *m_key);
    m_auth.Ask({.kind = NET_TRANSACTION_GAME_CONNECT, .isRepeatable = true},
               AuthMsgGetTicket{.seat = target.seat}, {},
               [this](const AuthMsgTicket& answer) { OnTicket(answer); });
    m_deadline.Start(NET_TRANSACTION_TIMEOUT_MS, [this] { End(NET_ERR_TIMEOUT); });
}

void CGameLink::OnTicket(const AuthMsgTicket& answer) {
    if (answer.result) return End(answer.result);
    m_phase = PHASE_ADMISSION;
    MsgConnSend(*m_conn, GameMsgEnter{answer.ticket, m_target.guildValue, m_target.extraValue});
}

void CGameLink::OnAdmission(const GameMsgAdmission& admission) {
    if (admission.result || m_phase != PHASE_ADMISSION)
        return End(admission.result ? admission.result : NET_ERR_PROTOCOL);
    m_phase = PHASE_PLAYING;
    m_deadline.Stop();
    m_post(NET_EVENT_GAME_CONNECT, {m_number, NET_SUCCESS, m_target.server});
}

void CGameLink::OnDismiss(const GameMsgDismiss& dismiss) { End(dismiss.reason); }

MsgExtent CGameLink::OnMessage(std::span<const std::byte> stream) {
    if (m_phase != PHASE_PLAYING) return m_door.Dispatch(stream);
    const uint16_t code = *ByteCursor(stream).Read<uint16_t>();
    if (code >= m_defsByCode.Count() || !m_defsByCode[code]) return m_control.Dispatch(stream);

    const MsgExtent extent = MsgMeasure(*m_defsByCode[code], stream);
    if (extent.status != MSG_OK) return extent;
    // All messages of one read are posted as one event.
    if (m_batch.IsEmpty()) m_batchTimer.Start(0, [this] { PostBatch(); });
    m_batch.Append(stream.first(extent.bytes));
    if (m_batch.Count() >= BATCH_BYTES) PostBatch();
    return extent;
}

void CGameLink::PostBatch() {
    if (m_batch.IsEmpty()) return;
    m_post.postBytes(NET_POSTED_GAME_MESSAGES, m_batch);
    m_unhandledBytes += m_batch.Count();
    m_batch.Clear();
    if (m_conn && m_unhandledBytes > UNHANDLED_BYTES_MAX) m_conn->SetPaused(true);
}

void CGameLink::Acknowledge(size_t bytes) {
    m_unhandledBytes -= std::min(bytes, m_unhandledBytes);
    if (m_conn && m_unhandledBytes <= UNHANDLED_BYTES_MAX) m_conn->SetPaused(false);
}

void CGameLink::Send(uint32_t connection, std::span<const std::byte> messages) {
    if (m_phase == PHASE_PLAYING && connection == m_number) m_conn->SendEncoded(messages);
}

void CGameLink::CancelConnecting() {
    if (m_phase != PHASE_PLAYING) Disconnect(NET_ERR_CANCELED);
}

void CGameLink::Disconnect(ENetError reason) {
    if (m_phase == PHASE_NONE) return;
    if (m_phase != PHASE_TICKET && reason == NET_ERR_CANCELED) MsgConnSend(*m_conn, GameMsgLeave{});
    End(reason);
}

void CGameLink::End(ENetError error) {
    m_conn.reset();
    m_deadline.Stop();
    m_auth.Forget(NET_TRANSACTION_GAME_CONNECT);
    PostBatch();
    if (std::exchange(m_phase, PHASE_NONE) == PHASE_PLAYING)
        m_post(NET_EVENT_GAME_CLOSED, {error});
    else
        m_post(NET_EVENT_GAME_CONNECT, {m_number, error, m_target.server});
}
