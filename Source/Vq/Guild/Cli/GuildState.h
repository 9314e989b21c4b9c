// The guild client's state. For its own files.
#pragma once

#include <deque>
#include <list>
#include <map>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/IdTable.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Vq/Guild/Cli/GuildCli.h"

// Parts of a member's update. The server sends the member's name last.
struct GuildMemberUpdate {
    std::optional<GuildMemberName> character;
    std::optional<CodedString> note;
    std::optional<GuildMsgMemberPresence> presence;
    std::optional<EGuildRank> rank;
};

// Everything that is forgotten when the player leaves his guild.
struct GuildMembership {
    uint32_t id = 0;
    GuildKey key = {};
    EGuildRank rank = GUILD_RANK_NONE;
    uint32_t hallMission = MISSIONS;
    GuildMotd motd;
    GuildMemberName motdAuthor;
    std::deque<GuildEvent> history;
    // The player's guild as an entry of its own, for when there is no alliance.
    std::optional<GuildAllianceEntry> alone;
    std::list<GuildAllianceEntry> alliance;
};

struct GuildState {
    std::map<uint32_t, Guild> guilds;
    uint32_t hostId = 0;
    TArray<GuildLocation> locations;  // sorted by mission
    TArray<GuildLocation> arrivingLocations;
    uint32_t frontier = 0;

    bool isReady = false;
    uint32_t revision = 0;
    GuildMemberName characterName;
    GuildMembership own;
    TIdTable<GuildMember, &GuildMember::name> members;
    std::optional<GuildMemberUpdate> update;
    TIdTable<GuildInvite> invites;
};

inline GuildState& GuildGetState() { return PropContextGet()->Get<GuildState>(PROP_SLOT_GUILD); }

// Null if the guild isn't known. 0 stands for the player's guild.
Guild* GuildFind(uint32_t id);
// `isTold` broadcasts each removal.
void GuildRemoveInvites(EGuildInviteKind kind, bool isTold);
// Gives this guild's entries in the alliance its id. Returns whether there were any.
bool GuildAllianceLearnId(const Guild& guild);

// Logs a message that contradicts what the client knows, and is therefore ignored.
template <class... Args>
void GuildRefuse(FormatText<Args...> format, const Args&... args) {
    LogPrintfThrottled(LOG_ERROR, format, args...);
}

void GuildTableRegister();
void GuildRosterRegister();
void GuildAllianceRegister();
