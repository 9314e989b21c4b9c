// The tag of a place on the world map. Its messages and notifications are the location's (GmMapLocation.h).
#pragma once

#include "Engine/Frame/FrameClass.h"

// A mission's flag: in hard mode open country has a tag too, which tells whether all its foes have fallen.
constexpr uint32_t MAP_TAG_CAN_BE_CLEARED = 0x10000000;

// From its mission.
extern const TFrameProc<uint32_t> GmMapCtlLocationTagProc;
