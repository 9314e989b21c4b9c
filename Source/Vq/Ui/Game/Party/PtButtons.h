// The buttons of the party's windows. Each follows the party by itself, is disabled or hides while it can do
// nothing, and does what its caption says. On the interactive thread.
//
//     Create(REMOVE, PtPartyButtonProc(PT_BUTTON_REMOVE), FRAME_STYLE_MEASURED);
//     FrameSendMsg(Child(REMOVE), PT_BUTTON_MSG_SET_MEMBER, selection);
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"

enum EPtButton : uint8_t { PT_BUTTON_REMOVE, PT_BUTTON_LEAVE, PT_BUTTON_SEARCH };
extern const TFrameProc<EPtButton> PtPartyButtonProc;
inline constexpr TFrameMsg<GmPartyMember> PT_BUTTON_MSG_SET_MEMBER{110};  // whom it removes

// How hard the next mission is. It is hidden from players who have no choice.
extern const TFrameProc<> PtModeBarProc;

// Side by side along the bottom, where lower ones would cost a small screen its members. One that is hidden
// or missing leaves the other in the middle.
void PtPlacePair(CFrameMargins& margins, FrameId left, FrameId right);
