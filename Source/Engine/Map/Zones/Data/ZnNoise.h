// The value noise that gives ground cover its patches: from 0 to 1, and the same on every machine.
#pragma once

#include "Base/Rtl/Coord.h"

float ZnNoise(Coord2i point, float frequency);
