// The arrow on the world map, above its places: it turns with the camera.
//
//     GmMapWorldArrowPlace(Child(ARROW), chart.ToLocal(player));
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmMapWorldArrowProc;
// Puts its middle there.
void GmMapWorldArrowPlace(FrameId arrow, Coord2f point);
