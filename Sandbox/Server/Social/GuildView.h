// What one account's client knows of guilds. The server works out what it should know, and sends the
// difference, so that no command needs to say whom it concerns.
#pragma once

#include "Net/Msg/MsgConn.h"
#include "Sandbox/Server/Social/GuildBook.h"

struct GuildPresence {
    GuildMemberName character;
    ENetFriendStatus status;

    bool operator==(const GuildPresence&) const = default;
};
// The accounts that are on line.
using GuildPresences = std::map<NetGuid, GuildPresence>;
// What the list of members shows. Who is away has the name under which he was invited.
GuildPresence GuildGetPresence(const GuildPresences& presences, const GuildSeat& seat);

struct GuildView {
    struct Member {
        GuildSeat seat;
        GuildPresence presence;
        bool isMissed;  // has been away for long

        bool operator==(const Member&) const = default;
    };
    struct Invite {
        GuildKey key;
        EGuildInviteKind kind;
        GuildMemberName inviter;
        uint32_t date;

        bool operator==(const Invite&) const = default;
    };

    GuildKey key = {};
    EGuildRank rank = GUILD_RANK_NONE;
    bool hasHall = false;
    GuildMotd motd;
    size_t deedCount = 0;
    TArray<Member> members;
    TArray<GuildTie> alliance;
    TArray<Invite> invites;

    bool operator==(const GuildView&) const = default;
};

GuildView GuildGetView(const CGuildBook& book, const GuildPresences& presences, const NetGuid& account);

// What a client knows of a guild that it has met in its game.
struct GuildLook {
    GuildTabard tabard;
    uint8_t status;
    uint8_t faction;
    uint32_t factionPoints;
    // The rest is known only of its own and of allied guilds.
    bool isWhole;
    uint32_t tournamentPoints, rating, ladderPlace;
};

// A client, and the guilds that it has been told of in its game.
struct GuildListener {
    IMsgConn& conn;
    const CGuildBook& book;
    uint32_t hostId;                       // whose hall the game is, or 0
    std::map<uint32_t, GuildLook>& known;  // by id
    bool hasAsked = false;                 // for the change, and so reads the answer to his command

    // Tells the client only what is new to it.
    void Introduce(const GuildRecord& guild, bool isWhole = false) const;
    void FollowKnown() const;

private:
    void Describe(const GuildRecord& guild, const GuildLook& look) const;
};
// In a new game the client has to be told again which guilds have which ids, and which is its own.
void GuildTellChanges(const GuildListener& listener, const GuildView& before, const GuildView& now,
                      bool isNewGame);
// Tells who holds which place. The oldest guild with a tabard has the haven on the far coast.
void GuildTellHolders(IMsgConn& conn, const CGuildBook& book);
