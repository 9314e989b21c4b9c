// The pointer over items and gold: what it says before they are dragged, and while they are.
//
//     void OnFrameMouseFocus(bool isOver) override { GmItemShowTakeable(m_frame, isOver && m_item); }
//     m_drag.Begin({.kind = MOUSE_OP_DRAG_GOLD, .showAnswer = GmItemGetAnswerCursors(m_frame)});
#pragma once

#include "Engine/Frame/Msg/FrameId.h"

// Only for the frame under the pointer, which shows it at once.
void GmItemShowTakeable(FrameId frame, bool canBeTaken);
// For GmDragged::showAnswer.
std::function<void(int32_t answer)> GmItemGetAnswerCursors(FrameId source);
