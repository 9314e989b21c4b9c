// A card below a list that tells more of the selected entry. On the interactive thread.
//
//     GmCardPlace(margins, Child(CARD), {.isWanted = GetSelected() != 0});
//     margins.Place(Child(GAMES), FRAME_MARGINS_FILL);
#pragma once

#include "Engine/Frame/Frame.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"

struct GmCardPlacing {
    bool isWanted = true;
    float gap = 0;  // between list and card
};
// Places the card along the bottom. It is hidden when it would leave the list less than half of the room.
inline void GmCardPlace(CFrameMargins& margins, FrameId card, const GmCardPlacing& placing = {}) {
    const Coord2f room = {margins.GetRect().Width(), margins.GetRect().Height()};
    const bool isShown = placing.isWanted && FrameMeasure(card, room).y <= room.y / 2;
    FrameShow(card, isShown);
    if (!isShown) return;
    margins.PlaceBottomRow(card);
    margins.Shrink(placing.gap, FRAME_MARGINS_BOTTOM);
}
