// The game's window: frame, title bar, close and pin buttons, and size grip. Use it as a class's base, or put
// it on top of an existing frame. The frame engine moves, resizes and closes it. On the interactive thread.
//
//     static FrameRecipe Base() { return UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE | UI_CTL_DLG_CLOSE); }
//     FrameSetTitle(m_frame, TextEncodeId(TEXT_FRIENDS));
//
//     FrameAddClass(Create(ASK, UiCtlDlgMsgProc(question), DLG_MSG_STYLE_YES_NO), UiCtlDlgProc());
#pragma once

#include "Engine/Controls/Ctl.h"

extern const TFrameProc<> UiCtlDlgProc;
// The message box of DlgMsg.h with the game's buttons and scroll bar. Add UiCtlDlgProc for its window.
extern const TFrameProc<CodedString> UiCtlDlgMsgProc;

// Class flags
constexpr uint32_t UI_CTL_DLG_CLOSE = 0x1;  // a close button; Escape and the gamepad's cancel close it too
constexpr uint32_t UI_CTL_DLG_NO_CLOSE_KEYS = 0x2;
constexpr uint32_t UI_CTL_DLG_NO_PLACE_BROADCAST = 0x4;
constexpr uint32_t UI_CTL_DLG_SIZE_X = 0x8;  // either of the two adds a title bar
constexpr uint32_t UI_CTL_DLG_SIZE_Y = 0x10;
constexpr uint32_t UI_CTL_DLG_NO_MARGIN = 0x20;
constexpr uint32_t UI_CTL_DLG_TITLE = 0x40;
constexpr uint32_t UI_CTL_DLG_FAINT = 0x80;  // only without a title bar
constexpr uint32_t UI_CTL_DLG_PIN = 0x100;   // a pinned window takes no close keys
constexpr uint32_t UI_CTL_DLG_FILL_SCREEN = 0x200;

// The player has moved, resized or pinned the window.
inline constexpr TFrameMsg<FrameId> UI_MSG_DIALOG_PLACED;

// ARGB colour that fills a resizable window instead of its texture, unless the colour is transparent.
inline constexpr TFrameMsg<uint32_t> UI_CTL_DLG_MSG_SET_TINT;
inline void UiCtlDlgSetTint(FrameId window, uint32_t color) {
    FrameSendMsg(window, UI_CTL_DLG_MSG_SET_TINT, color);
}

bool UiCtlDlgIsPinned(FrameId window);
// For windows of other classes: registers or drops the keys that close the window, by the player's
// preference.
void UiCtlBtnSetCloseButton(FrameId window, bool hasCloseButton, bool allowsKeys);
