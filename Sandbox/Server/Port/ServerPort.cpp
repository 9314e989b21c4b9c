#include "Sandbox/Server/Port/ServerPort.h"

#include "Base/Os/PeerUser.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Log.h"

namespace {

constexpr size_t CALLERS_MAX = 256;

}  // namespace

Result<std::unique_ptr<CServerPort>> CServerPort::Open(CNetLoop& loop, const DhNumber& privateKey,
                                                       uint16_t port) {
    std::unique_ptr<CServerPort> opened(new CServerPort(loop, privateKey));
    opened->m_listener = TRY(
        NetListen(loop, port, [self = opened.get()](NetStream stream) { self->Accept(std::move(stream)); }));
    return opened;
}

void CServerPort::Accept(NetStream stream) {
    const EOsPeer peer = OsGetPeerUser(GetAddress().port, stream->GetPeer().port);
    if (peer == OS_PEER_OTHER_USER)
        LogPrintfThrottled(LOG_ERROR, "Another user of this computer is turned away");
    if (peer != OS_PEER_OWN_USER) return;
    // An honest client says hello at once, so the one that has waited longest goes.
    if (m_callers.size() == CALLERS_MAX) m_callers.pop_front();
    const auto caller = m_callers.emplace(m_callers.end(), m_loop);
    caller->stream = std::move(stream);
    caller->deadline.Start(MsgConnLimits().handshakeMs, [this, caller] { m_callers.erase(caller); });
    const auto onData = [this, caller](std::span<std::byte> bytes) {
        caller->received.Append(bytes);
        Route(caller);
    };
    caller->stream->Start(
        {.onData = onData, .onEnd = [this, caller](auto, auto&) { m_callers.erase(caller); }});
}

void CServerPort::Route(std::list<Caller>::iterator caller) {
    const std::optional<MsgHello> hello = ByteCursor(caller->received).Read<MsgHello>();
    if (!hello) return;
    if (hello->channel < m_servers.size() && m_servers[hello->channel])
        m_servers[hello->channel](std::move(caller->stream), std::move(caller->received));
    m_callers.erase(caller);
}
