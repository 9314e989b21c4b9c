// Small signs of what lies on a character, and of the combo that is being struck on it. It follows
// GM_MSG_SET_AGENT. On the interactive thread.
#pragma once

#include "Vq/Ui/Game/Panels/GmPanels.h"

extern const TFrameProc<AgentId> GmAgentStatusDotProc;

// The bits of a character's status that only panels look at, besides ECharStatus.
constexpr uint32_t GM_STATUS_BLEEDING = 0x1, GM_STATUS_AILING = 0x2, GM_STATUS_MAIMED = 0x20;
constexpr uint32_t GM_STATUS_POISONED = 0x40, GM_STATUS_BLESSED = 0x80, GM_STATUS_WITHERING = 0x400;
constexpr uint32_t GM_STATUS_CURSED = 0x800, GM_STATUS_OFFICIAL = 0x8000'0000;
