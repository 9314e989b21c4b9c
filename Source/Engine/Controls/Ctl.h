// What all controls share. A control is a frame with the class of its kind. Each kind has one header, with
// its procedure, styles, messages, notifications and a function for each message:
//
//     const FrameId box = Create(REMEMBER, CtlBtnProc(caption), CTL_STYLE_FOCUSABLE | CTL_BTN_STYLE_CHECK);
//     CtlBtnSetChecked(box, true);
//     notify.On(REMEMBER, CTL_BTN_NOTIFY_CLICKED, [&] { Remember(CtlBtnIsChecked(box)); });
//
// A kind counts its styles from 0x2000, whatever the other kinds do. It draws a plain look by sending
// elements, text requests and questions to its own frame; a skin is a class above it that answers those and
// stops them. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/FrameText.h"

// A press or Tab gives it the keyboard.
constexpr uint32_t CTL_STYLE_FOCUSABLE = FRAME_STYLE_EX;

// The base of most controls: it has no background, and takes part in its dialog's Tab order.
extern const TFrameProc<> CtlDefProc;
// Tab goes round inside it. It hands the focus on to its first control, and its being enabled to all.
extern const TFrameProc<> CtlDefDlgProc;

// Has a text drawn: CTL_TEXTSEL_MSG_DRAW_TEXT and its like.
using CtlTextRequestMsg = TFrameMsg<FrameTextRequest>;
// The plain answer to one. A colour of 0 is that of the frame's style.
void CtlAddText(FrameId frame, const FrameTextRequest& request, uint32_t color);
constexpr uint32_t CTL_COLOR_DISABLED = 0xFF808080;

// For a change that makes the frame want another size, and its layers look different.
void CtlInvalidate(FrameId frame, uint32_t layerMask = FRAME_CONTENT_ALL);
constexpr uint32_t CTL_TEXT_LAYER = FrameContentMask(FRAME_CONTENT_TEXT);

// What a selecting frame list and its items say to each other. An item never selects itself.
inline constexpr TFrameMsg<> CTL_ITEM_MSG_DESELECT;
inline constexpr TFrameMsg<> CTL_ITEM_MSG_SELECT;
inline constexpr TFrameNotify<> CTL_ITEM_NOTIFY_UNSELECTABLE;  // it can't stay selected
inline constexpr TFrameNotify<> CTL_ITEM_NOTIFY_WANTS_SELECTION;
inline void CtlItemDeselect(FrameId item) { FrameSendMsg(item, CTL_ITEM_MSG_DESELECT); }
inline void CtlItemSelect(FrameId item) { FrameSendMsg(item, CTL_ITEM_MSG_SELECT); }

// The children as they are now, so that handlers may do anything while a caller walks them.
TArray<FrameId> CtlGetChildren(FrameId parent);
// In the child list.
FrameId CtlGetNextSibling(FrameId frame);
FrameId CtlGetPrevSibling(FrameId frame);
