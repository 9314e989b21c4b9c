// The buttons of the party's windows. Each follows the party by itself: it is disabled or hidden while it can
// do nothing, and does what its caption says. On the interactive thread.
//
//     Create(REMOVE, PtPartyButtonProc(PT_BUTTON_REMOVE), FRAME_STYLE_MEASURED);
//     FrameSendMsg(Child(REMOVE), PT_BUTTON_MSG_SET_MEMBER, selection);
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"

enum EPtButton : uint8_t { PT_BUTTON_REMOVE, PT_BUTTON_LEAVE, PT_BUTTON_SEARCH };
extern const TFrameProc<EPtButton> PtPartyButtonProc;
inline constexpr TFrameMsg<GmPartyMember> PT_BUTTON_MSG_SET_MEMBER;  // for PT_BUTTON_REMOVE

// Chooses between normal and hard mode. Hidden from players who have no choice.
extern const TFrameProc<> PtModeBarProc;

// Places those of the buttons that are shown, from the bottom up, each in the middle.
void PtPlaceButtons(CFrameMargins& margins, std::initializer_list<FrameId> buttons, FrameLength width = {});
