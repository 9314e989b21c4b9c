// A bar of icons for what lies on an agent, or for what the agent keeps up on others. They are sorted by
// kind, and grow away from the nearest corner of the screen. It follows GM_MSG_SET_AGENT. On the interactive
// thread.
//
//     FrameSendMsg(Create(UPKEEP, GmEffectProc(), GM_EFFECT_STYLE_UPKEEP), GM_MSG_SET_AGENT, hero);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmEffectProc;

constexpr uint32_t GM_EFFECT_STYLE_FILL =
    0x1000;  // it wants all the room there is, not just that of its icons
constexpr uint32_t GM_EFFECT_STYLE_UPKEEP = 0x2000;
constexpr uint32_t GM_EFFECT_STYLE_COMPACT = 0x4000;  // inside a window: smaller texts, and a modest pop-in

// The largest that icons get, unless the bar is told another.
constexpr float GM_EFFECT_ICON_SIZE = 52;
inline constexpr TFrameMsg<float> GM_EFFECT_MSG_SET_ICON_SIZE{85};

// The skills that have hurt the player lately, and how often.
extern const TFrameProc<> GmDmgMonitorProc;
