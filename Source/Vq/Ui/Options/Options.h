// The options window, and two windows for developers. Every setting acts at once, and is stored. On the
// interactive thread.
//
//     FrameAddClass(Create(OPTIONS, OptionsWindowProc(), FRAME_STYLE_POPUP, u"Options"), UiCtlDlgProc());
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// Its styles are in Vq/Ui/Screen/UiScreens.h. Its maker adds the window's frame and title.
extern const TFrameProc<> OptionsWindowProc;

// Tunes how sounds fade with distance, and how loud each category is. Nothing is stored.
extern const TFrameProc<> DlgDevSoundProc;
// Shows all text styles, and the colours that markup knows by name.
extern const TFrameProc<> DlgDevTextProc;
