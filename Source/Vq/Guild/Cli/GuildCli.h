// The guild client: the guilds that this game knows, and the player's own with its members, allies and
// history. It belongs to the current context, on the interactive thread; UiMsgGuild.h tells of changes.
//
//     if (const GuildTabard* tabard = GuildCliGetTabard(guild)) Paint(*tabard);
//     GuildCliPromote(member.name, transaction);          ends in UI_MSG_GUILD_TRANSACTION_RESULT
//
// Guild ids hold for one game; all else about the own guild lasts from game to game. Records keep their
// addresses while they live, and cursors start at 0.
#pragma once

#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"

// Once at start-up, before contexts are made.
void GuildCliRegister();
// When a game is left: the ids go.
void GuildCliResetGame();
// When the character is left: all goes but who holds which place.
void GuildCliReset();
void GuildCliClearPlayerGuild();

// The guilds of this game

constexpr uint32_t GUILD_OWN = 0;
using GuildTag = TMsgText<5>;

struct Guild {
    uint32_t id = 0;
    GuildKey key = {};
    GuildName name;
    GuildTag tag;
    uint32_t status = 0;
    GuildTabard tabard;  // but see GuildCliGetTabard
    GuildFaction faction = {GUILD_FACTION_NONE, 0};
    bool isAllied = false, keepsToHall = false;
    // Known only of guilds that have come in full.
    uint32_t ladderPlace = 0;  // 0 for none
    uint32_t rating = 0, tournamentPoints = 0;
    uint32_t territory = GUILD_TERRITORY_NONE;
};

// One that isn't known has id 0 and the values above.
const Guild& GuildCliGet(uint32_t guild);
inline std::u16string_view GuildCliGetName(uint32_t guild) { return GuildCliGet(guild).name; }
inline std::u16string_view GuildCliGetTag(uint32_t guild) { return GuildCliGet(guild).tag; }
inline bool GuildCliIsAllied(uint32_t guild) { return GuildCliGet(guild).isAllied; }
// Null until the guild has earned one.
const GuildTabard* GuildCliGetTabard(uint32_t guild);
// Whose hall this is, or was last.
uint32_t GuildCliGetHostGuildId();

struct GuildLocation {
    uint32_t mission;
    GuildFaction faction;
    GuildName name;
    GuildTag tag;
    GuildTabard tabard;
};
// Who holds the place, or null. Good until the next message.
const GuildLocation* GuildCliLocationFind(uint32_t mission);
// Where the line between the factions runs: places compare their threshold with it.
uint32_t GuildCliGetFrontier();

// The player's guild

bool GuildCliIsReady();
uint32_t GuildCliGetPlayerGuildId();  // 0 for none
const GuildKey& GuildCliGetPlayerGuildKey();
EGuildRank GuildCliGetPlayerRank();
// As of the last time that he joined or left a guild.
std::u16string_view GuildCliGetCharacterName();
uint32_t GuildCliGetHallMission();  // MISSIONS for none
UiGuildMotd GuildCliGetMotd();
// Of what the client knows of its guild. The next game's server is told.
uint32_t GuildCliGetRevision();

struct GuildEvent {
    uint32_t index;
    uint32_t date;
    CodedString text;
};
// The oldest is 0; null past the end.
const GuildEvent* GuildCliGetEvent(uint32_t index);

struct GuildMember {
    uint32_t id;
    GuildMemberName name;       // under which he joined
    GuildMemberName character;  // that he played last
    GuildMemberName sponsor;
    CodedString note;
    uint32_t minutesOffline, receivedMs;  // the first held at the second
    uint32_t joinDate;
    EGuildRank rank;
    uint32_t status;  // 0 is offline
};
const GuildMember* GuildCliGetMember(uint32_t id);
const GuildMember* GuildCliMemberNext(uint32_t& cursor);
uint32_t GuildCliGetMinutesOffline(const GuildMember& member);
// Neither guests nor those who are only invited.
uint32_t GuildCliCountHighRanks();

struct GuildInvite {
    uint32_t id;
    EGuildInviteKind kind;
    GuildKey key;
    GuildName name;
    GuildTag tag;
    GuildMemberName inviter;
    uint32_t date;
    uint32_t minutesAgo, receivedMs;
};
const GuildInvite* GuildCliGetInvite(uint32_t id);
const GuildInvite* GuildCliInviteNext(uint32_t& cursor);
uint32_t GuildCliGetInviteCount(EGuildInviteKind kind);

// The alliance. Without one, the player's guild stands alone as its leader.

struct GuildAllianceEntry {
    uint32_t guild;  // 0 while this game doesn't know it
    GuildKey key;
    EGuildAllianceRank rank;
    uint32_t date;
};
// The leader first. Begins and ends with null.
const GuildAllianceEntry* GuildCliAllianceNext(const GuildAllianceEntry* previous);
const GuildAllianceEntry* GuildCliAllianceFind(uint32_t guild);
uint32_t GuildCliGetAllianceLeaderId();
// The player leads the guild that leads the alliance.
bool GuildCliIsAllianceLeader();
// The leading guild's, with the points of all full members of that faction.
GuildFaction GuildCliGetAllianceFaction();

// Commands. The transaction comes back with the result, at once where the player's rank is too low.

void GuildCliPromote(std::u16string_view member, uint32_t transaction);
void GuildCliDemote(std::u16string_view member, uint32_t transaction);
void GuildCliMakeLeader(std::u16string_view member, uint32_t transaction);
void GuildCliKick(std::u16string_view member, uint32_t transaction);
void GuildCliRemoveGuest(std::u16string_view guest, uint32_t transaction);
void GuildCliLeave(uint32_t transaction);
void GuildCliSetMotd(std::u16string_view text, uint32_t transaction);
// To a player, or for an alliance to a guild.
void GuildCliInviteSend(std::u16string_view name, EGuildInviteKind kind, uint32_t transaction);
void GuildCliInviteCancel(std::u16string_view name, EGuildInviteKind kind, uint32_t transaction);
void GuildCliInviteAccept(uint32_t invite, uint32_t transaction);
void GuildCliInviteDecline(uint32_t invite, uint32_t transaction);
void GuildCliAllianceRemove(uint32_t guild, uint32_t transaction);
// Refused for the leading guild.
void GuildCliAllianceLeave(uint32_t transaction);
