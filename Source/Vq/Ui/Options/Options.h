// The options window, and two windows for developers. Every setting acts at once, and is stored. On the
// interactive thread.
//
//     FrameAddClass(Create(OPTIONS, OptionsWindowProc(), FRAME_STYLE_POPUP, u"Options"), UiCtlDlgProc());
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// UiScreens.h has its styles. Add UiCtlDlgProc for its window.
extern const TFrameProc<> OptionsWindowProc;

// Tunes how sounds fade with distance, and each category's volume. Nothing is stored.
extern const TFrameProc<> DlgDevSoundProc;
// Shows all text styles, and the colour names of markup.
extern const TFrameProc<> DlgDevTextProc;
