// The root frame is a chain of small classes, each in a file of its own. This header is what they share.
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
// Classes to be put on top of UiRootProc.
extern const TFrameProc<> UiRootWindowProc;  // caption buttons, and a scale that suits the window
extern const TFrameProc<> UiRootMenuProc;    // the game menu and the options
extern const TFrameProc<> UiRootLinksProc;   // the question before a web page opens
extern const TFrameProc<> UiRootChatProc;    // the chat's log

extern const TFrameProc<> UiGameProc;

// Shows or hides the panels and the texts over characters. Each call that hides needs one that shows.
void IUiShow(bool show);
