// How each mood looks.
#pragma once

#include "Engine/Map/Environment/EnvRecord.h"
#include "Sandbox/Content/Scenery/Scenery.h"

EnvRecord MoodGetRecord(EMood mood);
// Its clear sky, in a direction.
PaintColor MoodPaintSky(EMood mood, const Coord3f& direction);
// The way to the sun.
Coord3f MoodGetSun();
