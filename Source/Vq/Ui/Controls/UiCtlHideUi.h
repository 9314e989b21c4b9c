// A check box (CtlBtn.h). While it is checked, the interface and the cursor are hidden after some seconds
// without input; any input shows them again. Only one exists: a new one destroys the last. On the interactive
// thread.
//
//     CtlBtnSetChecked(Create(HIDE, UiCtlHideUiProc()), PrefGetFlag(PREF_FLAG_AUTO_HIDE_UI));
#pragma once

#include "Vq/Ui/Controls/UiCtlBtn.h"

extern const TFrameProc<> UiCtlHideUiProc;
