// A check box (CtlBtn.h) that, while it is checked, hides the interface and the cursor when the player has
// done nothing for a while; any input brings them back. A new one destroys the one before. On the interactive
// thread.
//
//     CtlBtnSetChecked(Create(HIDE, UiCtlHideUiProc()), PrefGetFlag(PREF_FLAG_AUTO_HIDE_UI));
#pragma once

#include "Vq/Ui/Controls/UiCtlBtn.h"

extern const TFrameProc<> UiCtlHideUiProc;
