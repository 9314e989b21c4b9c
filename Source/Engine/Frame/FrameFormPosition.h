// For a parent that places its children itself, and wants to know what their form would have done.
#pragma once

#include <optional>

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/Msg/FrameId.h"

// Where the frame would be if it had that size, as FrameGetPosSize tells positions. Nothing where no form
// speaks of it.
std::optional<Coord2f> FrameGetFormPosition(FrameId frame, Coord2f size);
