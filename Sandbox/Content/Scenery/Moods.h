// The look of each mood.
#pragma once

#include "Engine/Map/Environment/EnvRecord.h"
#include "Sandbox/Content/Scenery/Scenery.h"

EnvRecord MoodGetRecord(EMood mood);
// The colour of the mood's clear sky in a direction.
PaintColor MoodPaintSky(EMood mood, const Coord3f& direction);
// The direction to the sun.
Coord3f MoodGetSun();
