// The minions and spirits of the player's party: as a floating dialog, and as groups for other lists. On the
// interactive thread.
#pragma once

#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"

extern const TFrameProc<> PtMinionRosterProc;

constexpr uint32_t PT_MINION_GROUPS = 2;
// Adds the groups with the codes 0 and 1.
void PtAddMinionGroups(uint32_t party, TArray<GmCtlGroup>& groups);
