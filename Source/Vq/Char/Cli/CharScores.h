// The history of the teams' scores in a match, for its chart. It is kept until the next match replaces it.
#pragma once

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"

class CCharScores {
public:
    void Listen(CMsgChannel& channel);
    void Reset() { m_gathered.Clear(); }

    // The oldest slice comes first. Empty for a team that doesn't play.
    std::span<const CharScoreSlice> GetHistory(uint32_t team) const;

private:
    void OnValues(const CharMsgScoreValues& message);
    void OnHistory(const CharMsgScoreHistory& message);
    void OnSlice(const CharMsgScoreSlice& message);

    bool Distribute(uint32_t teamMask, uint32_t firstSlice, uint32_t sliceCount, bool replaces);

    std::array<TArray<CharScoreSlice>, CHAR_SCORE_TEAMS> m_teams;
    uint32_t m_sliceCount = 0;
    TArray<uint32_t> m_gathered;
};
