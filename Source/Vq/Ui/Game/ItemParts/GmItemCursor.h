// The cursor and the picture while items and gold are dragged.
//
//     m_drag.Begin({.kind = MOUSE_OP_DRAG_GOLD, .showAnswer = GmItemGetAnswerCursors(m_frame)});
#pragma once

#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"

// Cursors for GmDragged::showAnswer.
std::function<void(int32_t answer)> GmItemGetAnswerCursors(FrameId source);

// Drags an item, which must exist, out of the frame that shows it.
void GmItemBeginDrag(CGmDrag& drag, ItemId item);
// Drags some of an item out of the player's offer in a trade.
void GmItemBeginTradeDrag(CGmDrag& drag, ItemId item, uint32_t quantity);
