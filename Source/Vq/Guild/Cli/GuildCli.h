// The guild client: the guilds known in this game, and the player's guild with its members, allies and
// history. The state belongs to the current context, on the interactive thread. UiMsgGuild.h has the
// broadcasts of changes.
//
//     if (const GuildTabard* tabard = GuildCliGetTabard(guild)) Paint(*tabard);
//     GuildCliPromote(member.name, transaction);          ends in UI_MSG_GUILD_TRANSACTION_RESULT
//
// Guild ids are valid for one game; everything else about the player's guild is kept from game to game.
// Records keep their addresses while they exist. Cursors start at 0.
#pragma once

#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"

// Call it once at start-up, before contexts are made.
void GuildCliRegister();
// Call it when a game is left. Forgets the ids.
void GuildCliResetGame();
// Call it when the player leaves his character. Forgets everything except which guild holds which place.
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
    GuildTabard tabard;  // use GuildCliGetTabard instead
    GuildFaction faction = {GUILD_FACTION_NONE, 0};
    bool isAllied = false, keepsToHall = false;
    // Known only for guilds whose complete data has been received.
    uint32_t ladderPlace = 0;  // 0 for none
    uint32_t rating = 0, tournamentPoints = 0;
    uint32_t territory = GUILD_TERRITORY_NONE;
};

// An unknown guild has id 0 and the default values above.
const Guild& GuildCliGet(uint32_t guild);
inline std::u16string_view GuildCliGetName(uint32_t guild) { return GuildCliGet(guild).name; }
inline std::u16string_view GuildCliGetTag(uint32_t guild) { return GuildCliGet(guild).tag; }
inline bool GuildCliIsAllied(uint32_t guild) { return GuildCliGet(guild).isAllied; }
// Null until the guild has earned a tabard.
const GuildTabard* GuildCliGetTabard(uint32_t guild);
// The guild that owns the present hall, or the last one.
uint32_t GuildCliGetHostGuildId();

struct GuildLocation {
    uint32_t mission;
    GuildFaction faction;
    GuildName name;
    GuildTag tag;
    GuildTabard tabard;
};
// The guild that holds the place, or null. Valid until the next message.
const GuildLocation* GuildCliLocationFind(uint32_t mission);
// The frontier between the factions: a place's threshold is compared with it.
uint32_t GuildCliGetFrontier();

// The player's guild

bool GuildCliIsReady();
uint32_t GuildCliGetPlayerGuildId();  // 0 for none
const GuildKey& GuildCliGetPlayerGuildKey();
EGuildRank GuildCliGetPlayerRank();
// The name of the player's character when he last joined or left a guild.
std::u16string_view GuildCliGetCharacterName();
uint32_t GuildCliGetHallMission();  // MISSIONS for none
UiGuildMotd GuildCliGetMotd();
// The revision of the client's data about the guild, which the next game's server is told.
uint32_t GuildCliGetRevision();

struct GuildEvent {
    uint32_t index;
    uint32_t date;
    CodedString text;
};
// Event 0 is the oldest. Null beyond the end.
const GuildEvent* GuildCliGetEvent(uint32_t index);

struct GuildMember {
    uint32_t id;
    GuildMemberName name;       // the name under which he joined
    GuildMemberName character;  // the character that he played last
    GuildMemberName sponsor;
    CodedString note;
    uint32_t minutesOffline, receivedMs;  // the minutes offline at the time `receivedMs`
    uint32_t joinDate;
    EGuildRank rank;
    uint32_t status;  // 0 is offline
};
const GuildMember* GuildCliGetMember(uint32_t id);
const GuildMember* GuildCliMemberNext(uint32_t& cursor);
uint32_t GuildCliGetMinutesOffline(const GuildMember& member);
// Excludes guests, and players who are only invited.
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

// The alliance. Without one, the player's guild is its own leader.

struct GuildAllianceEntry {
    uint32_t guild;  // 0 while unknown in this game
    GuildKey key;
    EGuildAllianceRank rank;
    uint32_t date;
};
// The leader comes first. Start with null; null is also the end.
const GuildAllianceEntry* GuildCliAllianceNext(const GuildAllianceEntry* previous);
const GuildAllianceEntry* GuildCliAllianceFind(uint32_t guild);
uint32_t GuildCliGetAllianceLeaderId();
// Whether the player is the leader of the leading guild.
bool GuildCliIsAllianceLeader();
// The leading guild's faction, with the points of all full members of that faction.
GuildFaction GuildCliGetAllianceFaction();

// Commands. `transaction` is returned with the result. If the player's rank is too low, that comes at once.

void GuildCliPromote(std::u16string_view member, uint32_t transaction);
void GuildCliDemote(std::u16string_view member, uint32_t transaction);
void GuildCliMakeLeader(std::u16string_view member, uint32_t transaction);
void GuildCliKick(std::u16string_view member, uint32_t transaction);
void GuildCliRemoveGuest(std::u16string_view guest, uint32_t transaction);
void GuildCliLeave(uint32_t transaction);
void GuildCliSetMotd(std::u16string_view text, uint32_t transaction);
// Invites a player, or for an alliance a guild.
void GuildCliInviteSend(std::u16string_view name, EGuildInviteKind kind, uint32_t transaction);
void GuildCliInviteCancel(std::u16string_view name, EGuildInviteKind kind, uint32_t transaction);
void GuildCliInviteAccept(uint32_t invite, uint32_t transaction);
void GuildCliInviteDecline(uint32_t invite, uint32_t transaction);
void GuildCliAllianceRemove(uint32_t guild, uint32_t transaction);
// Not allowed for the leading guild.
void GuildCliAllianceLeave(uint32_t transaction);
