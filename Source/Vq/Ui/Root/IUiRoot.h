// The root frame is a chain of small classes, each in a file of its own. This is what they share.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Screen/UiScreens.h"

enum EUiRootChild : uint32_t {
    ROOT_OPTIONS,
    ROOT_GAME_MENU,
    ROOT_GAME,
    ROOT_BTN_EXIT,
    ROOT_BTN_RESTORE,
    ROOT_BTN_MINIMIZE,
    ROOT_RATING,
    ROOT_LINK_FAILED,
    ROOT_LINK_QUESTION,
    ROOT_STORE_QUESTION,
};

extern const TFrameProc<> UiRootProc;
// These are put on top of it.
extern const TFrameProc<> UiRootWindowProc;  // the caption buttons, and the scale that suits the window
extern const TFrameProc<> UiRootMenuProc;    // the game menu and the options
extern const TFrameProc<> UiRootLinksProc;   // the question before a web page opens
extern const TFrameProc<> UiRootChatProc;    // the chat's log

extern const TFrameProc<> UiGameProc;

// Hides the panels and what floats over characters. Each hiding needs a showing of its own.
void IUiShow(bool show);
