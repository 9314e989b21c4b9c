// The map of the place where the player is: land or a picture of it, and on that markers, flags and people.
// It follows him, and he drags and zooms it. The world map has one too, beside places that lie outside the
// world.
//
//     const FrameId window = Create(MAP, GmMapWindowProc(), MAP_WINDOW_STYLE_EMBEDDED);
//     FrameSendMsg(window, MAP_WINDOW_MSG_SET_ANCHOR, locationPoint);
//
// A click on nothing drags it; a drop notifies of MAP_WINDOW_NOTIFY_CLICK.
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> GmMapWindowProc;
// It shows each tile as a unit, doesn't zoom, and a wedge joins it to a point of its parent.
constexpr uint32_t MAP_WINDOW_STYLE_EMBEDDED = FRAME_STYLE_EX;
inline constexpr TFrameMsg<Coord2f> MAP_WINDOW_MSG_SET_ANCHOR{84};
