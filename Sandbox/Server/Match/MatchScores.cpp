#include "Sandbox/Server/Match/MatchScores.h"

#include "Sandbox/Server/Match/Assets.h"
#include "Sandbox/Server/Social/Departures.h"
#include "Sandbox/Server/Social/Party.h"
#include "Sandbox/Server/Social/PartyView.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Protocol/MissionPlayMsg.h"

namespace {

constexpr uint32_t SLICE_TICKS = 2000 / GAME_TICK_MS, HOLD_TICKS = 5 * SLICE_TICKS;
constexpr uint32_t SCORE_MAX = 255, POINTS_PER_HOLD = 2, POINTS_PER_FALL = 5;
constexpr float KEPT_PER_SLICE = 0.7f;  // of the damage and healing of the slices before
constexpr uint32_t WHITE = 0xFFFFFFFF;
constexpr uint8_t ICON_HOURGLASS = 16, BOX_HOLDER = 0;

uint32_t ToScore(float value) { return static_cast<uint32_t>(std::min(value, float(SCORE_MAX))); }

}  // namespace

void CMatchScores::NoteTeams() {
    const uint32_t before = GetRival();
    for (const CActor* actor : m_game.GetActors())
        if (const uint32_t color = actor->IsCharacter() ? TeamGetColor(actor->teamToken) : 0)
            m_teams.try_emplace(color, Team{actor->teamToken});
    if (GetRival() != before) TellPoints(m_game);
}

uint32_t CMatchScores::GetTeamMask() const {
    uint32_t mask = 0;
    for (const auto& [color, team] : m_teams) mask |= 1u << color;
    return mask;
}

uint32_t CMatchScores::GetPoints(uint32_t color) const {
    const auto found = m_teams.find(color);
    return found == m_teams.end() ? 0 : found->second.points;
}

uint32_t CMatchScores::GetPointsOf(uint32_t token) const { return GetPoints(TeamGetColor(token)); }

uint32_t CMatchScores::GetRival() const {
    const uint32_t color = TeamGetColor(TEAM_RIVALS);
    const bool isRival = m_game.FindState<DepartureDuel>() || m_teams.contains(color);
    return isRival ? color : TeamGetColor(TEAM_MONSTERS);
}

void CMatchScores::AddPoints(uint32_t token, uint32_t points) {
    const auto team = m_teams.find(TeamGetColor(token));
    if (team == m_teams.end()) return;
    team->second.points += points;
    TellPoints(m_game);
}

void CMatchScores::CountFall(uint32_t winner) { AddPoints(winner, POINTS_PER_FALL); }

void CMatchScores::Tick(uint32_t holder) {
    FollowHolder(holder);
    if (++m_tick % SLICE_TICKS) return;
    NoteTeams();
    if (holder && m_tick % HOLD_TICKS == 0) AddPoints(holder, POINTS_PER_HOLD);
    EndSlice();
}

void CMatchScores::EndSlice() {
    std::map<uint32_t, HarmDeeds>& deeds = m_game.GetState<HarmTally>().byTeam;
    const auto follow = [](float& recent, float& counted, float now) {
        recent = KEPT_PER_SLICE * recent + now - std::exchange(counted, now);
        return ToScore(recent);
    };
    CharMsgScoreValues message;
    ++m_sliceCount;
    for (auto& [color, team] : m_teams) {
        const HarmDeeds& now = deeds[team.token];
        // A team that came late had nothing before.
        team.slices.SetCount(m_sliceCount);
        team.slices.Top() = {follow(team.recent.damage, team.counted.damage, now.damage),
                             follow(team.recent.healing, team.counted.healing, now.healing),
                             std::min(team.points, SCORE_MAX)};
        for (const uint32_t value : team.slices.Top()) message.values.Add(value);
    }
    MsgConnSend(m_game, message);
    MsgConnSend(m_game, CharMsgScoreSlice{m_sliceCount - 1, GetTeamMask()});
}

void CMatchScores::FollowHolder(uint32_t holder) {
    if (holder) m_heldMs += GAME_TICK_MS;
    if (std::exchange(m_holder, holder) == holder || !AreShown()) return;
    if (!holder) return ToObservers(MissionMsgScoreStop{BOX_HOLDER, m_heldMs});
    if (std::exchange(m_lastHolder, holder) == holder)
        return ToObservers(MissionMsgScoreResume{BOX_HOLDER, m_heldMs});
    m_heldMs = 0;
    PartyToObservers(m_game, [&](CPlayer& observer) { TellHolder(observer); });
}

void CMatchScores::ToObservers(const auto& message) const {
    PartyToObservers(m_game, [&](CPlayer& observer) { MsgConnSend(observer, message); });
}

// A client takes slices only after a history, though it may be empty.
void CMatchScores::Greet(CPlayer& player) const {
    CharMsgScoreValues message;
    const auto send = [&] { MsgConnSend(player, std::exchange(message, {})); };
    for (const auto& [color, team] : m_teams)
        for (const Slice& slice : team.slices)
            for (const uint32_t value : slice) {
                if (message.values.IsFull()) send();
                message.values.Add(value);
            }
    send();
    MsgConnSend(player, CharMsgScoreHistory{m_sliceCount, m_sliceCount ? GetTeamMask() : 0});
    TellPoints(player);
    // Players have a bar for it, and boxes would hide their foes.
    if (AreShown() && !m_isOver && !player.GetActor()) TellHolder(player);
}

uint32_t CMatchScores::GetLeader() const {
    const uint32_t own = GetPointsOf(TEAM_PLAYERS), rivals = GetPoints(GetRival());
    return own > rivals ? TEAM_PLAYERS : own < rivals ? m_teams.at(GetRival()).token : 0;
}

void CMatchScores::End(uint32_t winner) {
    m_isOver = true;
    m_winner = TeamGetColor(winner);
    if (AreShown()) ToObservers(MissionMsgScoreRemove{BOX_HOLDER});
    TellPoints(m_game);
}

void CMatchScores::TellPoints(IMsgConn& to) const {
    if (!AreShown()) return;
    CharMsgScoreSummary summary = {{TeamGetColor(TEAM_PLAYERS), GetRival()}, 0, {}};
    for (size_t side = 0; side < summary.texts.size(); ++side) {
        const uint32_t color = summary.colorIds[side];
        summary.texts[side] = Words(color == m_winner ? TEXT_MATCH_WINS : TEXT_MATCH_POINTS, GetPoints(color),
                                    Words(ConstColorGetAgentColorB(color)));
    }
    MsgConnSend(to, summary);
}

void CMatchScores::TellHolder(IMsgConn& to) const {
    MsgConnSend(to, MissionMsgScoreSet{
                        .box = BOX_HOLDER,
                        .flags = SCORE_FLAG_TIMER,
                        .limitMs = 0,
                        .label = Words(TEXT_MATCH_RING_HELD),
                        .labelColor = WHITE,
                        .value = {},
                        .valueColor = WHITE,
                        .icon = ICON_HOURGLASS,
                        .iconColorId = TeamGetColor(m_lastHolder),
                    });
    MsgConnSend(to, MissionMsgScoreStop{BOX_HOLDER, m_heldMs});
    if (m_holder) MsgConnSend(to, MissionMsgScoreResume{BOX_HOLDER, m_heldMs});
}
