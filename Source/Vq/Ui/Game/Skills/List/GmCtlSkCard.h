// A skill's card: its icon, name, costs and description at its user's rank. The skill can be dragged off the
// card (see GmSkListEntry.h). On the interactive thread.
//
//     FrameSendMsg(Create(CARD, GmCtlSkCardProc()), GM_CTL_SKILL_CARD_MSG_SET_ENTRY, {skill});
#pragma once

#include "Vq/Ui/Game/Skills/List/GmSkListEntry.h"

extern const TFrameProc<> GmCtlSkCardProc;
inline constexpr TFrameMsg<AgentId> GM_CTL_SKILL_CARD_MSG_SET_USER;
inline constexpr TFrameMsg<GmSkListEntry> GM_CTL_SKILL_CARD_MSG_SET_ENTRY;  // zeros for no skill
