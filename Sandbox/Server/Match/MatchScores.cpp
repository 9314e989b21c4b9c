#include "Sandbox/Server/Match/MatchScores.h"

#include "Sandbox/Server/Match/Assets.h"
#include "Sandbox/Server/Social/Party.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Protocol/MissionPlayMsg.h"

namespace {

constexpr uint32_t SLICE_TICKS = 2000 / GAME_TICK_MS, HOLD_TICKS = 5 * SLICE_TICKS;
constexpr uint32_t SCORE_MAX = 255, POINTS_PER_HOLD = 2, POINTS_PER_FALL = 5;
constexpr float KEPT_PER_SLICE = 0.7f;  // of the damage and healing of the slices before
constexpr uint32_t WHITE = 0xFFFFFFFF;
constexpr uint8_t ICON_BANNER = 0, ICON_HOURGLASS = 16;
// Three stand in this order: 1, 0, 2.
enum : uint8_t { BOX_HOLDER, BOX_OWN, BOX_RIVAL };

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

uint32_t CMatchScores::GetRival() const {
    const uint32_t color = TeamGetColor(TEAM_RIVALS);
    return m_teams.contains(color) ? color : TeamGetColor(TEAM_MONSTERS);
}

void CMatchScores::AddPoints(uint32_t token, uint32_t points) {
    const auto team = m_teams.find(TeamGetColor(token));
    if (team == m_teams.end()) return;
    team->second.points += points;
    TellPoints(m_game);
    const uint32_t ownColor = TeamGetColor(TEAM_PLAYERS), own = GetPoints(ownColor),
                   rivals = GetPoints(GetRival());
    const uint32_t leader = own > rivals ? ownColor : own < rivals ? GetRival() : 0;
    if (std::exchange(m_leader, leader) != leader) TellLead(m_game);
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
        // One that came late had nothing before.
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
    if (std::exchange(m_holder, holder) == holder || !HasBoxes()) return;
    if (!holder) return MsgConnSend(m_game, MissionMsgScoreStop{BOX_HOLDER, m_heldMs});
    if (std::exchange(m_lastHolder, holder) == holder)
        return MsgConnSend(m_game, MissionMsgScoreResume{BOX_HOLDER, m_heldMs});
    m_heldMs = 0;
    TellHolder(m_game);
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
    if (HasBoxes() && !m_isOver) TellHolder(player);
    if (m_leader) TellLead(player);
}

uint32_t CMatchScores::GetLeader() const {
    const auto team = m_teams.find(m_leader);
    return team == m_teams.end() ? 0 : team->second.token;
}

void CMatchScores::End() {
    m_isOver = true;
    m_leader = 0;
    if (!HasBoxes()) return;
    MsgConnSend(m_game, MissionMsgScoreRemove{BOX_HOLDER});
    for (CPlayer* player : m_game.GetPlayers())
        if (player->GetActor())
            for (const uint8_t box : {BOX_OWN, BOX_RIVAL}) MsgConnSend(*player, MissionMsgScoreRemove{box});
    TellLead(m_game);
}

void CMatchScores::TellWinner(uint32_t winner) {
    m_leader = TeamGetColor(winner);
    TellPoints(m_game);
    TellLead(m_game);
}

void CMatchScores::TellPoints(IMsgConn& to) const {
    if (!HasBoxes()) return;
    const auto tell = [&](uint8_t box, uint32_t color) {
        MsgConnSend(to, MissionMsgScoreSet{
                            .box = box,
                            .flags = SCORE_FLAG_LARGE,
                            .limitMs = 0,
                            .label = Words(ConstColorGetAgentColorB(color)),
                            .labelColor = ConstColorGetAgentColorC(color),
                            .value = Words(TEXT_MATCH_COUNT, GetPoints(color)),
                            .valueColor = WHITE,
                            .icon = ICON_BANNER,
                            .iconColorId = color,
                        });
    };
    tell(BOX_OWN, TeamGetColor(TEAM_PLAYERS));
    tell(BOX_RIVAL, GetRival());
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

void CMatchScores::TellLead(IMsgConn& to) const {
    if (!HasBoxes()) return;
    CharMsgScoreSummary summary = {{TeamGetColor(TEAM_PLAYERS), GetRival()}, 0, {}};
    for (size_t side = 0; side < summary.texts.size(); ++side) {
        const uint32_t color = summary.colorIds[side];
        const CodedWords name = Words(ConstColorGetAgentColorB(color));
        summary.texts[side] =
            color == m_leader ? Words(m_isOver ? TEXT_MATCH_WINS : TEXT_MATCH_LEADS, name) : name;
    }
    MsgConnSend(to, summary);
}
