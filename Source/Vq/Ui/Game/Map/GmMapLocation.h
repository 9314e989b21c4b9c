// A place on the world map: its tag, with its name below. It wants so much room that the tag's middle is its
// own. On the interactive thread.
//
//     Create(LOCATION + mission, GmMapCtlLocationProc(mission));
//     if (const auto& click = MAP_LOCATION_NOTIFY_CLICK; notify.On(code, click, [&] { ... }))
#pragma once

#include "Engine/Frame/FrameClass.h"

// From its mission. It follows what happens to the place, but not whether the place is to be shown at all.
extern const TFrameProc<uint32_t> GmMapCtlLocationProc;

inline constexpr TFrameNotify<> MAP_LOCATION_NOTIFY_CLICK{7}, MAP_LOCATION_NOTIFY_DOUBLE_CLICK{8};

// As on the overview of a world: a pin without a name.
inline constexpr TFrameMsg<bool> MAP_LOCATION_MSG_SET_SMALL{85};
