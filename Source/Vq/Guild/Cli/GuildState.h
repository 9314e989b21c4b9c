// The guild client's record, for its own files.
#pragma once

#include <deque>
#include <list>
#include <map>

#include "Base/Rtl/IdTable.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Vq/Guild/Cli/GuildCli.h"

// What has come of a change to a member, until the server says whose it is.
struct GuildMemberUpdate {
    std::optional<GuildMemberName> character;
    std::optional<CodedString> note;
    std::optional<GuildMsgMemberPresence> presence;
    std::optional<EGuildRank> rank;
};

// What goes when the player leaves his guild.
struct GuildMembership {
    uint32_t id = 0;
    GuildKey key = {};
    EGuildRank rank = GUILD_RANK_NONE;
    uint32_t hallMission = MISSIONS;
    GuildMotd motd;
    GuildMemberName motdAuthor;
    std::deque<GuildEvent> history;
    // The guild itself, as it stands while there is no alliance.
    std::optional<GuildAllianceEntry> alone;
    std::list<GuildAllianceEntry> alliance;
};

struct GuildState {
    std::map<uint32_t, Guild> guilds;
    uint32_t hostId = 0;
    TArray<GuildLocation> locations;  // by mission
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

// Null where it isn't known; 0 is the player's.
Guild* GuildFind(uint32_t id);
// With or without telling the interface.
void GuildRemoveInvites(EGuildInviteKind kind, bool isTold);
// Gives the alliance's entries of that guild its id, and says whether there were any.
bool GuildAllianceLearnId(const Guild& guild);

// For a message that doesn't fit what the client knows. It changes nothing.
template <class... Args>
void GuildRefuse(FormatText<Args...> format, const Args&... args) {
    LogPrintfThrottled(LOG_ERROR, format, args...);
}

void GuildTableRegister();
void GuildRosterRegister();
void GuildAllianceRegister();
