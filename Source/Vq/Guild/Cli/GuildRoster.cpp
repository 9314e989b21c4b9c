// The members of the player's guild, and invitations.
#include "Net/Msg/MsgChannel.h"
#include "Vq/Guild/Cli/GuildState.h"

// Limits far above those of any server.
static constexpr size_t MEMBERS_MAX = 4096, INVITES_MAX = 1024;

// Returns the removed member's id, or 0.
static uint32_t RemoveMember(std::u16string_view name) {
    auto& members = GuildGetState().members;
    const GuildMember* member = members.FindByName(name);
    if (!member) return 0;
    const uint32_t id = member->id;
    members.Remove(id);
    FrameBroadcastMsg(UI_MSG_GUILD_MEMBER_REMOVE, id);
    return id;
}

static void OnMemberAdd(const GuildMsgMemberAdd& message) {
    const uint32_t formerId = RemoveMember(message.name);
    auto& members = GuildGetState().members;
    if (members.Count() == MEMBERS_MAX) return GuildRefuse("The guild has too many members");
    const GuildMember& member =
        members.Add({.id = 0,
                     .name = message.name,
                     .character = message.character.IsEmpty() ? message.name : message.character,
                     .sponsor = message.sponsor,
                     .note = CodedString(GameMsgGetCoded(message.note)),
                     .minutesOffline = message.minutesOffline,
                     .receivedMs = TimeGetMs(),
                     .joinDate = message.joinDate,
                     .rank = message.rank,
                     .status = message.status},
                    formerId);
    FrameBroadcastMsg(UI_MSG_GUILD_MEMBER_ADD, &member);
}

static void OnMemberRemove(const GuildMsgMemberRemove& message) { RemoveMember(message.name); }

static GuildMemberUpdate& GetUpdate() {
    std::optional<GuildMemberUpdate>& update = GuildGetState().update;
    return update ? *update : update.emplace();
}

static void OnCharacter(const GuildMsgMemberCharacter& message) { GetUpdate().character = message.character; }
static void OnNote(const GuildMsgMemberNote& message) {
    GetUpdate().note.emplace(GameMsgGetCoded(message.note));
}
static void OnPresence(const GuildMsgMemberPresence& message) { GetUpdate().presence = message; }
static void OnRank(const GuildMsgMemberRank& message) { GetUpdate().rank = *message.rank; }

static void OnApply(const GuildMsgMemberApply& message) {
    const std::optional<GuildMemberUpdate> update = std::exchange(GuildGetState().update, std::nullopt);
    GuildMember* member = GuildGetState().members.FindByName(message.name);
    if (!member) return;
    if (!update) return GuildRefuse("Nothing has come to change a guild member by");

    const UiGuildMemberUpdate change = {member, member->receivedMs, member->status};
    if (update->character) member->character = *update->character;
    if (update->note) member->note = *update->note;
    if (update->rank) member->rank = *update->rank;
    if (update->presence) {
        member->minutesOffline = update->presence->minutesOffline;
        member->status = update->presence->status;
        member->receivedMs = TimeGetMs();
    }
    FrameBroadcastMsg(UI_MSG_GUILD_MEMBER_UPDATE, change);
}

static void OnInviteAdd(const GuildMsgInviteAdd& message) {
    auto& invites = GuildGetState().invites;
    if (invites.Count() == INVITES_MAX) return GuildRefuse("There are too many invitations from guilds");
    const GuildInvite& invite = invites.Add({0, message.kind, message.key, message.name, message.tag.View(),
                                             message.inviter, message.date, message.minutesAgo, TimeGetMs()});
    FrameBroadcastMsg(UI_MSG_GUILD_INVITE_ADD, &invite);
}

static void RemoveInvite(uint32_t id, bool isTold) {
    GuildGetState().invites.Remove(id);
    if (isTold) FrameBroadcastMsg(UI_MSG_GUILD_INVITE_REMOVE, id);
}

static void OnInviteRemove(const GuildMsgInviteRemove& message) {
    const GuildInvite* invite = GuildGetState().invites.FindIf(
        [&](const GuildInvite& each) { return each.key == message.key && each.kind == message.kind; });
    if (invite) RemoveInvite(invite->id, true);
}

void GuildRemoveInvites(EGuildInviteKind kind, bool isTold) {
    for (uint32_t cursor = 0; const GuildInvite* invite = GuildCliInviteNext(cursor);)
        if (invite->kind == kind) RemoveInvite(invite->id, isTold);
}

void GuildRosterRegister() {
    MsgChannelRegister(MsgHandlers<OnMemberAdd, OnMemberRemove, OnCharacter, OnNote, OnPresence, OnRank,
                                   OnApply, OnInviteAdd, OnInviteRemove>());
}

const GuildMember* GuildCliGetMember(uint32_t id) { return GuildGetState().members.Find(id); }
const GuildMember* GuildCliMemberNext(uint32_t& cursor) { return GuildGetState().members.Next(cursor); }
const GuildInvite* GuildCliGetInvite(uint32_t id) { return GuildGetState().invites.Find(id); }
const GuildInvite* GuildCliInviteNext(uint32_t& cursor) { return GuildGetState().invites.Next(cursor); }

uint32_t GuildCliGetMinutesOffline(const GuildMember& member) {
    constexpr uint32_t MS_PER_MINUTE = 60'000;
    return member.minutesOffline + (TimeGetMs() - member.receivedMs) / MS_PER_MINUTE;
}

uint32_t GuildCliCountHighRanks() {
    return GuildGetState().members.CountIf(
        [](const GuildMember& each) { return each.rank >= GUILD_RANK_MEMBER; });
}

uint32_t GuildCliGetInviteCount(EGuildInviteKind kind) {
    return GuildGetState().invites.CountIf([&](const GuildInvite& each) { return each.kind == kind; });
}
