// The teams that have a score history (CharCliScoreGetHistory), and a match's current score. On the
// interactive thread.
//
//     const bool hasChart = !CharCliScoreGetTeams().IsEmpty();
#pragma once

#include "Base/Rtl/Array.h"

// Sorted by colour. Team 0 never has a history.
TArray<uint32_t> CharCliScoreGetTeams();
// Repeats the last UI_MSG_SCORE_SUMMARY of this game, if there was one.
void CharCliScoreAnnounceSummary();
