// The window of an open book (GmPanels::book). BOOK_MSG_OPEN shows a book, and the window closes when that is
// gone. Its content is one of the kinds in BkKinds.h. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> BkMainProc;
