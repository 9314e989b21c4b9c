// What a cinematic lays over the game view: the letterbox, a cover that fades, captions, and the button that
// skips it. It follows UiMsgCinematic.h. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"

// From whether the screen is black until a cinematic uncovers it.
extern const TFrameProc<bool> GmCinematicEffectsProc;
// One colour (ARGB) over all of its frame, for its owner to fade.
extern const TFrameProc<uint32_t> GmOverlayProc;

// Of each of the two black bars. The picture between them comes near to 1.85 : 1.
float GmCinematicGetBarHeight(Coord2f screen);
