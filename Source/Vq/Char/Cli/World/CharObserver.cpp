#include "Vq/Char/Cli/World/CharObserver.h"

#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Char/Cli/CharContext.h"

static constexpr uint32_t RANKING_MS = 5000;

void CCharObserver::Listen(CMsgChannel& channel) {
    channel.Register(MsgHandlers<&CCharObserver::OnAgent, &CCharObserver::OnMarker>(), *this);
}

void CCharObserver::Reset() {
    m_teams.Clear();
    m_focusAgent = m_focusMarker = 0;
    m_timer.Cancel();
}

void CCharObserver::OnAgent(const CharMsgObserveAgent& message) {
    m_focusAgent = message.agent;
    m_focusMarker = 0;
    AvSetControlledAgent(message.agent);
    RankTeams();
    if (message.makesTarget) AvSetTarget(message.agent);
}

void CCharObserver::OnMarker(const CharMsgObserveMarker& message) {
    if (!m_chars.stores.maps.FindMarker(message.marker))
        return CharRefuse("The unknown marker %u can't be observed", message.marker);
    m_focusAgent = 0;
    m_focusMarker = message.marker;
    AvSetControlledMarker(message.marker);
    RankTeams();
    AvSetTarget(0);
}

void CCharObserver::RankTeams() {
    NoteTeams();
    const std::optional<Coord2f> focus = FindFocus();
    if (!focus) return;

    auto scored = m_teams;
    for (const AgentId agent : m_chars.liveAgents) {
        if (!AgentValidate(agent) || !CharFind(agent)->IsContestant()) continue;
        if (Team* team = scored.Find(AgentGetTeamToken(agent))) team->score += Weigh(agent, *focus);
    }
    TArray<Team> ranking(scored.GetAll());
    std::ranges::stable_sort(ranking, std::greater(), &Team::score);
    TArray<uint32_t> tokens;
    for (const Team& team : ranking) tokens.Add(team.token);

    AgentTimerSet(m_timer, AgentGetTime() + RANKING_MS);
    FrameBroadcastMsg(UI_MSG_OBSERVER_TEAMS, std::span<const uint32_t>(tokens));
}

void CCharObserver::NoteTeams() {
    for (const CharPlayer& player : m_chars.roster.GetPlayers())
        if (AgentValidate(player.agent) && AgentGetTeamToken(player.agent))
            m_teams.FindOrAdd(AgentGetTeamToken(player.agent));
}

std::optional<Coord2f> CCharObserver::FindFocus() const {
    if (AgentValidate(m_focusAgent)) return AgentGetPosition(m_focusAgent);
    const CharMarker* marker = m_focusMarker ? m_chars.stores.maps.FindMarker(m_focusMarker) : nullptr;
    return marker ? std::optional(marker->point.Xy()) : std::nullopt;
}

float CCharObserver::Weigh(AgentId agent, Coord2f focus) const {
    constexpr float WATCHED = 100, NEAR_DISTANCE = 1250, FAR_DISTANCE = 2000;
    if (agent == m_focusAgent || agent == AvGetManualTarget()) return WATCHED;
    const float distanceSq = MathLengthSq(AgentGetPosition(agent) - focus);
    if (distanceSq <= NEAR_DISTANCE * NEAR_DISTANCE) return 1;
    return distanceSq <= FAR_DISTANCE * FAR_DISTANCE ? 0.5f : 0.25f;
}
