// The teams of a game map, and the notices of their achievements.
#include "Vq/Const/ConstColor.h"
#include "Vq/Mission/Cli/Assets.h"
#include "Vq/Mission/Cli/MsContext.h"
#include "Vq/Party/Cli/PartyCli.h"

namespace {

constexpr uint32_t RED = 0xffff0000, GREEN = 0xff00ff00, WHITE = 0xffffffff;
// Green for the player's own team and red for another. Observers see the team's own colour.
constexpr uint32_t BY_TEAM = 0;

// Every text gets the name of the team's colour as its first argument.
struct Line {
    TextId text = 0;  // 0 shows nothing
    uint32_t color = BY_TEAM;
};
struct Notice {
    Line ownTeam, otherTeam, observed;
    Line observedOwnTeam = observed;
};
constexpr Notice ForAll(Line line) { return {line, line, line}; }

constexpr Notice NOTICES[TEAM_NOTICES] = {
    {{TEXT_TEAM_PARTY_DEFEATED, RED}, {}, {}},
    {{TEXT_TEAM_TIME_UP, RED}, {}, {}},
    {{TEXT_TEAM_SHRINE_OURS}, {TEXT_TEAM_SHRINE_THEIRS}, {TEXT_TEAM_SHRINE_SEEN.id}},
    {{TEXT_TEAM_TOWER_OURS}, {TEXT_TEAM_TOWER_THEIRS}, {TEXT_TEAM_TOWER_SEEN.id}},
    {{TEXT_TEAM_DEFEAT_OURS},
     {TEXT_TEAM_DEFEAT_SEEN.id},
     {TEXT_TEAM_DEFEAT_SEEN.id},
     {TEXT_TEAM_DEFEAT_OURS}},
    {{TEXT_TEAM_BOOST_OURS}, {TEXT_TEAM_BOOST_THEIRS}, {TEXT_TEAM_BOOST_SEEN.id}},
    {{TEXT_TEAM_RESIGNED_OURS, RED}, {}, {TEXT_TEAM_RESIGNED_SEEN.id}},
    ForAll({TEXT_TEAM_DRAW, WHITE}),
    ForAll({TEXT_TEAM_OVERTIME, WHITE}),
    {{TEXT_TEAM_BANNER_OURS}, {TEXT_TEAM_BANNER_THEIRS}, {TEXT_TEAM_BANNER_SEEN.id}},
    ForAll({TEXT_TEAM_LAST_MINUTE}),
    {{TEXT_TEAM_LEADER_OURS, RED},
     {TEXT_TEAM_LEADER_THEIRS, GREEN},
     {TEXT_TEAM_LEADER_SEEN.id, WHITE},
     {TEXT_TEAM_LEADER_SEEN.id, RED}},
    {{TEXT_TEAM_RELIC, RED}, {TEXT_TEAM_RELIC, GREEN}, {TEXT_TEAM_RELIC, WHITE}, {TEXT_TEAM_RELIC, RED}},
    ForAll({}),
    ForAll({TEXT_TEAM_MISSION_COMPLETE, WHITE}),
    ForAll({TEXT_TEAM_BATTLE_BEGINS, WHITE}),
    {{TEXT_TEAM_VICTORY_OURS}, {}, {TEXT_TEAM_VICTORY_SEEN.id}},
    {{TEXT_TEAM_FLAWLESS_OURS}, {}, {TEXT_TEAM_FLAWLESS_SEEN.id}},
};

uint32_t GetColorByTeam(const MsnTeam* team, bool isOwn) {
    if (!MissionCliIsObserver()) return isOwn ? GREEN : RED;
    return team && team->colorId ? ConstColorGetAgentColorC(team->colorId) : GREEN;
}

CodedView GetSubText(ETeamNotice notice) {
    if (notice == TEAM_NOTICE_MISSION_COMPLETE) return TextEncodeId(TEXT_TEAM_RETURNING);
    const bool isVictory = notice == TEAM_NOTICE_VICTORY || notice == TEAM_NOTICE_FLAWLESS_VICTORY;
    const EMissionType type = MissionCliGetMissionType();
    const bool isSingleMatch =
        type == MISSION_TYPE_COMPETITIVE || type == MISSION_TYPE_GUILD_BATTLE || type == MISSION_TYPE_DUEL;
    if (!isVictory || isSingleMatch || MissionCliIsObserver()) return {};
    return TextEncodeId(TEXT_TEAM_WINS_IN_A_ROW, MsGetContext().winsInARow);
}

void OnNotice(const MissionMsgTeamNotice& message) {
    const CMsnTeams& teams = MsGetGame().teams;
    const MsnTeam* team = message.key ? teams.FindByKey(message.key) : nullptr;
    if (message.notice >= TEAM_NOTICES || (message.key && !team)) return;
    const MsnTeam* own = teams.FindByParty(PartyCliGetPartyId());
    const bool isOwn = team && own && own->key == team->key;

    const Notice& notice = NOTICES[message.notice];
    const Line line = MissionCliIsObserver() ? (isOwn ? notice.observedOwnTeam : notice.observed)
                                             : (isOwn ? notice.ownTeam : notice.otherTeam);
    if (!line.text) return;
    const TextId teamName = team && team->colorId ? ConstColorGetAgentColorB(team->colorId) : TEXT_ID_UNKNOWN;
    FrameBroadcastMsg(UI_MSG_LABEL_SHOW,
                      {.text = TextEncodeId(line.text, TextEncodeId(teamName)),
                       .subText = GetSubText(message.notice),
                       .color = line.color == BY_TEAM ? GetColorByTeam(team, isOwn) : line.color});
}

void OnWinsInARow(const MissionMsgWinsInARow& message) { MsGetContext().winsInARow = message.count; }

void LogRefusal(const Result<void>& result) {
    if (!result) MsRefuse("%s", result.Error());
}

void OnTeamAdd(const MissionMsgTeamAdd& message) { LogRefusal(MsGetGame().teams.Add(message)); }
void OnAccount(const MissionMsgTeamAccount& message) { LogRefusal(MsGetGame().teams.SetAccount(message)); }
void OnGuild(const MissionMsgTeamGuild& message) { LogRefusal(MsGetGame().teams.SetGuild(message)); }

uint32_t GetOfTeam(uint32_t party, uint32_t MsnTeam::*value, uint32_t withoutTeam = 0) {
    const MsnTeam* team = MissionCliGetTeamTable().FindByParty(party);
    return team ? team->*value : withoutTeam;
}

}  // namespace

void MsTeamsListen() {
    MsgChannelRegister(MsgHandlers<OnTeamAdd, OnAccount, OnGuild, OnNotice, OnWinsInARow>());
}

const CMsnTeams& MissionCliGetTeamTable() {
    // A server can name an outpost at any time, while views and windows of the game map are still up.
    static const CMsnTeams none;
    return MissionCliIsInGameMap() ? MsGetGame().teams : none;
}

uint32_t MissionCliFindTeam(uint32_t key, uint32_t skipCount) {
    const MsnTeam* team = MissionCliGetTeamTable().FindByKey(key, skipCount);
    return team ? team->party : 0;
}

TArray<uint32_t> MissionCliEnumTeams() {
    TArray<uint32_t> keys;
    for (const MsnTeam& team : MissionCliGetTeamTable().GetAll()) keys.Add(team.key);
    return keys;
}

bool MissionCliValidateTeam(uint32_t key) { return MissionCliGetTeamTable().FindByKey(key); }

CodedView MissionCliGetTeamName(uint32_t party) {
    const MsnTeam* team = MissionCliGetTeamTable().FindByParty(party);
    if (!team) return TextEncodeId(TEXT_ID_UNKNOWN);
    if (team->flags & TEAM_PARTY_FLAG_ACCOUNT) return TextEncodeId(TEXT_ID_LITERAL, team->accountName);
    if (team->guild) return TextEncodeId(TEXT_TEAM_OF_GUILD, team->guild->name, team->guild->tag);
    return TextEncodeId(TEXT_TEAM_OF_LEADER, team->name);
}

uint32_t MissionCliGetTeamRating(uint32_t party) { return GetOfTeam(party, &MsnTeam::rating); }
uint32_t MissionCliGetTeamRank(uint32_t party) { return GetOfTeam(party, &MsnTeam::rank); }
uint32_t MissionCliGetTeamColor(uint32_t party) { return GetOfTeam(party, &MsnTeam::colorId); }
uint32_t MissionCliGetTeamKind(uint32_t party) { return GetOfTeam(party, &MsnTeam::kind, TEAM_KIND_NONE); }

const MsnTeamGuild* MissionCliGetTeamGuildInfo(uint32_t party) {
    const MsnTeam* team = MissionCliGetTeamTable().FindByParty(party);
    return team && team->guild && team->flags & TEAM_PARTY_FLAG_TABARD ? &*team->guild : nullptr;
}
