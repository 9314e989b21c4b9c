// The map of the place where the player is: the land or a picture, with markers, flags and people on it. It
// follows the player, who can drag and zoom it. The world map also shows one, for places that lie outside the
// world.
//
//     const FrameId window = Create(MAP, GmMapWindowProc(), MAP_WINDOW_STYLE_EMBEDDED);
//     FrameSendMsg(window, MAP_WINDOW_MSG_SET_ANCHOR, locationPoint);
//
// Pressing free ground drags the map. Dropping a flag notifies of MAP_WINDOW_NOTIFY_CLICK.
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> GmMapWindowProc;
// Shows a tile as one unit, doesn't zoom, and is joined by a wedge to a point of its parent.
constexpr uint32_t MAP_WINDOW_STYLE_EMBEDDED = FRAME_STYLE_EX;
inline constexpr TFrameMsg<Coord2f> MAP_WINDOW_MSG_SET_ANCHOR;
