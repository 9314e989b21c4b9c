// The tag of a place on the world map. Its messages and notifications are the location's (GmMapLocation.h).
#pragma once

#include "Engine/Frame/FrameClass.h"

// From its mission.
extern const TFrameProc<uint32_t> GmMapCtlLocationTagProc;
