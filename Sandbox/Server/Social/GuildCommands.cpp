#include "Sandbox/Server/Social/GuildCommands.h"

#include "Base/Crypt/Keys.h"
#include "Base/Rtl/Find.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"
#include "Sandbox/Server/Social/Assets.h"
#include "Sandbox/Server/World/Words.h"

namespace {

constexpr size_t SEATS_MAX = 100, ALLIES_MAX = 9;

Failure Refuse(EGuildResult result) { return FailCode(result, "refused with result %u", result); }

Result<void> Store(const GuildAsker& asker, TArray<GuildRecord> guilds) {
    for (const GuildRecord& guild : guilds)
        if (const GuildRecord* stored = asker.book.Find(guild.id); stored && asker.before)
            asker.before->emplace(guild.id, *stored);
    const Result<void> stored = asker.book.Store(std::move(guilds));
    if (stored) return {};
    LogPrintf(LOG_ERROR, "Can't store a guild: %s", stored.Error());
    return Refuse(GUILD_RESULT_FAILED);
}

GuildSeat& GetOwnSeat(GuildRecord& guild, const GuildAsker& asker) {
    return *FindBy(guild.seats, &GuildSeat::account, asker.character.account);
}

std::u16string_view GetName(const GuildAsker& asker) { return asker.character.info.name; }

GuildMemberName GetName(const GuildAsker& asker, const GuildSeat& seat) {
    return GuildGetPresence(asker.presences, seat).character;
}

// A copy of his guild.
Result<GuildRecord> GetGuild(const GuildAsker& asker, EGuildRank rankNeeded) {
    const GuildRecord* stored = asker.book.FindOf(asker.character.account);
    if (!stored) return Refuse(GUILD_RESULT_NO_GUILD);
    GuildRecord guild = *stored;
    if (GetOwnSeat(guild, asker).rank < rankNeeded) return Refuse(GUILD_RESULT_RANK);
    return guild;
}

Result<GuildSeat*> GetSeat(GuildRecord& guild, std::u16string_view name) {
    for (GuildSeat& seat : guild.seats)
        if (!StrCmpI(seat.name, name)) return &seat;
    return Refuse(GUILD_RESULT_NO_SUCH_PLAYER);
}

void RemoveSeat(GuildRecord& guild, NetGuid account) {
    guild.seats.RemoveIf([&](const GuildSeat& seat) { return seat.account == account; });
}

void RemoveTie(GuildRecord& guild, GuildKey key) {
    guild.allies.RemoveIf([&](const GuildTie& tie) { return tie.key == key; });
}

bool MayAsk(const GuildAsker& asker, const NetGuid& other) {
    return !asker.reach || asker.reach->Ask(REQUEST_GUILD, asker.character.account, other);
}

void AnswerSponsor(const GuildAsker& asker, std::u16string_view inviter, bool accepts) {
    const Result<Character> other = asker.accounts.FindCharacter(inviter);
    if (other && asker.reach)
        asker.reach->Answer(REQUEST_GUILD, other->account, asker.character.account, accepts);
}

bool HasAllies(const CGuildBook& book, const GuildRecord& guild) {
    return book.GetAllianceLeader(guild).key != guild.key ||
           FindBy(guild.allies, &GuildTie::rank, GUILD_ALLIANCE_MEMBER);
}

// Copies of the other guilds that `drop` has changed.
TArray<GuildRecord> DropFromOthers(const CGuildBook& book, const GuildKey& except, auto drop) {
    TArray<GuildRecord> changed;
    for (const auto& [id, stored] : book.GetAll()) {
        GuildRecord other = stored;
        drop(other);
        if (other.key != except && (other.seats != stored.seats || other.allies != stored.allies))
            changed.Add(other);
    }
    return changed;
}

Result<void> InviteAlly(const GuildAsker& asker, std::u16string_view name) {
    GuildRecord guild = TRY(GetGuild(asker, GUILD_RANK_LEADER));
    const GuildRecord* other = asker.book.FindByName(name);
    if (!other || other->key == guild.key) return Refuse(GUILD_RESULT_NO_SUCH_GUILD);
    if (asker.book.GetAllianceLeader(guild).key != guild.key) return Refuse(GUILD_RESULT_RANK);
    if (HasAllies(asker.book, *other)) return Refuse(GUILD_RESULT_ALREADY_ALLIED);
    if (FindBy(guild.allies, &GuildTie::key, other->key)) return Refuse(GUILD_RESULT_ALREADY_INVITED);
    if (guild.allies.Count() >= ALLIES_MAX) return Refuse(GUILD_RESULT_ALLIANCE_FULL);
    // Of an alliance, this result says that the guild takes no invitations.
    if (!MayAsk(asker, FindBy(other->seats, &GuildSeat::rank, GUILD_RANK_LEADER)->account))
        return Refuse(GUILD_RESULT_NO_HALL);
    guild.allies.Add({other->key, GUILD_ALLIANCE_INVITED, GuildGetDate()});
    return Store(asker, {guild});
}

Result<void> AnswerAlliance(const GuildAsker& asker, GuildRecord leader, bool accepts) {
    GuildRecord guild = TRY(GetGuild(asker, GUILD_RANK_LEADER));
    GuildTie* tie = FindBy(leader.allies, &GuildTie::key, guild.key);
    if (!tie || tie->rank != GUILD_ALLIANCE_INVITED) return Refuse(GUILD_RESULT_NOT_FOUND);
    AnswerSponsor(asker, leader.GetLeader(), accepts);
    if (!accepts) {
        RemoveTie(leader, guild.key);
        return Store(asker, {leader});
    }
    if (HasAllies(asker.book, guild)) return Refuse(GUILD_RESULT_ALREADY_ALLIED);
    *tie = {guild.key, GUILD_ALLIANCE_MEMBER, GuildGetDate()};
    guild.allies.Clear();
    guild.Note(Words(TEXT_GUILD_ALLIED, leader.name.View()));
    leader.Note(Words(TEXT_GUILD_ALLIED, guild.name.View()));
    TArray<GuildRecord> changed =
        DropFromOthers(asker.book, leader.key, [&](GuildRecord& other) { RemoveTie(other, guild.key); });
    changed.Append({{guild, leader}});
    return Store(asker, changed);
}

Result<void> AnswerInvite(const GuildAsker& asker, const GuildMsgAboutInvite& about, bool accepts) {
    const GuildRecord* stored = asker.book.Find(about.key);
    if (!stored) return Refuse(GUILD_RESULT_NOT_FOUND);
    if (about.kind == GUILD_INVITE_ALLIANCE) return AnswerAlliance(asker, *stored, accepts);

    const NetGuid& account = asker.character.account;
    GuildRecord guild = *stored;
    GuildSeat* seat = FindBy(guild.seats, &GuildSeat::account, account);
    const bool isGuest = about.kind == GUILD_INVITE_GUEST;
    if (!seat || seat->rank != (isGuest ? GUILD_RANK_GUEST : GUILD_RANK_INVITED))
        return Refuse(GUILD_RESULT_NOT_FOUND);
    AnswerSponsor(asker, seat->sponsor, accepts);
    if (!accepts) {
        RemoveSeat(guild, account);
        return Store(asker, {guild});
    }
    // A guest stays one, and has the way to the hall.
    if (isGuest) return {};

    if (asker.book.FindOf(account)) return Refuse(GUILD_RESULT_ALREADY_MEMBER);
    seat->rank = GUILD_RANK_MEMBER;
    seat->date = GuildGetDate();
    guild.Note(Words(TEXT_GUILD_JOINED, seat->name.View(), seat->sponsor.View()));
    TArray<GuildRecord> changed = DropFromOthers(asker.book, guild.key, [&](GuildRecord& other) {
        other.seats.RemoveIf(
            [&](const GuildSeat& his) { return his.account == account && his.rank == GUILD_RANK_INVITED; });
    });
    changed.Add(guild);
    return Store(asker, changed);
}

Result<void> ChangeRank(const GuildAsker& asker, EGuildRank rankNeeded, std::u16string_view name,
                        EGuildRank from, EGuildRank to, TTextId<0, 2> deed) {
    GuildRecord guild = TRY(GetGuild(asker, rankNeeded));
    GuildSeat& seat = *TRY(GetSeat(guild, name));
    if (seat.rank != from) return Refuse(GUILD_RESULT_WRONG_RANK);
    seat.rank = to;
    guild.Note(Words(deed, GetName(asker, seat).View(), GetName(asker)));
    return Store(asker, {guild});
}

Result<void> Uninvite(const GuildAsker& asker, std::u16string_view name, EGuildRank rank,
                      EGuildResult otherwise) {
    GuildRecord guild = TRY(GetGuild(asker, GUILD_RANK_OFFICER));
    const Result<GuildSeat*> seat = GetSeat(guild, name);
    if (!seat || (*seat)->rank != rank) return Refuse(otherwise);
    RemoveSeat(guild, (*seat)->account);
    return Store(asker, {guild});
}

Result<void> EndTie(const GuildAsker& asker, GuildRecord leader, const GuildRecord* stored,
                    EGuildAllianceRank rank, EGuildResult otherwise) {
    const GuildTie* tie = stored ? FindBy(leader.allies, &GuildTie::key, stored->key) : nullptr;
    if (!tie || tie->rank != rank) return Refuse(otherwise);
    GuildRecord ally = *stored;
    RemoveTie(leader, ally.key);
    if (rank == GUILD_ALLIANCE_MEMBER) {
        leader.Note(Words(TEXT_GUILD_ALLIANCE_ENDED, ally.name.View()));
        ally.Note(Words(TEXT_GUILD_ALLIANCE_ENDED, leader.name.View()));
    }
    return Store(asker, {leader, ally});
}

}  // namespace

Result<void> GuildFound(const GuildAsker& asker, GuildRecord guild) {
    if (asker.book.FindOf(asker.character.account)) return Refuse(GUILD_RESULT_ALREADY_MEMBER);
    if (asker.book.FindByName(guild.name)) return Refuse(GUILD_RESULT_FAILED);
    guild.key = CptRandom<sizeof(GuildKey)>();
    guild.seats = {
        {asker.character.account, GetName(asker), {}, GUILD_RANK_LEADER, GuildGetDate(), TimeGetMinutes()}};
    guild.Note(Words(TEXT_GUILD_FOUNDED, GetName(asker)));
    return Store(asker, {guild});
}

Result<void> GuildSeeOffGuests(CGuildBook& book) {
    constexpr uint32_t STAY_MINUTES = 8 * 60;
    const auto isOver = [](const GuildSeat& seat) {
        return seat.rank == GUILD_RANK_GUEST && GuildGetMinutesSince(seat.date) >= STAY_MINUTES;
    };
    TArray<GuildRecord> changed;
    for (const auto& [id, guild] : book.GetAll())
        if (std::ranges::any_of(guild.seats, isOver)) changed.Add(guild);
    for (GuildRecord& guild : changed) guild.seats.RemoveIf(isOver);
    return changed.IsEmpty() ? Result<void>() : book.Store(std::move(changed));
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgInvite& message) {
    if (message.kind == GUILD_INVITE_ALLIANCE) return InviteAlly(asker, message.name);
    GuildRecord guild = TRY(GetGuild(asker, GUILD_RANK_OFFICER));
    const bool isGuest = message.kind == GUILD_INVITE_GUEST;
    const Result<Character> other = asker.accounts.FindCharacter(message.name);
    if (!other) return Refuse(GUILD_RESULT_NO_SUCH_PLAYER);
    if (isGuest && guild.status < GUILD_STATUS_HALL) return Refuse(GUILD_RESULT_NO_HALL);
    const GuildRecord* his = asker.book.FindOf(other->account);
    if (his && his->key == guild.key) return Refuse(GUILD_RESULT_ALREADY_MEMBER);
    if (his && !isGuest) return Refuse(GUILD_RESULT_OTHER_GUILD);
    if (FindBy(guild.seats, &GuildSeat::account, other->account) || GetSeat(guild, other->info.name))
        return Refuse(GUILD_RESULT_ALREADY_INVITED);
    if (guild.seats.Count() >= SEATS_MAX) return Refuse(GUILD_RESULT_FULL);
    if (!MayAsk(asker, other->account)) return Refuse(GUILD_RESULT_TOO_MANY_INVITES);
    guild.seats.Add({other->account, other->info.name, GetName(asker),
                     isGuest ? GUILD_RANK_GUEST : GUILD_RANK_INVITED, GuildGetDate(), TimeGetMinutes()});
    return Store(asker, {guild});
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgCancelInvite& message) {
    if (message.kind != GUILD_INVITE_ALLIANCE)
        return Uninvite(asker, message.name, GUILD_RANK_INVITED, GUILD_RESULT_NOT_FOUND);
    return EndTie(asker, TRY(GetGuild(asker, GUILD_RANK_OFFICER)), asker.book.FindByName(message.name),
                  GUILD_ALLIANCE_INVITED, GUILD_RESULT_NOT_FOUND);
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgAccept& message) {
    return AnswerInvite(asker, message.about, true);
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgDecline& message) {
    return AnswerInvite(asker, message.about, false);
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgPromote& message) {
    return ChangeRank(asker, GUILD_RANK_OFFICER, message.about.name, GUILD_RANK_MEMBER, GUILD_RANK_OFFICER,
                      TEXT_GUILD_PROMOTED);
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgDemote& message) {
    return ChangeRank(asker, GUILD_RANK_LEADER, message.about.name, GUILD_RANK_OFFICER, GUILD_RANK_MEMBER,
                      TEXT_GUILD_DEMOTED);
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgMakeLeader& message) {
    GuildRecord guild = TRY(GetGuild(asker, GUILD_RANK_LEADER));
    GuildSeat& heir = *TRY(GetSeat(guild, message.about.name));
    if (heir.rank != GUILD_RANK_MEMBER && heir.rank != GUILD_RANK_OFFICER)
        return Refuse(GUILD_RESULT_NO_SUCH_PLAYER);
    heir.rank = GUILD_RANK_LEADER;
    GetOwnSeat(guild, asker).rank = GUILD_RANK_OFFICER;
    guild.Note(Words(TEXT_GUILD_NEW_LEADER, GetName(asker, heir).View(), GetName(asker)));
    return Store(asker, {guild});
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgKick& message) {
    GuildRecord guild = TRY(GetGuild(asker, GUILD_RANK_OFFICER));
    const GuildSeat seat = *TRY(GetSeat(guild, message.about.name));
    if (seat.rank < GUILD_RANK_MEMBER) return Refuse(GUILD_RESULT_NO_SUCH_PLAYER);
    if (seat.rank >= GetOwnSeat(guild, asker).rank) return Refuse(GUILD_RESULT_RANK);
    RemoveSeat(guild, seat.account);
    guild.Note(Words(TEXT_GUILD_KICKED, GetName(asker, seat).View(), GetName(asker)));
    return Store(asker, {guild});
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgRemoveGuest& message) {
    return Uninvite(asker, message.about.name, GUILD_RANK_GUEST, GUILD_RESULT_NO_SUCH_PLAYER);
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgLeave&) {
    GuildRecord guild = TRY(GetGuild(asker, GUILD_RANK_MEMBER));
    const GuildSeat seat = GetOwnSeat(guild, asker);
    RemoveSeat(guild, seat.account);
    guild.Note(Words(TEXT_GUILD_LEFT, GetName(asker)));
    if (seat.rank != GUILD_RANK_LEADER) return Store(asker, {guild});

    if (std::ranges::any_of(guild.seats,
                            [](const GuildSeat& other) { return other.rank >= GUILD_RANK_MEMBER; }))
        return Refuse(GUILD_RESULT_HAS_MEMBERS);
    guild.seats.Clear();
    TArray<GuildRecord> changed =
        DropFromOthers(asker.book, guild.key, [&](GuildRecord& other) { RemoveTie(other, guild.key); });
    changed.Add(guild);
    return Store(asker, changed);
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgSetMotd& message) {
    GuildRecord guild = TRY(GetGuild(asker, GUILD_RANK_OFFICER));
    guild.motd = message.text;
    guild.motdAuthor = GetName(asker);
    return Store(asker, {guild});
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgRemoveAlly& message) {
    return EndTie(asker, TRY(GetGuild(asker, GUILD_RANK_LEADER)), asker.book.Find(*message.id),
                  GUILD_ALLIANCE_MEMBER, GUILD_RESULT_NO_SUCH_GUILD);
}

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgLeaveAlliance&) {
    const GuildRecord guild = TRY(GetGuild(asker, GUILD_RANK_LEADER));
    return EndTie(asker, asker.book.GetAllianceLeader(guild), &guild, GUILD_ALLIANCE_MEMBER,
                  GUILD_RESULT_NO_GUILD);
}
