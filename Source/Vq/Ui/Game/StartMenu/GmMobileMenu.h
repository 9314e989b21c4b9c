// The touch layout's menu: a window over the whole screen that holds one of the dialogs that otherwise float.
// On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

struct GmDialogBase;

// Without a dialog it holds the options.
extern const TFrameProc<const GmDialogBase*> GmMobileMenuProc;
