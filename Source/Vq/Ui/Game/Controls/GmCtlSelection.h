// The highlight behind a row of a list. The mouse goes through it. On the interactive thread.
//
//     FrameSetLayer(Create(HIGHLIGHT, GmCtlSelectionProc(), FRAME_STYLE_FILL_PARENT), -1);
//     FrameSendMsg(Child(HIGHLIGHT), GM_CTL_SELECTION_MSG_SET_HOVER, isOver);
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> GmCtlSelectionProc;
inline constexpr TFrameMsg<bool> GM_CTL_SELECTION_MSG_SET_HOVER;
inline constexpr TFrameMsg<bool> GM_CTL_SELECTION_MSG_SET_SELECTED;
