// The edit box of the game's panels. When the player has finished, it drops the focus, so that his keys walk
// again. Takes the messages of CtlEdit.h.
//
//     Create(NOTE, GmCtlEditProc().WithFlags(GM_CTL_EDIT_KEEP_ON_ENTER));
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmCtlEditProc;
// Class flags
constexpr uint32_t GM_CTL_EDIT_KEEP_ON_ENTER = 0x1, GM_CTL_EDIT_KEEP_ON_ESCAPE = 0x2,
                   GM_CTL_EDIT_KEEP_ON_TAB = 0x4;
