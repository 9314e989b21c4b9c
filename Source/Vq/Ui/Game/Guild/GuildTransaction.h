// The guild window's commands. The player reads the answer to each: a line in the chat, or a box that says
// what went wrong. On the interactive thread.
//
//     CGuildTransactions m_transactions;                             a member of the window: one at a time
//
//     notify.On(KICK, DLG_MSG_NOTIFY_YES, [&] { m_command.Begin(TRANSACTION_KICK, member.name); });
//     CGuildCommand m_command{[this] { FrameEnable(Child(KICK), !m_command.IsWaiting()); }};
#pragma once

#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"

enum EGuildTransaction : uint32_t {
    TRANSACTION_NONE,
    TRANSACTION_DEMOTE,
    TRANSACTION_MAKE_LEADER,
    TRANSACTION_LEADER_LEAVE,
    TRANSACTION_ACCEPT,  // an invitation to an alliance
    TRANSACTION_ACCEPT_MEMBERSHIP,
    TRANSACTION_INVITE_ALLIANCE,
    TRANSACTION_DECLINE,
    TRANSACTION_DECLINE_MEMBERSHIP,
    TRANSACTION_INVITE_GUEST,
    TRANSACTION_INVITE_MEMBER,
    TRANSACTION_REMOVE_GUEST,
    TRANSACTION_ALLIANCE_REMOVE,
    TRANSACTION_KICK,
    TRANSACTION_ALLIANCE_LEAVE,
    TRANSACTION_LEAVE,
    TRANSACTION_PROMOTE,
    TRANSACTION_CANCEL_ALLIANCE_INVITE,
    TRANSACTION_CANCEL_MEMBER_INVITE,
    TRANSACTIONS,
};

// Reports the answers to all transactions that begin during its life. Only one may exist.
class CGuildTransactions {
public:
    CGuildTransactions();
    ~CGuildTransactions();

    struct Transaction {
        EGuildTransaction type;
        uint32_t id;
        std::u16string name;
    };
    TArray<Transaction> pending;

private:
    void OnResult(const UiGuildResult& result);

    FrameSubscription m_onResult;
};

// `name` is the person or guild concerned, `id` the invitation or guild if the command needs one. Returns the
// transaction's id, or 0 if it was refused at once.
uint32_t GuildTransactionBegin(EGuildTransaction type, std::u16string_view name, uint32_t id = 0);

// An id for a command that isn't listed above. Its sender reports the answer.
uint32_t GuildTransactionMakeId();

// A transaction that a panel waits for.
class CGuildCommand {
public:
    // `onChange` is called after each change, and never by the constructor.
    explicit CGuildCommand(std::function<void()> onChange) : m_request(std::move(onChange)) {}

    void Begin(EGuildTransaction type, std::u16string_view name, uint32_t id = 0);
    bool IsWaiting() const { return m_request.IsWaiting(); }

private:
    uint32_t m_transaction = 0;
    FrameSubscription m_onResult;
    CGmRequest m_request;
};
