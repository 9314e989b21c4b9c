// The emblems that guilds choose from: each is one of a few charges in one of a few settings.
#pragma once

#include "Sandbox/Content/Paint/Sdf.h"

// Upright, with y pointing down, and within a radius of 1.
Sdf EmblemGetShape(uint32_t index);
