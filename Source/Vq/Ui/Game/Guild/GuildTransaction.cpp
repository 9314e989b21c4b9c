#include "Vq/Ui/Game/Guild/GuildTransaction.h"

#include "Vq/Comm/CommCli.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Guild/Assets.h"

namespace {

CGuildTransactions* s_transactions = nullptr;
uint32_t s_nextId = 1;  // never reused, so that a late answer can't be taken for a later command's

struct Command {
    void (*send)(std::u16string_view name, uint32_t id, uint32_t transaction);
    TextId done, title;
};

template <auto FUNCTION>
void ByName(std::u16string_view name, uint32_t, uint32_t transaction) {
    FUNCTION(name, transaction);
}
template <auto FUNCTION>
void ById(std::u16string_view, uint32_t id, uint32_t transaction) {
    FUNCTION(id, transaction);
}
template <auto FUNCTION>
void Plain(std::u16string_view, uint32_t, uint32_t transaction) {
    FUNCTION(transaction);
}
template <auto FUNCTION, EGuildInviteKind KIND>
void Invite(std::u16string_view name, uint32_t, uint32_t transaction) {
    FUNCTION(name, KIND, transaction);
}

constexpr Command COMMANDS[TRANSACTIONS] = {
    {},
    {ByName<GuildCliDemote>, TEXT_GUILD_DONE_DEMOTE.id, TEXT_GUILD_NAME_DEMOTE.id},
    {ByName<GuildCliMakeLeader>, TEXT_GUILD_DONE_MAKE_LEADER.id, TEXT_GUILD_NAME_MAKE_LEADER.id},
    {Plain<GuildCliLeave>, TEXT_GUILD_DONE_DISSOLVE.id, TEXT_GUILD_NAME_DISSOLVE.id},
    {ById<GuildCliInviteAccept>, TEXT_GUILD_DONE_ACCEPT_ALLIANCE.id, TEXT_GUILD_NAME_ACCEPT_ALLIANCE.id},
    {ById<GuildCliInviteAccept>, TEXT_GUILD_DONE_ACCEPT.id, TEXT_GUILD_NAME_ACCEPT.id},
    {Invite<GuildCliInviteSend, GUILD_INVITE_ALLIANCE>, TEXT_GUILD_DONE_INVITE_ALLIANCE.id,
     TEXT_GUILD_NAME_INVITE_ALLIANCE.id},
    {ById<GuildCliInviteDecline>, TEXT_GUILD_DONE_DECLINE_ALLIANCE.id, TEXT_GUILD_NAME_DECLINE_ALLIANCE.id},
    {ById<GuildCliInviteDecline>, TEXT_GUILD_DONE_DECLINE.id, TEXT_GUILD_NAME_DECLINE.id},
    {Invite<GuildCliInviteSend, GUILD_INVITE_GUEST>, TEXT_GUILD_DONE_INVITE_GUEST.id,
     TEXT_GUILD_NAME_INVITE_GUEST.id},
    {Invite<GuildCliInviteSend, GUILD_INVITE_MEMBER>, TEXT_GUILD_DONE_INVITE_MEMBER.id,
     TEXT_GUILD_NAME_INVITE_MEMBER.id},
    {ByName<GuildCliRemoveGuest>, TEXT_GUILD_DONE_REMOVE_GUEST.id, TEXT_GUILD_NAME_REMOVE_GUEST.id},
    {ById<GuildCliAllianceRemove>, TEXT_GUILD_DONE_ALLIANCE_REMOVE.id, TEXT_GUILD_NAME_ALLIANCE_REMOVE.id},
    {ByName<GuildCliKick>, TEXT_GUILD_DONE_KICK.id, TEXT_GUILD_NAME_KICK.id},
    {Plain<GuildCliAllianceLeave>, TEXT_GUILD_DONE_ALLIANCE_LEAVE.id, TEXT_GUILD_NAME_ALLIANCE_LEAVE.id},
    {Plain<GuildCliLeave>, TEXT_GUILD_DONE_LEAVE.id, TEXT_GUILD_NAME_LEAVE.id},
    {ByName<GuildCliPromote>, TEXT_GUILD_DONE_PROMOTE.id, TEXT_GUILD_NAME_PROMOTE.id},
    {Invite<GuildCliInviteCancel, GUILD_INVITE_ALLIANCE>, TEXT_GUILD_DONE_WITHDRAW.id,
     TEXT_GUILD_NAME_WITHDRAW.id},
    {Invite<GuildCliInviteCancel, GUILD_INVITE_MEMBER>, TEXT_GUILD_DONE_CANCEL_INVITE.id,
     TEXT_GUILD_NAME_CANCEL_INVITE.id},
};

// Results besides those of EGuildResult.
enum : uint32_t {
    RESULT_NOT_READY = 4,
    RESULT_LEADS_ALLIANCE = 6,
    RESULT_OWN_GUILD = 7,
    RESULT_UNREACHABLE = 11,
    RESULT_IN_MATCH = 19,
    RESULT_CANT_JOIN = 21,
    RESULT_OTHER_FACTION = 22,
};

template <class... Types>
constexpr uint32_t Of(Types... types) {
    return ((1u << types) | ...);
}
struct Fault {
    uint32_t types;
    uint32_t result;
    TextId text;
};
constexpr uint32_t INVITES = Of(TRANSACTION_INVITE_GUEST, TRANSACTION_INVITE_MEMBER);
constexpr uint32_t REMOVALS = Of(TRANSACTION_REMOVE_GUEST, TRANSACTION_KICK);
constexpr uint32_t ALLIANCE_ANSWERS = Of(TRANSACTION_ACCEPT, TRANSACTION_DECLINE);
constexpr uint32_t MEMBER_ANSWERS = Of(TRANSACTION_ACCEPT_MEMBERSHIP, TRANSACTION_DECLINE_MEMBERSHIP);
constexpr Fault FAULTS[] = {
    {Of(TRANSACTION_DEMOTE), GUILD_RESULT_RANK, TEXT_GUILD_FAULT_DEMOTE_RANK.id},
    {Of(TRANSACTION_DEMOTE), GUILD_RESULT_NO_SUCH_PLAYER, TEXT_GUILD_FAULT_DEMOTE_WHO.id},
    {Of(TRANSACTION_DEMOTE), GUILD_RESULT_WRONG_RANK, TEXT_GUILD_FAULT_DEMOTE_NO_OFFICER.id},
    {Of(TRANSACTION_MAKE_LEADER), GUILD_RESULT_RANK, TEXT_GUILD_FAULT_LEADER_RANK.id},
    {Of(TRANSACTION_MAKE_LEADER), GUILD_RESULT_NO_SUCH_PLAYER, TEXT_GUILD_FAULT_LEADER_WHO.id},
    {Of(TRANSACTION_LEADER_LEAVE), GUILD_RESULT_HAS_MEMBERS, TEXT_GUILD_FAULT_LEADS_ALLIANCE.id},
    {ALLIANCE_ANSWERS, GUILD_RESULT_ALLIANCE_FULL, TEXT_GUILD_FAULT_ALLIANCE_FULL.id},
    {ALLIANCE_ANSWERS, GUILD_RESULT_NOT_FOUND, TEXT_GUILD_FAULT_INVITE_OVER.id},
    {MEMBER_ANSWERS, GUILD_RESULT_NOT_FOUND, TEXT_GUILD_FAULT_JOIN_OVER.id},
    {Of(TRANSACTION_INVITE_ALLIANCE), GUILD_RESULT_ALLIANCE_FULL, TEXT_GUILD_FAULT_OURS_FULL.id},
    {Of(TRANSACTION_INVITE_ALLIANCE), RESULT_NOT_READY, TEXT_GUILD_FAULT_NOT_READY.id},
    {Of(TRANSACTION_INVITE_ALLIANCE), GUILD_RESULT_ALREADY_ALLIED, TEXT_GUILD_FAULT_ALLIED.id},
    {Of(TRANSACTION_INVITE_ALLIANCE), RESULT_LEADS_ALLIANCE, TEXT_GUILD_FAULT_LEADS.id},
    {Of(TRANSACTION_INVITE_ALLIANCE), RESULT_OWN_GUILD, TEXT_GUILD_FAULT_OWN_GUILD.id},
    {Of(TRANSACTION_INVITE_ALLIANCE), GUILD_RESULT_NO_SUCH_GUILD, TEXT_GUILD_FAULT_NO_GUILD.id},
    {Of(TRANSACTION_INVITE_ALLIANCE), GUILD_RESULT_ALREADY_INVITED, TEXT_GUILD_FAULT_GUILD_INVITED.id},
    {Of(TRANSACTION_INVITE_ALLIANCE), RESULT_OTHER_FACTION, TEXT_GUILD_FAULT_OTHER_FACTION.id},
    {Of(TRANSACTION_INVITE_ALLIANCE), GUILD_RESULT_NO_HALL, TEXT_GUILD_FAULT_GUILD_REFUSES.id},
    {INVITES | Of(TRANSACTION_INVITE_ALLIANCE), GUILD_RESULT_RANK, TEXT_GUILD_FAULT_INVITE_RANK.id},
    {INVITES, GUILD_RESULT_FULL, TEXT_GUILD_FAULT_FULL.id},
    {INVITES, GUILD_RESULT_ALREADY_MEMBER, TEXT_GUILD_FAULT_IS_MEMBER.id},
    {INVITES, GUILD_RESULT_ALREADY_INVITED, TEXT_GUILD_FAULT_IS_INVITED.id},
    {INVITES, GUILD_RESULT_OTHER_GUILD, TEXT_GUILD_FAULT_IS_ELSEWHERE.id},
    {INVITES, GUILD_RESULT_TOO_MANY_INVITES, TEXT_GUILD_FAULT_TOO_MANY_INVITES.id},
    {INVITES, RESULT_CANT_JOIN, TEXT_GUILD_FAULT_CANT_JOIN.id},
    {INVITES, GUILD_RESULT_NO_HALL, TEXT_GUILD_FAULT_NO_HALL.id},
    {INVITES, GUILD_RESULT_NO_SUCH_PLAYER, TEXT_GUILD_FAULT_NO_PLAYER.id},
    {REMOVALS | Of(TRANSACTION_LEADER_LEAVE, TRANSACTION_LEAVE), RESULT_IN_MATCH,
     TEXT_GUILD_FAULT_IN_MATCH.id},
    {REMOVALS, GUILD_RESULT_RANK, TEXT_GUILD_FAULT_KICK_RANK.id},
    {REMOVALS, GUILD_RESULT_NO_SUCH_PLAYER, TEXT_GUILD_FAULT_KICK_WHO.id},
    {Of(TRANSACTION_ALLIANCE_REMOVE), GUILD_RESULT_NO_SUCH_GUILD, TEXT_GUILD_FAULT_PART_WHO.id},
    {Of(TRANSACTION_ALLIANCE_REMOVE), GUILD_RESULT_RANK, TEXT_GUILD_FAULT_PART_RANK.id},
    {Of(TRANSACTION_ALLIANCE_LEAVE), GUILD_RESULT_NO_GUILD, TEXT_GUILD_FAULT_NO_ALLIANCE.id},
    {Of(TRANSACTION_LEAVE), GUILD_RESULT_NO_GUILD, TEXT_GUILD_FAULT_NO_MEMBER.id},
    {Of(TRANSACTION_PROMOTE), GUILD_RESULT_RANK, TEXT_GUILD_FAULT_PROMOTE_RANK.id},
    {Of(TRANSACTION_PROMOTE), GUILD_RESULT_NO_SUCH_PLAYER, TEXT_GUILD_FAULT_PROMOTE_WHO.id},
    {Of(TRANSACTION_PROMOTE), GUILD_RESULT_WRONG_RANK, TEXT_GUILD_FAULT_PROMOTE_NO_MEMBER.id},
    {Of(TRANSACTION_CANCEL_ALLIANCE_INVITE), GUILD_RESULT_NOT_FOUND, TEXT_GUILD_FAULT_WITHDRAW_OVER.id},
    {Of(TRANSACTION_CANCEL_ALLIANCE_INVITE), GUILD_RESULT_RANK, TEXT_GUILD_FAULT_WITHDRAW_RANK.id},
    {Of(TRANSACTION_CANCEL_MEMBER_INVITE), GUILD_RESULT_NOT_FOUND, TEXT_GUILD_FAULT_CANCEL_OVER.id},
    {Of(TRANSACTION_CANCEL_MEMBER_INVITE), GUILD_RESULT_RANK, TEXT_GUILD_FAULT_CANCEL_RANK.id},
    {Of(TRANSACTION_LEADER_LEAVE), RESULT_UNREACHABLE, TEXT_GUILD_FAULT_LEADER_STAYS.id},
    {~0u, RESULT_UNREACHABLE, TEXT_GUILD_FAULT_UNREACHABLE.id},
};

CodedView DescribeFault(const CGuildTransactions::Transaction& transaction, uint32_t result) {
    const auto& [type, id, name] = transaction;
    for (const Fault& fault : FAULTS)
        if (fault.types >> type & 1 && fault.result == result) return TextEncodeId(fault.text, name);
    if (type == TRANSACTION_LEADER_LEAVE) return TextEncodeId(TEXT_GUILD_FAULT_LEADER_STAYS, name);
    return TextEncodeId(TEXT_GUILD_FAULT_OTHER, result, TextEncodeId(COMMANDS[type].title), name);
}

}  // namespace

CGuildTransactions::CGuildTransactions()
    : m_onResult(FrameSubscribe(UI_MSG_GUILD_TRANSACTION_RESULT,
                                [this](const UiGuildResult& result) { OnResult(result); })) {
    ASSERT(!s_transactions);
    s_transactions = this;
}
CGuildTransactions::~CGuildTransactions() { s_transactions = nullptr; }

void CGuildTransactions::OnResult(const UiGuildResult& result) {
    const auto found = std::ranges::find(pending, result.transaction, &Transaction::id);
    if (found == pending.end()) return;
    const Transaction transaction = std::move(*found);
    pending.RemoveSwap(static_cast<size_t>(found - pending.begin()));
    if (result.result != GUILD_RESULT_OK) {
        UiMsgBoxCreate({}, 0, DescribeFault(transaction, result.result));
        return;
    }
    CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(COMMANDS[transaction.type].done, transaction.name));
    if (transaction.type == TRANSACTION_ACCEPT_MEMBERSHIP) UiPlaySound(SOUND_GUILD_JOINED);
}

uint32_t GuildTransactionMakeId() { return s_nextId++; }

uint32_t GuildTransactionBegin(EGuildTransaction type, std::u16string_view name, uint32_t id) {
    ASSERT(type > TRANSACTION_NONE && type < TRANSACTIONS && s_transactions);
    const uint32_t transaction = GuildTransactionMakeId();
    s_transactions->pending.Add({type, transaction, std::u16string(name)});
    COMMANDS[type].send(name, id, transaction);
    const bool isPending =
        std::ranges::count(s_transactions->pending, transaction, &CGuildTransactions::Transaction::id) != 0;
    return isPending ? transaction : 0;
}

void CGuildCommand::Begin(EGuildTransaction type, std::u16string_view name, uint32_t id) {
    m_onResult = FrameSubscribe(UI_MSG_GUILD_TRANSACTION_RESULT, [this](const UiGuildResult& result) {
        if (result.transaction == m_transaction) m_request.End();
    });
    m_request.Begin();
    m_transaction = GuildTransactionBegin(type, name, id);
    if (!m_transaction) m_request.End();
}
