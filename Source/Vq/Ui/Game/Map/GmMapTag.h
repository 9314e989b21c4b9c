// The tag of a place on the world map. Its messages and notifications are the location's (GmMapLocation.h).
#pragma once

#include "Engine/Frame/FrameClass.h"

// The parameter is the place's mission.
extern const TFrameProc<uint32_t> GmMapCtlLocationTagProc;
