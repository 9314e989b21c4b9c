#include "Vq/Char/Cli/CharScores.h"

#include <bit>

namespace {

constexpr uint32_t SLICES_MAX = 16 * 1024;
constexpr size_t GATHERED_MAX = size_t{SLICES_MAX} * CHAR_SCORES_TEAM * 8;

}  // namespace

void CCharScores::Listen(CMsgChannel& channel) {
    channel.Register(MsgHandlers<&CCharScores::OnValues, &CCharScores::OnHistory, &CCharScores::OnSlice>(),
                     *this);
}

std::span<const CharScoreSlice> CCharScores::GetHistory(uint32_t team) const {
    ASSERT(team < CHAR_SCORE_TEAMS);
    return m_teams[team];
}

void CCharScores::OnValues(const CharMsgScoreValues& message) {
    if (m_gathered.Count() >= GATHERED_MAX) return CharRefuse("Too many scores");
    m_gathered.Append(std::span(message.values));
}

void CCharScores::OnHistory(const CharMsgScoreHistory& message) {
    if (Distribute(message.teamMask, 0, message.sliceCount, true))
        FrameBroadcastMsg(UI_MSG_SCORE_HISTORY_RESET);
}

void CCharScores::OnSlice(const CharMsgScoreSlice& message) {
    if (Distribute(message.teamMask, message.slice, 1, false))
        FrameBroadcastMsg(UI_MSG_SCORE_HISTORY_SLICE, m_sliceCount);
}

// Clears the gathered values, even if they don't fit. Returns whether they did.
bool CCharScores::Distribute(uint32_t teamMask, uint32_t firstSlice, uint32_t sliceCount, bool replaces) {
    const TArray<uint32_t> values = std::exchange(m_gathered, {});
    if ((!replaces && firstSlice != m_sliceCount) || sliceCount > SLICES_MAX - firstSlice ||
        values.Count() !=
            size_t{sliceCount} * CHAR_SCORES_TEAM * static_cast<size_t>(std::popcount(teamMask))) {
        CharRefuse("%u scores don't make the slices from %u", values.Count(), firstSlice);
        return false;
    }
    if (replaces) m_teams = {};
    m_sliceCount = firstSlice + sliceCount;
    const uint32_t* next = values.data();
    for (uint32_t team = 0; team < CHAR_SCORE_TEAMS; ++team) {
        if (!(teamMask >> team & 1)) continue;
        m_teams[team].SetCount(m_sliceCount);
        for (CharScoreSlice& slice : std::span(m_teams[team]).subspan(firstSlice))
            for (uint32_t& score : slice) score = *next++;
    }
    return true;
}
