// The guilds known in the present game, and the places that they hold.
#include "Net/Msg/MsgChannel.h"
#include "Vq/Guild/Cli/GuildState.h"

Guild* GuildFind(uint32_t id) {
    GuildState& state = GuildGetState();
    const auto found = state.guilds.find(id == GUILD_OWN ? state.own.id : id);
    return found == state.guilds.end() ? nullptr : &found->second;
}

// Stores the fields that both forms of a guild's record have.
static void Store(Guild& guild, const auto& message) {
    guild.id = message.guild.id;
    guild.key = message.guild.key;
    guild.name = message.guild.name;
    guild.tag = message.guild.tag.View();
    guild.status = message.guild.status;
    guild.tabard = message.tabard.Get();
    guild.faction = {message.faction, message.factionPoints};
    if (message.flags & GUILD_MSG_FLAG_KEEPS_TO_HALL) guild.keepsToHall = true;
    if (message.flags & GUILD_MSG_FLAG_HOST) GuildGetState().hostId = guild.id;
    if (GuildAllianceLearnId(guild)) guild.isAllied = true;
}

static void OnBrief(const GuildMsgBrief& message) {
    Guild& guild = GuildGetState().guilds[message.guild.id];
    if (guild.key != message.guild.key) guild = {};
    guild.tournamentPoints = 0;
    Store(guild, message);
    FrameBroadcastMsg(UI_MSG_GUILD_INFO_ADD, &guild);
}

static void OnFull(const GuildMsgFull& message) {
    Guild& guild = GuildGetState().guilds[message.guild.id] = {};
    guild.ladderPlace = message.ladderPlace;
    guild.rating = message.rating;
    guild.tournamentPoints = message.tournamentPoints;
    guild.territory = message.territory;
    Store(guild, message);
    FrameBroadcastMsg(UI_MSG_GUILD_INFO_UPDATE, &guild);
}

static Guild* Expect(uint32_t id) {
    Guild* guild = GuildFind(id);
    if (!guild) GuildRefuse("Guild %u isn't known", id);
    return guild;
}

// Only changes of the player's own guild are broadcast.
template <class Value>
static void Set(uint32_t id, Value Guild::*member, const Value& value, const TFrameMsg<Value>& uiMsg) {
    Guild* guild = Expect(id);
    if (!guild) return;
    guild->*member = value;
    if (guild->id == GuildCliGetPlayerGuildId()) FrameBroadcastMsg(uiMsg, value);
}

static void OnTournamentPoints(const GuildMsgTournamentPoints& message) {
    Set(message.id, &Guild::tournamentPoints, message.points, UI_MSG_GUILD_TOURNAMENT_POINTS);
}
static void OnFactionPoints(const GuildMsgFactionPoints& message) {
    Set(message.id, &Guild::faction, {message.faction, message.points}, UI_MSG_GUILD_FACTION);
}
static void OnLadderPlace(const GuildMsgLadderPlace& message) {
    Set(message.id, &Guild::ladderPlace, message.place, UI_MSG_GUILD_LADDER_PLACE);
}
static void OnRating(const GuildMsgRating& message) {
    Set(message.id, &Guild::rating, message.rating, UI_MSG_GUILD_RATING);
}

static void OnStatus(const GuildMsgStatus& message) {
    Guild* guild = Expect(message.id);
    if (!guild) return;
    guild->status = message.status;
    FrameBroadcastMsg(UI_MSG_GUILD_PROGRESS, guild);
}

static void OnLocation(const GuildMsgLocation& message) {
    TArray<GuildLocation>& arriving = GuildGetState().arrivingLocations;
    if (arriving.Count() == MISSIONS) return GuildRefuse("Guilds hold too many places");
    arriving.Add({message.mission,
                  {message.faction, message.factionPoints},
                  message.name,
                  message.tag.View(),
                  message.tabard.Get()});
}

static void OnLocationsEnd(const GuildMsgLocationsEnd& message) {
    GuildState& state = GuildGetState();
    if (!state.arrivingLocations.IsEmpty()) state.locations = std::exchange(state.arrivingLocations, {});
    std::ranges::sort(state.locations, {}, &GuildLocation::mission);
    state.frontier = message.frontier;
    FrameBroadcastMsg(UI_MSG_FRONTIERS_CHANGED);
}

void GuildTableRegister() {
    MsgChannelRegister(MsgHandlers<OnBrief, OnFull, OnTournamentPoints, OnFactionPoints, OnLadderPlace,
                                   OnRating, OnStatus, OnLocation, OnLocationsEnd>());
}

const Guild& GuildCliGet(uint32_t id) {
    static const Guild UNKNOWN = {};
    const Guild* guild = GuildFind(id);
    return guild ? *guild : UNKNOWN;
}

const GuildTabard* GuildCliGetTabard(uint32_t id) {
    const Guild& guild = GuildCliGet(id);
    return guild.status >= GUILD_STATUS_TABARD ? &guild.tabard : nullptr;
}

uint32_t GuildCliGetHostGuildId() { return GuildGetState().hostId; }
uint32_t GuildCliGetFrontier() { return GuildGetState().frontier; }

const GuildLocation* GuildCliLocationFind(uint32_t mission) {
    const TArray<GuildLocation>& locations = GuildGetState().locations;
    const auto found = std::ranges::lower_bound(locations, mission, {}, &GuildLocation::mission);
    return found != locations.end() && found->mission == mission ? &*found : nullptr;
}
