// A dark wedge that joins a window to a point of the map beside it.
//
//     if (update.HasLayer(FRAME_CONTENT_DECORATION))
//         GmMapDrawWedge(m_frame, update.frameRect, anchor, FRAME_CONTENT_DECORATION);
#pragma once

#include "Engine/Frame/Draw/FrameContent.h"

// The anchor is in the parent's coordinates. Draws nothing if it lies within the window.
void GmMapDrawWedge(FrameId frame, const RectF& frameRect, Coord2f anchor, uint32_t layer);
