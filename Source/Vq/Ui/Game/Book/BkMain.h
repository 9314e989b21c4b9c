// The window of an open book (GmPanels::book). It gets BOOK_MSG_OPEN, closes when the book goes, and has as
// its content one of BkKinds.h. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> BkMainProc;
