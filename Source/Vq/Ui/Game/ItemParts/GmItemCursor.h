// What the pointer says while items and gold are dragged.
//
//     m_drag.Begin({.kind = MOUSE_OP_DRAG_GOLD, .showAnswer = GmItemGetAnswerCursors(m_frame)});
#pragma once

#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"

// For GmDragged::showAnswer.
std::function<void(int32_t answer)> GmItemGetAnswerCursors(FrameId source);

// Drags an item out of the frame that shows it. It must exist.
void GmItemBeginDrag(CGmDrag& drag, ItemId item);
// The same for so many of it that are part of the player's offer.
void GmItemBeginTradeDrag(CGmDrag& drag, ItemId item, uint32_t quantity);
