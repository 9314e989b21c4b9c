// The skill bar: an agent's eight slots, in the grid that suits its shape. A click uses a skill in a fight;
// elsewhere skills are dragged between slots, onto the bar and off it. On the interactive thread.
//
//     FrameSendMsg(Create(BAR, GmSkBarProc(), SKILL_BAR_STYLE_ONE_ROW), GM_SKILL_BAR_MSG_SET_AGENT, hero);
#pragma once

#include "Vq/Ui/Game/Skills/Bar/GmSkSlot.h"

// Also takes the first three styles of GmSkSlot.h, for the slots.
extern const TFrameProc<> GmSkBarProc;
constexpr uint32_t SKILL_BAR_STYLE_BACKGROUND = 0x8000;
constexpr uint32_t SKILL_BAR_STYLE_ONE_ROW = 0x1'0000;
inline constexpr TFrameMsg<FrameNothing, Coord2f> GM_SKILL_BAR_MSG_GET_ICON_SIZE;

// The styles of the bar in the game view, which depend on the map.
uint32_t GmSkBarGetHudStyles();
