// The player's alliance. Guilds are identified by key, since they have no ids between games.
#include "Net/Msg/MsgChannel.h"
#include "Vq/Guild/Cli/GuildState.h"

static constexpr size_t ALLIES_MAX = 256;

// Shows the player's guild as its own leader, until another leader is listed.
static void ShowAlone() {
    if (const auto& alone = GuildGetState().own.alone) FrameBroadcastMsg(UI_MSG_GUILD_ALLIANCE_ADD, &*alone);
}

static void RemoveEntry(const GuildKey& key) {
    auto& alliance = GuildGetState().own.alliance;
    const auto found = std::ranges::find(alliance, key, &GuildAllianceEntry::key);
    if (found == alliance.end()) return;
    const GuildAllianceEntry entry = *found;
    alliance.erase(found);
    FrameBroadcastMsg(UI_MSG_GUILD_ALLIANCE_REMOVE, entry.guild);
    if (entry.rank == GUILD_ALLIANCE_LEADER) ShowAlone();
}

static void OnAllyAdd(const GuildMsgAllyAdd& message) {
    GuildMembership& own = GuildGetState().own;
    Guild* guild = GuildFind(message.id);
    if (!guild || own.alliance.size() == ALLIES_MAX)
        return GuildRefuse("Guild: %d Rank: %d", *message.id, uint32_t(*message.rank));
    guild->isAllied = true;
    if (message.rank == GUILD_ALLIANCE_MEMBER) GuildRemoveInvites(GUILD_INVITE_ALLIANCE, true);
    RemoveEntry(message.key);

    const bool leads = message.rank == GUILD_ALLIANCE_LEADER;
    if (leads && own.alone) FrameBroadcastMsg(UI_MSG_GUILD_ALLIANCE_REMOVE, own.alone->guild);
    const auto added = own.alliance.insert(leads ? own.alliance.begin() : own.alliance.end(),
                                           {guild->id, message.key, message.rank, message.date});
    FrameBroadcastMsg(UI_MSG_GUILD_ALLIANCE_ADD, &*added);
}

static void OnAllyRemove(const GuildMsgAllyRemove& message) {
    GuildState& state = GuildGetState();
    const bool isOwn = state.own.alone && state.own.alone->key == message.key;
    for (auto& [id, guild] : state.guilds)
        if (isOwn || guild.key == message.key) guild.isAllied = false;
    if (!isOwn) return RemoveEntry(message.key);
    state.own.alliance.clear();
    FrameBroadcastMsg(UI_MSG_GUILD_ALLIANCE_CLEAR);
    ShowAlone();
}

bool GuildAllianceLearnId(const Guild& guild) {
    bool isAllied = false;
    const auto learn = [&](GuildAllianceEntry& entry) {
        if (entry.key != guild.key) return;
        entry.guild = guild.id;
        isAllied = true;
    };
    GuildMembership& own = GuildGetState().own;
    if (own.alone) learn(*own.alone);
    std::ranges::for_each(own.alliance, learn);
    return isAllied;
}

void GuildAllianceRegister() { MsgChannelRegister(MsgHandlers<OnAllyAdd, OnAllyRemove>()); }

const GuildAllianceEntry* GuildCliAllianceNext(const GuildAllianceEntry* previous) {
    const GuildMembership& own = GuildGetState().own;
    if (!previous && own.alliance.empty()) return own.alone ? &*own.alone : nullptr;
    const GuildAllianceEntry* before = nullptr;
    for (const GuildAllianceEntry& entry : own.alliance)
        if (std::exchange(before, &entry) == previous) return &entry;
    return nullptr;
}

const GuildAllianceEntry* GuildCliAllianceFind(uint32_t guild) {
    const GuildMembership& own = GuildGetState().own;
    if (guild == GUILD_OWN) guild = own.id;
    if (!guild) return nullptr;
    const auto found = std::ranges::find(own.alliance, guild, &GuildAllianceEntry::guild);
    if (found != own.alliance.end()) return &*found;
    return own.alone && own.alone->guild == guild ? &*own.alone : nullptr;
}

uint32_t GuildCliGetAllianceLeaderId() {
    const GuildMembership& own = GuildGetState().own;
    if (!own.alliance.empty() && own.alliance.front().rank == GUILD_ALLIANCE_LEADER)
        return own.alliance.front().guild;
    return own.alone ? own.alone->guild : 0;
}

bool GuildCliIsAllianceLeader() {
    const GuildMembership& own = GuildGetState().own;
    return own.id && own.rank == GUILD_RANK_LEADER && GuildCliGetAllianceLeaderId() == own.id;
}

GuildFaction GuildCliGetAllianceFaction() {
    const auto find = [](const GuildAllianceEntry* entry) {
        return entry && entry->guild ? GuildFind(entry->guild) : nullptr;
    };
    const GuildAllianceEntry* entry = GuildCliAllianceNext(nullptr);
    const Guild* first = find(entry);
    if (!first) return {GUILD_FACTION_NONE, 0};
    GuildFaction sum = {first->faction.faction, 0};
    for (; entry; entry = GuildCliAllianceNext(entry)) {
        const Guild* guild = find(entry);
        if (guild && entry->rank >= GUILD_ALLIANCE_MEMBER && guild->faction.faction == sum.faction)
            sum.points += guild->faction.points;
    }
    return sum;
}
