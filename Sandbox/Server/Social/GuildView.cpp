#include "Sandbox/Server/Social/GuildView.h"

#include "Base/Rtl/Find.h"
#include "Base/Rtl/Time.h"
#include "Sandbox/Server/Social/Assets.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharMapMsg.h"

namespace {

bool Has(const auto& list, const auto& item) { return std::ranges::count(list, item); }

TArray<GuildTie> GetAlliance(const CGuildBook& book, const GuildRecord& guild) {
    const GuildRecord& leader = book.GetAllianceLeader(guild);
    if (leader.allies.IsEmpty()) return {};
    TArray<GuildTie> alliance = {{leader.key, GUILD_ALLIANCE_LEADER, leader.history[0].date}};
    alliance.Append(leader.allies);
    return alliance;
}

void AddInvites(GuildView& view, const GuildRecord& from, const NetGuid& account) {
    const GuildSeat* seat = FindBy(from.seats, &GuildSeat::account, account);
    // Whoever joins a guild forgets who else would have him, and is told again once he has left.
    if (seat && seat->rank < GUILD_RANK_MEMBER && (!view.rank || seat->rank == GUILD_RANK_GUEST)) {
        const EGuildInviteKind kind =
            seat->rank == GUILD_RANK_GUEST ? GUILD_INVITE_GUEST : GUILD_INVITE_MEMBER;
        view.invites.Add({from.key, kind, seat->sponsor, seat->date});
    }
    const GuildTie* tie = FindBy(from.allies, &GuildTie::key, view.key);
    if (tie && tie->rank == GUILD_ALLIANCE_INVITED && view.rank == GUILD_RANK_LEADER)
        view.invites.Add({from.key, GUILD_INVITE_ALLIANCE, from.GetLeader(), tie->date});
}

uint32_t GetMinutesOffline(const GuildView::Member& member) {
    return member.presence.status ? 0
                                  : TimeGetMinutes() - std::min(member.seat.seenMinutes, TimeGetMinutes());
}

CodedWords GetNote(const GuildView::Member& member) {
    return member.isMissed ? Words(TEXT_GUILD_MISSED) : CodedWords();
}

void TellMembers(IMsgConn& conn, const GuildView& before, const GuildView& now) {
    const auto getName = [](const GuildView::Member& member) { return member.seat.name; };
    for (const GuildView::Member& member : before.members)
        if (!FindBy(now.members, getName, member.seat.name))
            MsgConnSend(conn, GuildMsgMemberRemove{member.seat.name});
    for (const GuildView::Member& member : now.members) {
        const auto& [seat, presence, isMissed] = member;
        const GuildView::Member* old = FindBy(before.members, getName, seat.name);
        if (!old || old->seat.date != seat.date) {
            MsgConnSend(conn, GuildMsgMemberAdd{seat.name, presence.character, seat.sponsor, GetNote(member),
                                                seat.date, GetMinutesOffline(member), seat.date,
                                                presence.status, seat.rank});
        } else if (*old != member) {
            // Whoever leaves is still known by the character that he has played.
            if (presence.status) MsgConnSend(conn, GuildMsgMemberCharacter{presence.character});
            MsgConnSend(conn, GuildMsgMemberPresence{GetMinutesOffline(member), presence.status});
            MsgConnSend(conn, GuildMsgMemberRank{seat.rank});
            if (old->isMissed != isMissed) MsgConnSend(conn, GuildMsgMemberNote{seat.date, GetNote(member)});
            MsgConnSend(conn, GuildMsgMemberApply{seat.name});
        }
    }
}

void TellAlliance(const GuildListener& listener, const GuildView& before, const GuildView& now) {
    for (const GuildTie& tie : now.alliance) listener.Introduce(*listener.book.Find(tie.key), true);
    // When the own guild goes, the client clears the whole list.
    const bool isCleared =
        !before.alliance.IsEmpty() && (now.alliance.IsEmpty() || now.alliance[0] != before.alliance[0]);
    if (isCleared) MsgConnSend(listener.conn, GuildMsgAllyRemove{now.key});
    for (const GuildTie& tie : before.alliance)
        if (!isCleared && !FindBy(now.alliance, &GuildTie::key, tie.key))
            MsgConnSend(listener.conn, GuildMsgAllyRemove{tie.key});
    for (const GuildTie& tie : now.alliance)
        if (isCleared || !Has(before.alliance, tie))
            MsgConnSend(listener.conn,
                        GuildMsgAllyAdd{listener.book.Find(tie.key)->id, tie.key, tie.rank, tie.date});
}

void TellGuild(const GuildListener& listener, const GuildView& before, const GuildView& now, bool isNewGame) {
    IMsgConn& conn = listener.conn;
    const GuildRecord& guild = *listener.book.Find(now.key);
    if (isNewGame || before.key != now.key) {
        listener.Introduce(guild, true);
        MsgConnSend(conn, GuildMsgJoin{guild.id, guild.key, now.rank});
    } else if (before.rank != now.rank) {
        MsgConnSend(conn, GuildMsgOwnRank{now.rank});
    }
    if (isNewGame || before.key != now.key || before.hasHall != now.hasHall) {
        MsgConnSend(conn, GuildMsgHall{now.hasHall ? MISSION_HALL : MISSIONS});
        if (now.hasHall) MsgConnSend(conn, CharMsgMissionUnlock{MISSION_HALL, false});
    }
    TellMembers(conn, before, now);
    TellAlliance(listener, before, now);
    for (const GuildDeed& deed : std::span(guild.history).subspan(before.deedCount)) {
        MsgConnSend(conn, GuildMsgEvent{deed.date, deed.words});
        // Whoever has just come reads of the past in the guild's window.
        if (!isNewGame && !listener.hasAsked && before.key == now.key)
            PlayerNotify(conn, CodedWords{deed.words});
    }
    if (before.motd != now.motd) MsgConnSend(conn, GuildMsgMotd{now.motd, guild.motdAuthor});
}

}  // namespace

GuildPresence GuildGetPresence(const GuildPresences& presences, const GuildSeat& seat) {
    const auto present = presences.find(seat.account);
    return present == presences.end() ? GuildPresence{seat.name, {}} : present->second;
}

GuildView GuildGetView(const CGuildBook& book, const GuildPresences& presences, const NetGuid& account) {
    GuildView view;
    if (const GuildRecord* guild = book.FindOf(account)) {
        view.key = guild->key;
        view.rank = FindBy(guild->seats, &GuildSeat::account, account)->rank;
        view.hasHall = guild->status >= GUILD_STATUS_HALL;
        view.motd = guild->motd;
        view.deedCount = guild->history.Count();
        view.alliance = GetAlliance(book, *guild);
        for (const GuildSeat& seat : guild->seats) {
            constexpr uint32_t MISSED_MINUTES = 60 * 24 * 60;
            view.members.Add(
                {seat, GuildGetPresence(presences, seat),
                 !presences.contains(seat.account) && TimeGetMinutes() > seat.seenMinutes + MISSED_MINUTES});
        }
    }
    for (const auto& [id, other] : book.GetAll()) AddInvites(view, other, account);
    return view;
}

void GuildListener::Introduce(const GuildRecord& guild, bool isWhole) const {
    const auto [entry, isNew] = known.try_emplace(guild.id);
    GuildLook& now = entry->second;
    const GuildLook before = now;
    now = {guild.tabard.Get(),        guild.status,           guild.faction, guild.factionPoints,
           isWhole || before.isWhole, guild.tournamentPoints, guild.rating,  book.GetLadderPlace(guild)};
    if (isNew || before.tabard != now.tabard || before.isWhole != now.isWhole) return Describe(guild, now);

    if (before.status != now.status) MsgConnSend(conn, GuildMsgStatus{guild.id, now.status});
    if (before.faction != now.faction || before.factionPoints != now.factionPoints)
        MsgConnSend(conn, GuildMsgFactionPoints{guild.id, now.faction, now.factionPoints});
    if (!now.isWhole) return;
    if (before.tournamentPoints != now.tournamentPoints)
        MsgConnSend(conn, GuildMsgTournamentPoints{guild.id, now.tournamentPoints});
    if (before.rating != now.rating) MsgConnSend(conn, GuildMsgRating{guild.id, now.rating});
    if (before.ladderPlace != now.ladderPlace)
        MsgConnSend(conn, GuildMsgLadderPlace{guild.id, now.ladderPlace});
}

void GuildListener::Describe(const GuildRecord& guild, const GuildLook& look) const {
    const GuildMsgIdentity identity = {guild.id, guild.key, guild.name, guild.tag, guild.status};
    const auto flags = uint8_t(guild.id == hostId ? GUILD_MSG_FLAG_HOST : 0);
    if (!look.isWhole) {
        MsgConnSend(conn, GuildMsgBrief{identity, guild.tabard, guild.faction, guild.factionPoints, flags});
        return;
    }
    MsgConnSend(conn, GuildMsgFull{.guild = identity,
                                   .territory = TERRITORY_AMERICA,
                                   .tabard = guild.tabard,
                                   .faction = guild.faction,
                                   .factionPoints = guild.factionPoints,
                                   .tournamentPoints = look.tournamentPoints,
                                   .rating = look.rating,
                                   .ladderPlace = look.ladderPlace,
                                   .flags = flags});
}

void GuildListener::FollowKnown() const {
    for (const auto& [id, look] : known)
        if (const GuildRecord* guild = book.Find(id)) Introduce(*guild);
}

void GuildTellHolders(IMsgConn& conn, const CGuildBook& book) {
    constexpr uint32_t FACTION = 0, POINTS = 12'000, FRONTIER = 5;
    const auto holder = std::ranges::find_if(
        book.GetAll(), [](const auto& entry) { return entry.second.status >= GUILD_STATUS_TABARD; });
    if (holder != book.GetAll().end()) {
        const GuildRecord& guild = holder->second;
        MsgConnSend(conn,
                    GuildMsgLocation{MISSION_HAVEN, 0, FACTION, POINTS, guild.name, guild.tag, guild.tabard});
    }
    MsgConnSend(conn, GuildMsgLocationsEnd{holder != book.GetAll().end() ? holder->first : 0, FRONTIER});
}

void GuildTellChanges(const GuildListener& listener, const GuildView& before, const GuildView& now,
                      bool isNewGame) {
    // Before joining, which drops some of them without a word to the interface.
    for (const GuildView::Invite& invite : before.invites)
        if (!Has(now.invites, invite))
            MsgConnSend(listener.conn, GuildMsgInviteRemove{invite.key, invite.kind});

    const bool staysIn = before.key == now.key;
    if (!staysIn && before.rank) MsgConnSend(listener.conn, GuildMsgLeft{});
    if (now.rank) TellGuild(listener, staysIn ? before : GuildView(), now, isNewGame);

    for (const GuildView::Invite& invite : now.invites) {
        if (Has(before.invites, invite)) continue;
        const GuildRecord& from = *listener.book.Find(invite.key);
        MsgConnSend(listener.conn,
                    GuildMsgInviteAdd{from.key, from.name, from.tag, invite.inviter, invite.date,
                                      GuildGetMinutesSince(invite.date), invite.kind});
    }
}
