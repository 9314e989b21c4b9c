// From the world map to a place on it: the panel that tells of the place, and the way there. On the
// interactive thread.
#pragma once

#include "Vq/Ui/Common/UiCommon.h"

// Opens the panel as that child of the map, beside the place's point and within the map.
void GmMapOpenInfo(FrameId map, uint32_t childCode, uint32_t mission, Coord2f point);
// Asks for the journey. Returns whether it has: nobody walks to where only ships sail.
bool GmMapTravel(UiDistrict target);
