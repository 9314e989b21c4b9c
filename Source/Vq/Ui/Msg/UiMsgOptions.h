// From the options window to the outlines that it lays over the parts of the HUD.
#pragma once

#include "Engine/Frame/Msg/FrameMsg.h"

inline constexpr TFrameMsg<> UI_MSG_CUSTOMIZE_CLOSED;
// Whether the window shows the page that arranges the HUD.
inline constexpr TFrameMsg<bool> UI_MSG_CUSTOMIZE_ACTIVE;
