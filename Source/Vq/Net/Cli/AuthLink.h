// The connection to the authentication server, and the transactions on it. A lost connection is reconnected
// automatically. A transaction is queued, sent, and then answered, cancelled or timed out: its function is
// called exactly once. For the network's thread.
//
//     link.Ask({NET_TRANSACTION_CHARACTER_DELETE}, AuthMsgDeleteCharacter{.name = name}, {.name = name},
//              [](const NetCharacterDeleteResult& answer) { ... });
#pragma once

#include <list>

#include "Net/Auth/AuthRequests.h"
#include "Net/Conn/Conn.h"
#include "Net/Msg/MsgChannel.h"
#include "Vq/Net/Cli/NetTransaction.h"
#include "Vq/Net/Servers/Servers.h"

constexpr uint32_t NET_TRANSACTION_TIMEOUT_MS = 30'000;

struct TransactionRule {
    ENetTransaction kind;
    // Whether the request may be sent again if the connection is lost before its answer. Other transactions
    // then end with NET_ERR_CONNECTION_LOST.
    bool isRepeatable = false;
    bool needsLogin = true;
    uint32_t timeoutMs = NET_TRANSACTION_TIMEOUT_MS;
};

// What becomes of transactions that need a log-in: they fail, wait or are sent.
enum ELoginGate { LOGIN_GATE_CLOSED, LOGIN_GATE_WAIT, LOGIN_GATE_OPEN };

class CAuthLink {
public:
    // Starts to connect.
    CAuthLink(CNetLoop& loop, const NetServers& servers);

    // Receives the server's messages. Register handlers here for those that aren't answers.
    CMsgChannel channel;
    // Called before transactions are sent or fail because of the change.
    std::function<void()> onOpen = [] {};
    std::function<void()> onLost = [] {};

    bool IsOpen() const { return m_isOpen; }
    const NetAddress& GetAddress() const { return m_address; }
    void SetGate(ELoginGate gate);

    // If no answer comes, `done` gets `unanswered` with the reason as its result. `done` is never called from
    // inside Ask.
    template <class Request, class Answer = typename Request::Answer>
    void Ask(const TransactionRule& rule, Request request, const std::type_identity_t<Answer>& unanswered,
             std::function<void(const std::type_identity_t<Answer>&)> done) {
        channel.Register(MsgHandlers<&CAuthLink::OnAnswer<Answer>>(), *this);
        request.transaction = TakeId();
        const auto finish = [this, unanswered, done = std::move(done)](const void* answer, ENetError error) {
            if (answer) return done(*static_cast<const Answer*>(answer));
            Answer failed = unanswered;
            failed.result = error;
            if constexpr (requires { failed.server; }) failed.server = m_address;
            done(failed);
        };
        Add(request.transaction, rule, TMsgEncoded(request), MSG_DEF<Answer>.id.code, finish);
    }
    // Sends a message that has no answer, if the connection is open.
    template <class Message>
    void Tell(const Message& message) {
        if (m_isOpen) MsgConnSend(*m_conn, message);
    }

    // The server may carry out a cancelled request all the same.
    void Cancel(ENetTransaction kind);
    void CancelAll();
    void CancelWaitingForLogin();
    // Removes transactions without calling their functions, for an owner that reports the end itself.
    void Forget(ENetTransaction kind);

private:
    using Finish = std::function<void(const void* answer, ENetError error)>;
    struct Transaction {
        explicit Transaction(CNetLoop& loop) : deadline(loop) {}

        uint32_t id = 0;
        TransactionRule rule = {};
        ByteArray request;
        uint16_t answerCode = 0;
        Finish finish;
        bool isSent = false;
        CNetTimer deadline;
    };
    using Selector = std::function<bool(const Transaction&)>;

    template <class Answer>
    void OnAnswer(const Answer& answer) {
        End(answer.transaction, MSG_DEF<Answer>.id.code, &answer, NET_SUCCESS);
    }

    uint32_t TakeId() { return ++m_lastId; }
    void Add(uint32_t id, const TransactionRule& rule, std::span<const std::byte> request,
             uint16_t answerCode, Finish finish);
    void EndAfter(Transaction& transaction, uint32_t ms, ENetError error);
    void End(uint32_t id, uint16_t answerCode, const void* answer, ENetError error);
    void Fail(ENetError error, const Selector& isMeant);
    void SendWaiting();

    void Connect();
    void OnOpen();
    MsgExtent OnMessage(std::span<const std::byte> stream);
    void OnClose(ENetError error);

    CNetLoop& m_loop;
    const NetServers m_servers;
    std::list<Transaction> m_transactions;
    uint32_t m_lastId = 0;
    ELoginGate m_gate = LOGIN_GATE_CLOSED;

    std::unique_ptr<CMsgConn> m_conn;
    NetAddress m_address;  // of the last attempt, if known
    bool m_isOpen = false;
    uint64_t m_openedMs = 0;
    size_t m_host = 0;
    size_t m_failedHosts = 0;  // in this round
    uint32_t m_failedRounds = 0;
    CNetTimer m_retry;
    uint64_t m_floodSecond = 0;
    uint32_t m_floodCount = 0;
};
