// In the touch layout, a window over the whole screen with one of the panels that otherwise float. On the
// interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

// The page must be one that GmPanelsHas.
extern const TFrameProc<EMobilePage> GmMobileMenuProc;
