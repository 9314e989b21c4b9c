// The window in which a party's leader chooses a battle, in halls of guilds and of duellists. While he does,
// it is his only way out: closing it cancels. On the interactive thread.
//
//     panels.dialogs[DLG_PARTY_BATTLE] = &PtBattleGuideProc;
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> PtBattleGuideProc;
