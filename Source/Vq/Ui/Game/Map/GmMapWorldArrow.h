// The arrow at the player's position on the world map, above the places. It turns with the camera.
//
//     GmMapWorldArrowPlace(Child(ARROW), chart.ToLocal(player));
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmMapWorldArrowProc;
// Centres the arrow on the point.
void GmMapWorldArrowPlace(FrameId arrow, Coord2f point);
