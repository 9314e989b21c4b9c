// A bar of icons for the effects on an agent, or for those that he keeps up on others. Icons are sorted by
// kind, and the bar grows away from the nearest corner of the screen. It takes GM_MSG_SET_AGENT. On the
// interactive thread.
//
//     FrameSendMsg(Create(UPKEEP, GmEffectProc(), GM_EFFECT_STYLE_UPKEEP), GM_MSG_SET_AGENT, hero);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmEffectProc;

constexpr uint32_t GM_EFFECT_STYLE_FILL = 0x1000;  // asks for all the room there is, not only for its icons
constexpr uint32_t GM_EFFECT_STYLE_UPKEEP = 0x2000;
constexpr uint32_t GM_EFFECT_STYLE_COMPACT = 0x4000;  // inside a window: smaller texts, and a modest pop-in

inline constexpr TFrameMsg<float> GM_EFFECT_MSG_SET_ICON_SIZE;  // in place of GM_EFFECT_ICON_SIZE

// The skills that have hurt the player lately, with their number of hits.
extern const TFrameProc<> GmDmgMonitorProc;
