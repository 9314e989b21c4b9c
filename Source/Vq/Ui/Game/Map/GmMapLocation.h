// A place on the world map: its tag, with its name below. The frame's desired size has the tag in the middle.
// On the interactive thread.
//
//     Create(LOCATION + mission, GmMapCtlLocationProc(mission));
//     if (const auto& click = MAP_LOCATION_NOTIFY_CLICK; notify.On(code, click, [&] { ... }))
#pragma once

#include "Engine/Frame/FrameClass.h"

// The parameter is the place's mission. The frame follows what happens to the place; the parent decides
// whether the place is shown at all.
extern const TFrameProc<uint32_t> GmMapCtlLocationProc;

inline constexpr TFrameNotify<> MAP_LOCATION_NOTIFY_CLICK, MAP_LOCATION_NOTIFY_DOUBLE_CLICK;

// Shows only a pin without a name, for the overview of a world.
inline constexpr TFrameMsg<bool> MAP_LOCATION_MSG_SET_SMALL;
