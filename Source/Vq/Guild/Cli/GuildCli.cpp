#include "Vq/Guild/Cli/GuildCli.h"

#include "Net/Msg/MsgChannel.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Guild/Cli/Assets.h"
#include "Vq/Guild/Cli/GuildState.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"

static constexpr size_t EVENTS_MAX = 4096;

static GuildMembership& GetOwn() { return GuildGetState().own; }

static void EndMembership() {
    GetOwn() = {};
    FrameBroadcastMsg(UI_MSG_GUILD_ALLIANCE_CLEAR);
    GuildGetState().members.Clear();
    GuildGetState().update.reset();
    FrameBroadcastMsg(UI_MSG_GUILD_CLEARED);
}

static void OnJoin(const GuildMsgJoin& message) {
    const Guild* guild = message.id ? GuildFind(message.id) : nullptr;
    if (!guild) return GuildRefuse("Guild %u isn't known", *message.id);
    GuildMembership& own = GetOwn();
    own.id = guild->id;
    own.key = message.key;
    own.rank = message.rank;
    own.alone = {guild->id, guild->key, GUILD_ALLIANCE_LEADER, 0};
    GuildRemoveInvites(GUILD_INVITE_MEMBER, false);
    GuildGetState().characterName = MissionCliGetCharacterName();
    FrameBroadcastMsg(UI_MSG_GUILD_JOINED, guild);
}

static void OnLeft(const GuildMsgLeft&) {
    GuildGetState().characterName = MissionCliGetCharacterName();
    EndMembership();
}

static void OnForget(const GuildMsgForget&) {
    GuildGetState().revision = 0;
    GuildGetState().invites.Clear();
    EndMembership();
}

static void OnReady(const GuildMsgReady&) {
    GuildGetState().isReady = true;
    FrameBroadcastMsg(UI_MSG_GUILD_READY);
}

static void OnOwnRank(const GuildMsgOwnRank& message) {
    GetOwn().rank = message.rank;
    FrameBroadcastMsg(UI_MSG_GUILD_RANK, message.rank);
}

static void OnEvent(const GuildMsgEvent& message) {
    std::deque<GuildEvent>& history = GetOwn().history;
    if (history.size() == EVENTS_MAX) return GuildRefuse("The guild's history is too long");
    history.push_back(
        {static_cast<uint32_t>(history.size()), message.date, CodedString(GameMsgGetCoded(message.text))});
    FrameBroadcastMsg(UI_MSG_GUILD_HISTORY_ADD, &history.back());
}

static void OnHall(const GuildMsgHall& message) {
    GetOwn().hallMission = message.mission;
    FrameBroadcastMsg(UI_MSG_GUILD_HALL, message.mission);
}

static void OnMotd(const GuildMsgMotd& message) {
    GetOwn().motd = message.text;
    GetOwn().motdAuthor = message.author;
    if (!message.text.IsEmpty())
        CommCliPostCodedText(COMM_TYPE_NOTICE,
                             TextEncodeId(TEXT_GUILD_MOTD, message.author.View(), message.text.View()));
    FrameBroadcastMsg(UI_MSG_GUILD_MOTD, GuildCliGetMotd());
}

static void OnRevision(const GuildMsgRevision& message) {
    uint32_t& revision = GuildGetState().revision;
    revision = message.revision ? std::max(revision, message.revision) : 0;
}

static void OnChanged(const GuildMsgChanged&) { FrameBroadcastMsg(UI_MSG_GUILD_CHANGED); }

static void OnResult(const GuildMsgResult& message) {
    FrameBroadcastMsg(UI_MSG_GUILD_TRANSACTION_RESULT, {message.transaction, message.result});
}

void GuildCliRegister() {
    PropRegister<GuildState>(PROP_SLOT_GUILD);
    MsgChannelRegister(MsgHandlers<OnJoin, OnLeft, OnForget, OnReady, OnOwnRank, OnEvent, OnHall, OnMotd,
                                   OnRevision, OnChanged, OnResult>());
    GuildTableRegister();
    GuildRosterRegister();
    GuildAllianceRegister();
}

void GuildCliClearPlayerGuild() {
    GetOwn().id = 0;
    GetOwn().rank = GUILD_RANK_NONE;
}

void GuildCliResetGame() {
    GuildCliClearPlayerGuild();
    GuildState& state = GuildGetState();
    if (state.own.alone) state.own.alone->guild = 0;
    for (GuildAllianceEntry& entry : state.own.alliance) entry.guild = 0;
    state.guilds.clear();
    state.arrivingLocations.Clear();
    state.update.reset();
}

void GuildCliReset() {
    GuildState& state = GuildGetState();
    state.characterName = {};
    state.isReady = false;
    GuildCliResetGame();
    OnForget({});
}

bool GuildCliIsReady() { return GuildGetState().isReady; }
uint32_t GuildCliGetPlayerGuildId() { return GetOwn().id; }
const GuildKey& GuildCliGetPlayerGuildKey() { return GetOwn().key; }
EGuildRank GuildCliGetPlayerRank() { return GetOwn().rank; }
std::u16string_view GuildCliGetCharacterName() { return GuildGetState().characterName; }
uint32_t GuildCliGetRevision() { return GuildGetState().revision; }

uint32_t GuildCliGetHallMission() {
    return GuildCliGet(GUILD_OWN).status >= GUILD_STATUS_HALL ? GetOwn().hallMission : MISSIONS;
}

UiGuildMotd GuildCliGetMotd() {
    const GuildMembership& own = GetOwn();
    return own.motd.IsEmpty() ? UiGuildMotd() : UiGuildMotd{own.motd, own.motdAuthor};
}

const GuildEvent* GuildCliGetEvent(uint32_t index) {
    return index < GetOwn().history.size() ? &GetOwn().history[index] : nullptr;
}

// Commands

static void Command(EGuildRank rankNeeded, uint32_t transaction, const auto& message) {
    if (GuildCliGetPlayerRank() < rankNeeded) return OnResult({transaction, GUILD_RESULT_RANK});
    MsgConnSend(NetGameClientGetGameConn(), message);
}

template <class Message>
static void AnswerInvite(uint32_t id, uint32_t transaction) {
    const GuildInvite* invite = GuildCliGetInvite(id);
    if (!invite) return OnResult({transaction, GUILD_RESULT_NOT_FOUND});
    Command(GUILD_RANK_NONE, transaction, Message{{transaction, invite->key, invite->kind}});
}

void GuildCliPromote(std::u16string_view member, uint32_t transaction) {
    Command(GUILD_RANK_OFFICER, transaction, GuildMsgPromote{{transaction, member}});
}
void GuildCliDemote(std::u16string_view member, uint32_t transaction) {
    Command(GUILD_RANK_LEADER, transaction, GuildMsgDemote{{transaction, member}});
}
void GuildCliMakeLeader(std::u16string_view member, uint32_t transaction) {
    Command(GUILD_RANK_LEADER, transaction, GuildMsgMakeLeader{{transaction, member}});
}
void GuildCliKick(std::u16string_view member, uint32_t transaction) {
    Command(GUILD_RANK_OFFICER, transaction, GuildMsgKick{{transaction, member}});
}
void GuildCliRemoveGuest(std::u16string_view guest, uint32_t transaction) {
    Command(GUILD_RANK_OFFICER, transaction, GuildMsgRemoveGuest{{transaction, guest}});
}
void GuildCliLeave(uint32_t transaction) {
    Command(GUILD_RANK_NONE, transaction, GuildMsgLeave{transaction});
}
void GuildCliSetMotd(std::u16string_view text, uint32_t transaction) {
    Command(GUILD_RANK_OFFICER, transaction, GuildMsgSetMotd{transaction, text});
}

void GuildCliInviteSend(std::u16string_view name, EGuildInviteKind kind, uint32_t transaction) {
    Command(kind == GUILD_INVITE_ALLIANCE ? GUILD_RANK_LEADER : GUILD_RANK_OFFICER, transaction,
            GuildMsgInvite{transaction, name, kind});
}
void GuildCliInviteCancel(std::u16string_view name, EGuildInviteKind kind, uint32_t transaction) {
    Command(GUILD_RANK_OFFICER, transaction, GuildMsgCancelInvite{transaction, kind, name});
}
void GuildCliInviteAccept(uint32_t invite, uint32_t transaction) {
    AnswerInvite<GuildMsgAccept>(invite, transaction);
}
void GuildCliInviteDecline(uint32_t invite, uint32_t transaction) {
    AnswerInvite<GuildMsgDecline>(invite, transaction);
}

void GuildCliAllianceRemove(uint32_t guild, uint32_t transaction) {
    Command(GUILD_RANK_LEADER, transaction, GuildMsgRemoveAlly{transaction, guild});
}
void GuildCliAllianceLeave(uint32_t transaction) {
    if (GuildCliGetAllianceLeaderId() == GuildCliGetPlayerGuildId())
        return OnResult({transaction, GUILD_RESULT_NO_GUILD});
    Command(GUILD_RANK_NONE, transaction, GuildMsgLeaveAlliance{transaction});
}
