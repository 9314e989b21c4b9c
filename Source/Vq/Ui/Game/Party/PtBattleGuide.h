// The window in which a party's leader chooses a battle, in the halls of guilds and of duellists. Closing it
// cancels the choice, and is his only way out. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

extern const TFrameProc<> PtBattleGuideProc;
inline constexpr GmDialog<> DLG_PARTY_BATTLE({
    .name = u"PartyBattle",
    .place = {.width = 440, .height = 480},
    .pref = PREF_WINDOW_PARTY_BATTLE,
});
