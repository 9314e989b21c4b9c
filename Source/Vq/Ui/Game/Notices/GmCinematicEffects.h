// What a cinematic shows over the game view: the letterbox, a cover that fades, captions, and the button that
// skips it. It follows the broadcasts of UiMsgCinematic.h. On the interactive thread.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/FrameRecipe.h"

// The parameter says whether the screen stays black until a cinematic uncovers it.
extern const TFrameProc<bool> GmCinematicEffectsProc;
// A frame filled with one colour (ARGB), for its owner to fade.
extern const TFrameProc<uint32_t> GmOverlayProc;

// The height of each black bar. The picture between them is about 1.85 : 1.
float GmCinematicGetBarHeight(Coord2f screen);
