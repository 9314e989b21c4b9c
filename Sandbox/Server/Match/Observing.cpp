#include "Sandbox/Server/Match/Observing.h"

#include "Sandbox/Server/Char/Folk.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Fight/Foes.h"
#include "Sandbox/Server/Match/Assets.h"
#include "Sandbox/Server/Match/Matches.h"
#include "Sandbox/Server/Social/Departures.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Social/Parties.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharTalkMsg.h"

namespace {

bool IsObservable(const CGame* game) {
    const CMatch* match = game ? game->FindState<CMatch>() : nullptr;
    return match && !match->IsOver();
}

// What can always be watched. The heads of two guilds come to the first by themselves.
struct Show {
    uint32_t mission;
    uint8_t category, matchType;
    std::string_view folkAt;  // where the town's own folk meet the foes; else players do
};
constexpr Show SHOWS[] = {
    {MISSION_ARENA, OBSERVE_GUILD_MATCHES, 0, {}},
    {MISSION_ARENA, OBSERVE_BY_TYPE, OBSERVE_TYPE_FIRST_EVENT, "middle"},
    {MISSION_RUIN, OBSERVE_BY_TYPE, OBSERVE_TYPE_EXHIBITION, "rotunda"},
};
constexpr Show BOUT_OF_PLAYERS = {MISSION_ARENA, OBSERVE_YARD_BOUTS, 0, {}};
struct ShownAs {
    const Show* show = nullptr;
};

CGame* FindShow(const CWorld& world, const Show& show) {
    const TArray<CGame*> games = world.GetGames();
    const auto found = std::ranges::find_if(
        games, [&](CGame* game) { return IsObservable(game) && game->GetState<ShownAs>().show == &show; });
    return found == games.end() ? nullptr : *found;
}

void OpenShow(CWorld& world, const Show& show) {
    constexpr float NEAR = 400;
    constexpr uint32_t RETURN_MS = 30'000;  // else there would be long times without a fight
    const Result<CGame*> opened = world.Open(*TravelDescribe(show.mission, true));
    if (!opened) return LogPrintf(LOG_ERROR, "There is no show: %s", opened.Error());
    CGame& game = **opened;
    game.GetState<ShownAs>().show = &show;
    if (show.category == OBSERVE_GUILD_MATCHES) game.GetState<DepartureRated>();
    CTravel::KeepOpen(game, true);
    if (show.folkAt.empty()) return;
    const AgentPoint spot = GameGetPoint(game.GetPlace().GetSpot(show.folkAt));
    for (const EFolk folk : {FOLK_CAPTAIN, FOLK_GUARD, FOLK_GUARD})
        FoeAdd(game, {.folk = folk,
                      .home = game.FindPointNear(spot, NEAR),
                      .teamToken = TEAM_PLAYERS,
                      .returnMs = RETURN_MS});
}

MissionMsgObservedTeam DescribeTeam(uint32_t colorId, const CodedWords& name, const GuildRecord* guild) {
    MissionMsgObservedTeam team = {.colorId = colorId, .name = name};
    if (!guild) return team;
    team.flags = team.HAS_TABARD;
    team.tabard = guild->tabard;
    return team;
}

MissionMsgObservable Describe(CGame& game) {
    const bool isArena = game.desc.IsBout();
    const Show* show = game.GetState<ShownAs>().show;
    if (!show) show = isArena ? &BOUT_OF_PLAYERS : &SHOWS[2];
    const auto minutes = static_cast<uint16_t>(game.FindState<CMatch>()->GetElapsedMs() / 60'000);
    MissionMsgObservable listed = {game.id, game.desc.mission, minutes, show->category, show->matchType, 0,
                                   {}};
    const uint32_t colors[] = {isArena ? TeamGetColor(TEAM_PLAYERS) : 0, TeamGetColor(TEAM_RIVALS)};
    const CGuildBook& guilds = game.world.server.FindRules<CGuilds>()->book;
    // The guilds' heads may still be on their way. The prepared guild has a player at its head, who doesn't
    // come.
    if (show == &SHOWS[0] && guilds.GetAll().size() > 2)
        for (const auto& [id, guild] : guilds.GetAll())
            if (listed.teams.Count() < 2 && guild.name.View() != GUILD_PREPARED)
                listed.teams.Add(DescribeTeam(colors[listed.teams.Count()],
                                              Words(TEXT_ID_LITERAL, std::u16string_view(guild.name)),
                                              &guild));
    for (const CParty& party : PartyGetAll(game)) {
        if (listed.teams.Count() == (isArena ? 2 : 1)) break;
        const std::u16string_view name = party.namesake.info.name;
        listed.teams.Add(
            DescribeTeam(isArena ? TeamGetColor(party.GetLeader().teamToken) : 0,
                         party.GetSize() > 1 ? Words(TEXT_FEAT_PARTY, name) : Words(TEXT_ID_LITERAL, name),
                         guilds.FindOf(party.namesake.account)));
    }
    // Whom a party has challenged may be on the way.
    if (game.FindState<DepartureDuel>()) return listed;
    if (listed.teams.IsEmpty())
        listed.teams.Add(DescribeTeam(colors[0], Words(TEXT_ID_LITERAL, MATCH_CAPTAIN), nullptr));
    if (isArena && listed.teams.Count() < 2)
        listed.teams.Add(
            DescribeTeam(TeamGetColor(TEAM_MONSTERS), Words(FolkGetData(FOLK_WARDEN).name), nullptr));
    return listed;
}

CPlayer* FindObserver(CGamePlayer& connection) {
    CPlayer* player = PlayerOfConnection(connection);
    return player && player->HasEntered() && !player->GetActor() ? player : nullptr;
}

constexpr uint32_t LOOK_MS = 6000;
struct Watching {
    bool isAutomatic = true;  // until he says otherwise
    uint32_t nextMs = 0;
    AgentId followed = 0;
};

// Where most blows fall, or else somebody who is still on his feet.
AgentId FindThickest(const CGame& game) {
    std::map<AgentId, uint32_t> attackers;
    for (const CActor* actor : game.GetActors()) {
        if (!actor->IsCharacter() || actor->isDead || actor->teamToken == CHAR_TEAM_TOWNSFOLK) continue;
        attackers.try_emplace(actor->agent, 0);
        if (const AgentId foe = CombatGetFoe(*actor)) ++attackers[foe];
    }
    const auto most = std::ranges::max_element(attackers, {}, [](const auto& each) { return each.second; });
    return most == attackers.end() ? 0 : most->first;
}

// Where the score has a team, its party's list belongs, too: the first to be followed has the left one.
AgentId FindFirst(const CGame& game) {
    const CActor* first = nullptr;
    const auto getRank = [](const CActor& actor) {
        return std::pair(actor.player != nullptr, actor.teamToken == TEAM_PLAYERS);
    };
    for (const CActor* actor : game.GetActors())
        if (actor->IsCharacter() && (!first || getRank(*actor) > getRank(*first))) first = actor;
    return first ? first->agent : 0;
}

void Follow(CPlayer& observer, const CActor* actor) {
    if (actor) MsgConnSend(observer, CharMsgObserveAgent{actor->agent, true});
}

}  // namespace

CGame* ObservingFindGuildMatch(const CWorld& world) { return FindShow(world, SHOWS[0]); }

CObserving::CObserving(CGameServer& server) : CWorldRules(server) {
    server.GetChannel().Register(
        MsgHandlers<&CObserving::OnRefresh, &CObserving::OnObserve, &CObserving::OnChooseAgent,
                    &CObserving::OnChoosePlayer, &CObserving::OnAutomatic>(),
        *this);
}

// An observer gets no character, whose coming would open his game view.
void CObserving::OnPlayerEnter(CPlayer& player) {
    if (player.GetActor()) return;
    const AgentId followed = FindFirst(player.game);
    if (followed) player.GetState<Watching>() = {true, player.game.GetTime() + LOOK_MS, followed};
    MsgConnSend(player, CharMsgObserveAgent{followed, false});
    MsgConnSend(player, CharMsgRestart{});
    m_world.server.FindRules<CParties>()->DescribeAll(player);
    player.game.FindState<CMatch>()->DescribeFolk(player);
    MsgConnSend(player, PartyMsgListComplete{});
}

void CObserving::OnGameTick(CGame& game) {
    if (game.desc.isOutpost) return;
    for (CPlayer* player : game.GetPlayers()) {
        if (!player->HasEntered() || player->GetActor()) continue;
        Watching& watching = player->GetState<Watching>();
        if (!watching.isAutomatic || game.GetTime() < watching.nextMs) continue;
        watching.nextMs = game.GetTime() + LOOK_MS;
        const AgentId next = watching.followed ? FindThickest(game) : FindFirst(game);
        if (!next || std::exchange(watching.followed, next) == next) continue;
        MsgConnSend(*player, CharMsgObserveAgent{next, false});
    }
}

void CObserving::OnAutomatic(CGamePlayer& connection, const CharMsgObserveAutomatic& message) {
    if (CPlayer* observer = FindObserver(connection)) observer->GetState<Watching>() = {message.isOn};
}

void CObserving::OnRefresh(CGamePlayer& connection, const MissionMsgObserveRefresh&) {
    for (const Show& show : SHOWS)
        if (!FindShow(m_world, show)) OpenShow(m_world, show);
    for (CGame* game : m_world.GetGames())
        if (IsObservable(game)) MsgConnSend(connection, Describe(*game));
    MsgConnSend(connection, MissionMsgObservablesEnd{});
}

// Nobody walks out of a fight to watch another.
void CObserving::OnObserve(CGamePlayer& connection, const MissionMsgObserve& message) {
    CPlayer* player = PlayerOfConnection(connection);
    if (!player || !player->HasEntered() || (player->GetActor() && !player->game.desc.isOutpost)) return;
    CGame* game = m_world.FindGame(message.key);
    if (IsObservable(game) && m_world.server.FindRules<CTravel>()->SendToObserve(*player, *game)) {
        if (player->GetActor()) m_world.server.FindRules<CParties>()->KeepPlace(*player);
        return;
    }
    MsgConnSend(*player, MissionMsgMessageBox{Words(TEXT_MATCH_GONE)});
    OnRefresh(connection, {});
}

void CObserving::OnChooseAgent(CGamePlayer& connection, const CharMsgObserveChooseAgent& message) {
    if (CPlayer* observer = FindObserver(connection))
        Follow(*observer, observer->game.FindActor(message.agent));
}

void CObserving::OnChoosePlayer(CGamePlayer& connection, const CharMsgObserveChoosePlayer& message) {
    CPlayer* observer = FindObserver(connection);
    const CPlayer* chosen = observer ? observer->game.FindPlayer(message.player) : nullptr;
    if (chosen) Follow(*observer, chosen->GetActor());
}
