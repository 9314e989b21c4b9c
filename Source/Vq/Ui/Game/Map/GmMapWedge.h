// What joins a window beside a point of the map to that point: a dark wedge from there to the window's near
// edges.
//
//     if (update.HasLayer(FRAME_CONTENT_DECORATION))
//         GmMapDrawWedge(m_frame, update.frameRect, anchor, FRAME_CONTENT_DECORATION);
#pragma once

#include "Engine/Frame/Draw/FrameContent.h"

// The anchor has the parent's coordinates. Nothing when it lies within the window.
void GmMapDrawWedge(FrameId frame, const RectF& frameRect, Coord2f anchor, uint32_t layer);
