// The minions and spirits of the player's party: as a floating dialog, and as groups for other lists. On the
// interactive thread.
#pragma once

#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

extern const TFrameProc<> PtMinionRosterProc;
inline constexpr GmDialog<> DLG_PARTY_MINIONS({
    .name = u"PartyMinions",
    .title = TEXT_DLG_MINIONS,
    .place = {354, 196, 204, 0, FRAME_FORM_RIGHT | FRAME_FORM_TOP, {200, 50}},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_HUD,
    .key = CONST_KEY_PANEL_MINIONS,
    .pref = PREF_WINDOW_PARTY_MINIONS,
});

constexpr uint32_t PT_MINION_GROUPS = 2;
// Adds the groups with the codes 0 and 1.
void PtAddMinionGroups(uint32_t party, TArray<GmCtlGroup>& groups);
