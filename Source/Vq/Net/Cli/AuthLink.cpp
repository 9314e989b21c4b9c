#include "Vq/Net/Cli/AuthLink.h"

#include "Base/Rtl/ByteCursor.h"

namespace {

constexpr MsgConnLimits LIMITS = {.inBytesPerSecond = 1 << 20};
// Each message becomes an event, which takes much more memory than the message.
constexpr uint32_t MESSAGES_PER_SECOND_MAX = 4'000;
constexpr size_t TRANSACTIONS_MAX = 256;
// A connection that ends sooner counts as failed: otherwise a server that closes each connection at once
// would be tried again without longer pauses.
constexpr uint64_t STEADY_MS = 10'000;

}  // namespace

CAuthLink::CAuthLink(CNetLoop& loop, const NetServers& servers)
    : m_loop(loop), m_servers(servers), m_retry(loop) {
    if (!m_servers.auth.IsEmpty()) Connect();
}

void CAuthLink::Connect() {
    m_retry.Stop();
    const NetHost& host = m_servers.auth[m_host];
    m_address = NetAddressParse(host).value_or(NetAddress());
    m_conn = std::make_unique<CMsgConn>(
        m_loop, NetConnect(m_loop, host),
        MsgConnEvents{.onOpen = [this] { OnOpen(); },
                      .onMessage = [this](auto stream) { return OnMessage(stream); },
                      .onClose = [this](ENetError error) { OnClose(error); }},
        LIMITS);
    m_conn->StartClient(MSG_CHANNEL_AUTH, *m_servers.key);
}

void CAuthLink::OnOpen() {
    m_address = m_conn->GetPeer();
    m_isOpen = true;
    m_openedMs = m_loop.GetMs();
    m_failedHosts = 0;
    onOpen();
    SendWaiting();
}

MsgExtent CAuthLink::OnMessage(std::span<const std::byte> stream) {
    const uint64_t second = m_loop.GetMs() / 1000;
    if (std::exchange(m_floodSecond, second) != second) m_floodCount = 0;
    if (++m_floodCount > MESSAGES_PER_SECOND_MAX) m_conn->Close(NET_ERR_PROTOCOL, "the server floods");

    const MsgExtent extent = channel.Dispatch(stream);
    if (extent.status == MSG_REFUSED) {
        // If it was an answer, the transaction can't end in any other way.
        ByteCursor cursor(stream.first(extent.bytes));
        const uint16_t code = *cursor.Read<uint16_t>();
        End(cursor.Read<uint32_t>().value_or(0), code, nullptr, NET_ERR_PROTOCOL);
    }
    return extent;
}

void CAuthLink::OnClose(ENetError error) {
    m_conn.reset();
    const bool wasOpen = std::exchange(m_isOpen, false);
    if (!wasOpen) {
        m_host = (m_host + 1) % m_servers.auth.Count();
        if (++m_failedHosts < m_servers.auth.Count()) return Connect();
        m_failedHosts = 0;
    }
    if (wasOpen && m_loop.GetMs() - m_openedMs >= STEADY_MS) m_failedRounds = 0;
    m_retry.Start(NetGetRetryPauseMs(++m_failedRounds), [this] { Connect(); });

    if (wasOpen) {
        onLost();
        for (Transaction& transaction : m_transactions) transaction.isSent &= !transaction.rule.isRepeatable;
        Fail(error == NET_ERR_PROTOCOL ? error : NET_ERR_CONNECTION_LOST, &Transaction::isSent);
    } else {
        // A log-in fails at once, as the player waits. Requests of a logged-in player wait for the server to
        // come back.
        const bool isLasting = error == NET_ERR_OLD_BUILD || error == NET_ERR_SERVER_NOT_TRUSTED;
        Fail(error,
             [&](const Transaction& transaction) { return isLasting || !transaction.rule.needsLogin; });
    }
}

void CAuthLink::Add(uint32_t id, const TransactionRule& rule, std::span<const std::byte> request,
                    uint16_t answerCode, Finish finish) {
    Transaction& transaction = m_transactions.emplace_back(m_loop);
    transaction.id = id;
    transaction.rule = rule;
    transaction.answerCode = answerCode;
    transaction.finish = std::move(finish);
    if (m_servers.auth.IsEmpty()) return EndAfter(transaction, 0, NET_ERR_NO_AUTH_SERVER);
    if (rule.needsLogin && m_gate == LOGIN_GATE_CLOSED)
        return EndAfter(transaction, 0, NET_ERR_LOGIN_REQUIRED);
    if (m_transactions.size() > TRANSACTIONS_MAX) return EndAfter(transaction, 0, NET_ERR_SERVER_BUSY);

    transaction.request.Assign(request);
    EndAfter(transaction, rule.timeoutMs, NET_ERR_TIMEOUT);
    // The player waits for the answer, so connect without the rest of the pause.
    if (!m_conn && !rule.needsLogin) Connect();
    SendWaiting();
}

void CAuthLink::SendWaiting() {
    if (!m_isOpen) return;
    for (Transaction& transaction : m_transactions) {
        const bool mustWait = transaction.rule.needsLogin && m_gate != LOGIN_GATE_OPEN;
        if (transaction.isSent || transaction.request.IsEmpty() || mustWait) continue;
        transaction.isSent = true;
        m_conn->SendEncoded(transaction.request);
    }
}

void CAuthLink::SetGate(ELoginGate gate) {
    m_gate = gate;
    if (gate == LOGIN_GATE_OPEN) SendWaiting();
    if (gate == LOGIN_GATE_CLOSED)
        Fail(NET_ERR_LOGIN_REQUIRED,
             [](const Transaction& waiting) { return waiting.rule.needsLogin && !waiting.isSent; });
}

void CAuthLink::EndAfter(Transaction& transaction, uint32_t ms, ENetError error) {
    transaction.deadline.Start(
        ms, [this, &transaction, error] { End(transaction.id, transaction.answerCode, nullptr, error); });
}

// Does nothing if the transaction has already ended.
void CAuthLink::End(uint32_t id, uint16_t answerCode, const void* answer, ENetError error) {
    const auto transaction = std::ranges::find(m_transactions, id, &Transaction::id);
    if (transaction == m_transactions.end() || transaction->answerCode != answerCode) return;
    if (answer && !transaction->isSent) return;
    const Finish finish = std::move(transaction->finish);
    m_transactions.erase(transaction);
    finish(answer, error);
}

void CAuthLink::Fail(ENetError error, const Selector& isMeant) {
    // Collected first, since the functions may start and end transactions.
    TArray<std::pair<uint32_t, uint16_t>> meant;
    for (const Transaction& transaction : m_transactions)
        if (isMeant(transaction)) meant.Add({transaction.id, transaction.answerCode});
    for (const auto& [id, answerCode] : meant) End(id, answerCode, nullptr, error);
}

void CAuthLink::Cancel(ENetTransaction kind) {
    Fail(NET_ERR_CANCELED, [&](const Transaction& transaction) { return transaction.rule.kind == kind; });
}

void CAuthLink::CancelAll() {
    Fail(NET_ERR_CANCELED, [](const Transaction&) { return true; });
}

void CAuthLink::CancelWaitingForLogin() {
    Fail(NET_ERR_CANCELED,
         [](const Transaction& waiting) { return waiting.rule.needsLogin && !waiting.isSent; });
}

void CAuthLink::Forget(ENetTransaction kind) {
    m_transactions.remove_if([&](const Transaction& transaction) { return transaction.rule.kind == kind; });
}
