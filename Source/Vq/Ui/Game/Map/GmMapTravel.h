// Travel from the world map: the panel that describes a place, and the journey there. On the interactive
// thread.
#pragma once

#include "Vq/Ui/Common/UiCommon.h"

// Opens the panel as a child of the map with that code, beside the place's point and within the map.
void GmMapOpenInfo(FrameId map, uint32_t childCode, uint32_t mission, Coord2f point);
// Asks for the journey. Returns false for a place that only ships reach: nothing was asked for.
bool GmMapTravel(UiDistrict target);
