// What the options window tells the outlines that it lays over the parts of the HUD.
#pragma once

#include "Engine/Frame/Msg/FrameMsg.h"

inline constexpr TFrameMsg<> UI_MSG_CUSTOMIZE_CLOSED{UI_MSG_FIRST + 0x179};
// Whether the page that arranges the HUD is the one that is shown.
inline constexpr TFrameMsg<bool> UI_MSG_CUSTOMIZE_ACTIVE{UI_MSG_FIRST + 0x17A};
