// Shows what the horizon walk found. The models are made anew at each call; on the interactive thread.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Map/Vis/MapVis.h"

// A chart around the camera in a corner of the screen, with its own camera. Hidden blocks are dimmed, and
// hidden chunks once more. The colours are RGB 565, by tile id.
HGrModel MapVisDebugGetModel(const CMapVis& vis, std::span<const uint16_t> tileColors);
// The blocks near the camera as boxes, green where they are seen and red where not. It needs a camera.
HGrModel MapVisDebugGetGeometry(const CMapVis& vis, const Coord3f& eye);
