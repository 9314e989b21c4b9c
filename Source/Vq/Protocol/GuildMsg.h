// The guilds that the current game knows, and details of the player's own guild. A guild has a permanent key,
// and an id for one game. Dates are packed, as OsTimeFromPackedDate reads them.
#pragma once

#include "Vq/Protocol/GameFields.h"
#include "Vq/Protocol/GuildMsgTabard.h"

using GuildKey = TMsgBlob<16>;  // all zero for none
using GuildName = TMsgText<32>;
using GuildMemberName = TMsgText<20>;
using GuildMotd = TMsgText<256>;

enum EGuildRank : uint8_t {
    GUILD_RANK_NONE,
    GUILD_RANK_INVITED,
    GUILD_RANK_GUEST,
    GUILD_RANK_MEMBER,
    GUILD_RANK_OFFICER,
    GUILD_RANK_LEADER,
    GUILD_RANKS,
};
enum EGuildInviteKind : uint8_t {
    GUILD_INVITE_ALLIANCE,
    GUILD_INVITE_GUEST,
    GUILD_INVITE_MEMBER,
    GUILD_INVITE_KINDS,
};
enum EGuildAllianceRank : uint8_t {
    GUILD_ALLIANCE_NONE,
    GUILD_ALLIANCE_INVITED,
    GUILD_ALLIANCE_MEMBER,
    GUILD_ALLIANCE_LEADER,
    GUILD_ALLIANCE_RANKS,
};
// A guild has a tabard, or a hall, from this status on.
constexpr uint8_t GUILD_STATUS_TABARD = 20, GUILD_STATUS_HALL = 40;
constexpr uint8_t GUILD_FACTION_NONE = MISSION_FACTION_NONE, GUILD_TERRITORY_NONE = 7;
constexpr uint32_t GUILD_MEMBER_STATUSES = 4;  // as for friends: 0 is offline

// Only the results that the client or our servers distinguish.
enum EGuildResult : uint8_t {
    GUILD_RESULT_OK,
    GUILD_RESULT_FAILED,
    GUILD_RESULT_ALLIANCE_FULL = 3,
    GUILD_RESULT_ALREADY_ALLIED = 5,
    GUILD_RESULT_HAS_MEMBERS = 10,  // the leader must leave last
    GUILD_RESULT_FULL = 12,
    GUILD_RESULT_NO_SUCH_GUILD = 13,
    GUILD_RESULT_ALREADY_MEMBER = 14,
    GUILD_RESULT_ALREADY_INVITED = 15,
    GUILD_RESULT_OTHER_GUILD = 16,  // is a member of another one
    GUILD_RESULT_NOT_FOUND = 17,
    GUILD_RESULT_TOO_MANY_INVITES = 18,
    GUILD_RESULT_NO_GUILD = 20,
    GUILD_RESULT_NO_HALL = 23,
    GUILD_RESULT_RANK = 25,
    GUILD_RESULT_NO_SUCH_PLAYER = 26,
    GUILD_RESULT_WRONG_RANK = 29,  // the member's rank doesn't allow the change
};

using GuildMsgId = TMsgBelow<uint16_t, 0x10000, uint32_t>;
using GuildMsgTag = TMsgText<6>;
using GuildMsgRank = TMsgBelow<uint8_t, GUILD_RANKS, EGuildRank>;
using GuildMsgInviteKind = TMsgBelow<uint8_t, GUILD_INVITE_KINDS, EGuildInviteKind>;
using GuildMsgFaction = TMsgBelow<uint8_t, GUILD_FACTION_NONE + 1>;
using GuildMsgMemberStatus = TMsgBelow<uint32_t, GUILD_MEMBER_STATUSES>;

// The guilds of this game

enum EGuildMsgFlags : uint8_t {
    GUILD_MSG_FLAG_KEEPS_TO_HALL = 0x1,  // members have no other place to return to
    GUILD_MSG_FLAG_HOST = 0x2,           // this is the guild's hall
};
struct GuildMsgIdentity {
    GuildMsgId id;
    GuildKey key;
    GuildName name;
    GuildMsgTag tag;
    uint8_t status;

    bool IsValid() const { return id != 0; }
};
MSG_TO_CLIENT(GAME, 0x120, GuildMsgBrief) {
    GuildMsgIdentity guild;
    GuildMsgTabard tabard;
    GuildMsgFaction faction;
    uint32_t factionPoints;
    uint8_t flags;
};
MSG_TO_CLIENT(GAME, 0x121, GuildMsgFull) {
    GuildMsgIdentity guild;
    TMsgBelow<uint8_t, GUILD_TERRITORY_NONE + 1> territory;
    GuildMsgTabard tabard;
    GuildMsgFaction faction;
    uint32_t factionPoints, tournamentPoints, rating, ladderPlace;
    uint8_t flags;
};
MSG_TO_CLIENT(GAME, 0x11e, GuildMsgTournamentPoints) {
    GuildMsgId id;
    uint32_t points;
};
MSG_TO_CLIENT(GAME, 0x122, GuildMsgFactionPoints) {
    GuildMsgId id;
    GuildMsgFaction faction;
    uint32_t points;
};
MSG_TO_CLIENT(GAME, 0x125, GuildMsgLadderPlace) {
    GuildMsgId id;
    uint32_t place;
};
MSG_TO_CLIENT(GAME, 0x126, GuildMsgStatus) {
    GuildMsgId id;
    uint8_t status;
};
MSG_TO_CLIENT(GAME, 0x130, GuildMsgRating) {
    GuildMsgId id;
    uint32_t rating;
};

// The owners of places. The first message after GuildMsgLocationsEnd starts a new list.
MSG_TO_CLIENT(GAME, 0x11a, GuildMsgLocation) {
    GameMsgMission mission;
    uint8_t order;
    TMsgBelow<uint8_t, 2> faction;
    uint32_t factionPoints;
    GuildName name;
    GuildMsgTag tag;
    GuildMsgTabard tabard;
};
MSG_TO_CLIENT(GAME, 0x11b, GuildMsgLocationsEnd) {
    uint32_t revision;
    uint8_t frontier;
};

// The player's guild

MSG_TO_CLIENT(GAME, 0x118, GuildMsgJoin) {
    GuildMsgId id;
    GuildKey key;
    GuildMsgRank rank;
};
MSG_TO_CLIENT(GAME, 0x119, GuildMsgLeft){};
// Also forgets invitations: the server is about to send everything again.
MSG_TO_CLIENT(GAME, 0x131, GuildMsgForget){};
MSG_TO_CLIENT(GAME, 0x11c, GuildMsgReady){};
MSG_TO_CLIENT(GAME, 0x11d, GuildMsgOwnRank) { GuildMsgRank rank; };
MSG_TO_CLIENT(GAME, 0x11f, GuildMsgEvent) {
    uint32_t date;
    TGameMsgCoded<64> text;
};
MSG_TO_CLIENT(GAME, 0x12e, GuildMsgHall) { GameMsgMissionOrNone mission; };
MSG_TO_CLIENT(GAME, 0x12f, GuildMsgMotd) {
    GuildMotd text;
    GuildMemberName author;
};
// The version of the guild data that the client has. The client sends it to the next game server.
MSG_TO_CLIENT(GAME, 0x133, GuildMsgRevision) { uint32_t revision; };
MSG_TO_CLIENT(GAME, 0x134, GuildMsgChanged){};

MSG_TO_CLIENT(GAME, 0x116, GuildMsgAllyAdd) {
    GuildMsgId id;
    GuildKey key;
    TMsgBelow<uint8_t, GUILD_ALLIANCE_RANKS, EGuildAllianceRank> rank;
    uint32_t date;
};
MSG_TO_CLIENT(GAME, 0x117, GuildMsgAllyRemove) { GuildKey key; };

MSG_TO_CLIENT(GAME, 0x123, GuildMsgInviteAdd) {
    GuildKey key;
    GuildName name;
    GuildMsgTag tag;
    GuildMemberName inviter;
    uint32_t date, minutesAgo;
    GuildMsgInviteKind kind;
};
MSG_TO_CLIENT(GAME, 0x124, GuildMsgInviteRemove) {
    GuildKey key;
    GuildMsgInviteKind kind;
};

MSG_TO_CLIENT(GAME, 0x127, GuildMsgMemberAdd) {
    GuildMemberName name, character, sponsor;
    TGameMsgCoded<64> note;
    uint32_t noteDate, minutesOffline, joinDate;
    GuildMsgMemberStatus status;
    GuildMsgRank rank;
};
MSG_TO_CLIENT(GAME, 0x128, GuildMsgMemberRemove) { GuildMemberName name; };
// The next four are collected. GuildMsgMemberApply then applies them to a member.
MSG_TO_CLIENT(GAME, 0x129, GuildMsgMemberCharacter) { GuildMemberName character; };
MSG_TO_CLIENT(GAME, 0x12b, GuildMsgMemberNote) {
    uint32_t date;
    TGameMsgCoded<64> note;
};
MSG_TO_CLIENT(GAME, 0x12c, GuildMsgMemberPresence) {
    uint32_t minutesOffline;
    GuildMsgMemberStatus status;
};
MSG_TO_CLIENT(GAME, 0x12d, GuildMsgMemberRank) { GuildMsgRank rank; };
MSG_TO_CLIENT(GAME, 0x12a, GuildMsgMemberApply) { GuildMemberName name; };

// Commands. The server answers each with one GuildMsgResult for its transaction.

MSG_TO_CLIENT(GAME, 0x132, GuildMsgResult) {
    uint32_t transaction;
    EGuildResult result;
};
struct GuildMsgAboutMember {
    uint32_t transaction;
    GuildMemberName name;
};
struct GuildMsgAboutInvite {
    uint32_t transaction;
    GuildKey key;
    GuildMsgInviteKind kind;
};
MSG_TO_SERVER(GAME, 0xb3, GuildMsgDemote) { GuildMsgAboutMember about; };
MSG_TO_SERVER(GAME, 0xb4, GuildMsgMakeLeader) { GuildMsgAboutMember about; };
MSG_TO_SERVER(GAME, 0xb5, GuildMsgInvite) {
    uint32_t transaction;
    GuildName name;  // a player's name, or a guild's for an alliance
    GuildMsgInviteKind kind;
};
MSG_TO_SERVER(GAME, 0xb6, GuildMsgAccept) { GuildMsgAboutInvite about; };
MSG_TO_SERVER(GAME, 0xb7, GuildMsgDecline) { GuildMsgAboutInvite about; };
MSG_TO_SERVER(GAME, 0xb8, GuildMsgRemoveGuest) { GuildMsgAboutMember about; };
MSG_TO_SERVER(GAME, 0xb9, GuildMsgRemoveAlly) {
    uint32_t transaction;
    GuildMsgId id;
};
MSG_TO_SERVER(GAME, 0xba, GuildMsgKick) { GuildMsgAboutMember about; };
MSG_TO_SERVER(GAME, 0xbb, GuildMsgLeave) { uint32_t transaction; };
MSG_TO_SERVER(GAME, 0xbc, GuildMsgLeaveAlliance) { uint32_t transaction; };
MSG_TO_SERVER(GAME, 0xbd, GuildMsgPromote) { GuildMsgAboutMember about; };
MSG_TO_SERVER(GAME, 0xbe, GuildMsgSetMotd) {
    uint32_t transaction;
    GuildMotd text;
};
MSG_TO_SERVER(GAME, 0xbf, GuildMsgCancelInvite) {
    uint32_t transaction;
    GuildMsgInviteKind kind;
    GuildName name;
};
