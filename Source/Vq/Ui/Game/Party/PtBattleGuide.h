// The window in which a party's leader chooses a battle, in the halls of guilds and of duellists. Closing it
// cancels the choice, and is his only way out. On the interactive thread.
//
//     panels.dialogs[DLG_PARTY_BATTLE] = &PtBattleGuideProc;
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Protocol/PartyMsg.h"

extern const TFrameProc<> PtBattleGuideProc;

// As its list names it. Not for those of a tournament.
CodedView PtBattleGetTitle(const PartyBattle& battle);
