#include "Sandbox/Server/Match/Observing.h"

#include "Sandbox/Server/Char/Folk.h"
#include "Sandbox/Server/Match/Assets.h"
#include "Sandbox/Server/Match/Matches.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharTalkMsg.h"

namespace {

bool IsObservable(const CGame* game) {
    const CMatch* match = game ? game->FindState<CMatch>() : nullptr;
    return match && !match->IsOver();
}

MissionMsgObservable Describe(const CGame& game) {
    const auto minutes = static_cast<uint16_t>(game.FindState<CMatch>()->GetElapsedMs() / 60'000);
    MissionMsgObservable listed = {game.id, game.desc.mission, minutes, 0, 0, 0, {}};
    const TArray<CPlayer*> players = game.GetPlayers();
    const auto leader = std::ranges::find_if(players, &CPlayer::GetActor);
    listed.teams.Add({.name = leader != players.end() ? Words(TEXT_FEAT_PARTY, (*leader)->GetName())
                                                      : Words(TEXT_MATCH_WATCH)});
    if (game.desc.mission == MISSION_ARENA) listed.teams.Add({.name = Words(TEXT_MATCH_WARDENS)});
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

void Follow(CPlayer& observer, const CActor* actor) {
    if (actor) MsgConnSend(observer, CharMsgObserveAgent{actor->agent, true});
}

}  // namespace

CObserving::CObserving(CGameServer& server) : CWorldRules(server) {
    server.GetChannel().Register(MsgHandlers<&CObserving::OnRefresh, &CObserving::OnObserve,
                                             &CObserving::OnChooseAgent, &CObserving::OnChoosePlayer>(),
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

void CObserving::OnRefresh(CGamePlayer& connection, const MissionMsgObserveRefresh&) {
    if (std::ranges::none_of(m_world.GetGames(), IsObservable)) OpenShow(m_world);
    for (const CGame* game : m_world.GetGames())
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
