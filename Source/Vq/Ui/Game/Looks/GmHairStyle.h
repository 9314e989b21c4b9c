// The stylist's window, in which the player gives his character another face, hair, skin, size or sex. It
// asks before it sends the change. On the interactive thread.
//
//     panels.dialogs[DLG_HAIR_STYLE] = &GmHairStyleProc;
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> GmHairStyleProc;
