// Scrolls a view whose page is a frame list to one of its items, by the places of the last layout.
#pragma once

#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Layout/FrameRect.h"

// Does nothing if no item has the code.
inline void GmListReveal(FrameId view, uint32_t code) {
    const FrameId item = CtlFrameListGetItemFrameId(view, code);
    if (!item) return;
    const FramePosSize place = FrameGetPosSize(item);
    const Coord2f end = place.position + place.size;
    CtlViewScrollToRect(view, {place.position.x, place.position.y, end.x, end.y});
}
