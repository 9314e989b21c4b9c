// Which teams have a history of scores (CharCliScoreGetHistory), and how a match stands. On the interactive
// thread.
//
//     const bool hasChart = !CharCliScoreGetTeams().IsEmpty();
#pragma once

#include "Base/Rtl/Array.h"

// By their colour, the lowest first. Team 0 never has one.
TArray<uint32_t> CharCliScoreGetTeams();
// Has UI_MSG_SCORE_SUMMARY sent again, if this game has had one.
void CharCliScoreAnnounceSummary();
