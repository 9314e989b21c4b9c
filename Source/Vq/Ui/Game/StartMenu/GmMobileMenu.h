// The touch layout's menu: a window over the whole screen that holds one of the dialogs that otherwise float.
// On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

extern const TFrameProc<EMobilePage> GmMobileMenuProc;
