#include "Sandbox/Server/Match/Observing.h"

#include "Sandbox/Server/Char/Folk.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Match/Assets.h"
#include "Sandbox/Server/Match/Matches.h"
#include "Sandbox/Server/Social/Party.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharTalkMsg.h"

namespace {

bool IsObservable(const CGame* game) {
    const CMatch* match = game ? game->FindState<CMatch>() : nullptr;
    return match && !match->IsOver();
}

MissionMsgObservable Describe(CGame& game) {
    const auto minutes = static_cast<uint16_t>(game.FindState<CMatch>()->GetElapsedMs() / 60'000);
    MissionMsgObservable listed = {game.id, game.desc.mission, minutes, 0, 0, 0, {}};
    const bool isArena = game.desc.mission == MISSION_ARENA;
    for (const CParty& party : PartyGetAll(game))
        if (listed.teams.Count() < 2)
            listed.teams.Add({.colorId = isArena ? TeamGetColor(party.GetLeader().teamToken) : 0,
                              .name = Words(TEXT_FEAT_PARTY, party.GetLeader().GetName())});
    if (listed.teams.IsEmpty()) listed.teams.Add({.name = Words(TEXT_MATCH_WATCH)});
    if (isArena && listed.teams.Count() < 2) listed.teams.Add({.name = Words(TEXT_MATCH_WARDENS)});
    return listed;
}

void OpenShow(CWorld& world) {
    const Result<CGame*> opened = world.Open(*TravelDescribe(MISSION_ARENA, true));
    if (!opened) return LogPrintf(LOG_ERROR, "There is no show: %s", opened.Error());
    CGame& show = **opened;
    CTravel::KeepOpen(show, true);
    FolkAdd(show, FOLK_CAPTAIN, show.GetPlace().start, TEAM_PLAYERS);
}

CPlayer* FindObserver(CGamePlayer& connection) {
    CPlayer* player = PlayerOfConnection(connection);
    return player && player->HasEntered() && !player->GetActor() ? player : nullptr;
}

struct Watching {
    bool isAutomatic = true;  // until he says otherwise
    uint32_t nextMs = 0;
    AgentId followed = 0;
};

// Where most blows fall.
AgentId FindThickest(const CGame& game) {
    std::map<AgentId, uint32_t> attackers;
    for (const CActor* actor : game.GetActors())
        if (const AgentId foe = actor->IsCharacter() ? CombatGetFoe(*actor) : 0) ++attackers[foe];
    const auto most = std::ranges::max_element(attackers, {}, [](const auto& each) { return each.second; });
    return most == attackers.end() ? 0 : most->first;
}

void Follow(CPlayer& observer, const CActor* actor) {
    if (actor) MsgConnSend(observer, CharMsgObserveAgent{actor->agent, true});
}

}  // namespace

CObserving::CObserving(CGameServer& server) : CWorldRules(server) {
    server.GetChannel().Register(
        MsgHandlers<&CObserving::OnRefresh, &CObserving::OnObserve, &CObserving::OnChooseAgent,
                    &CObserving::OnChoosePlayer, &CObserving::OnAutomatic>(),
        *this);
}

void CObserving::OnPlayerEnter(CPlayer& player) {
    if (player.GetActor()) return;
    AgentId followed = 0;
    for (const CActor* actor : player.game.GetActors())
        if (actor->player || (actor->IsCharacter() && !followed)) followed = actor->agent;
    MsgConnSend(player, CharMsgObserveAgent{followed, false});
    // He gets no character, whose coming would open his game view.
    MsgConnSend(player, CharMsgRestart{});
}

void CObserving::OnGameTick(CGame& game) {
    constexpr uint32_t LOOK_MS = 6000;
    if (game.desc.isOutpost) return;
    for (CPlayer* player : game.GetPlayers()) {
        if (!player->HasEntered() || player->GetActor()) continue;
        Watching& watching = player->GetState<Watching>();
        if (!watching.isAutomatic || game.GetTime() < watching.nextMs) continue;
        watching.nextMs = game.GetTime() + LOOK_MS;
        const AgentId thickest = FindThickest(game);
        if (!thickest || std::exchange(watching.followed, thickest) == thickest) continue;
        MsgConnSend(*player, CharMsgObserveAgent{thickest, false});
    }
}

void CObserving::OnAutomatic(CGamePlayer& connection, const CharMsgObserveAutomatic& message) {
    if (CPlayer* observer = FindObserver(connection)) observer->GetState<Watching>() = {message.isOn};
}

void CObserving::OnRefresh(CGamePlayer& connection, const MissionMsgObserveRefresh&) {
    if (std::ranges::none_of(m_world.GetGames(), IsObservable)) OpenShow(m_world);
    for (CGame* game : m_world.GetGames())
        if (IsObservable(game)) MsgConnSend(connection, Describe(*game));
    MsgConnSend(connection, MissionMsgObservablesEnd{});
}

// Nobody walks out of a fight to watch another.
void CObserving::OnObserve(CGamePlayer& connection, const MissionMsgObserve& message) {
    CPlayer* player = PlayerOfConnection(connection);
    if (!player || !player->HasEntered() || (player->GetActor() && !player->game.desc.isOutpost)) return;
    CGame* game = m_world.FindGame(message.key);
    if (!IsObservable(game) || !m_world.server.FindRules<CTravel>()->SendToObserve(*player, *game))
        MsgConnSend(*player, MissionMsgMessageBox{Words(TEXT_MATCH_GONE)});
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
