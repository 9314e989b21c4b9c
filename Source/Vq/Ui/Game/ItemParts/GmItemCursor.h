// The pointer over items and gold: what it says before they are dragged, and while they are.
//
//     void OnFrameMouseFocus(bool isOver) override { GmItemShowTakeable(m_frame, isOver && m_item); }
//     m_drag.Begin({.kind = MOUSE_OP_DRAG_GOLD, .showAnswer = GmItemGetAnswerCursors(m_frame)});
#pragma once

#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"

// Only for the frame under the pointer, which shows it at once.
void GmItemShowTakeable(FrameId frame, bool canBeTaken);
// For GmDragged::showAnswer.
std::function<void(int32_t answer)> GmItemGetAnswerCursors(FrameId source);

// Drags an item out of the frame that shows it. It must exist.
void GmItemBeginDrag(CGmDrag& drag, ItemId item);
// The same for so many of it that are part of the player's offer.
void GmItemBeginTradeDrag(CGmDrag& drag, ItemId item, uint32_t quantity);
