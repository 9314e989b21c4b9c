// Touch. A frame that asks for it gets contacts of its own. The first finger that no frame takes acts as the
// left mouse button. On the interactive thread.
//
//     FrameSetTouchFlags(m_frame, FRAME_TOUCH_FLAG_TAKES | FRAME_TOUCH_FLAG_MULTIPLE, 0);
#pragma once

#include "Engine/Frame/Input/FrameInputMsg.h"

constexpr uint32_t FRAME_TOUCH_FLAG_TAKES = 0x1;
constexpr uint32_t FRAME_TOUCH_FLAG_MULTIPLE = 0x2;  // further contacts while it holds one
void FrameSetTouchFlags(FrameId frame, uint32_t set, uint32_t clear);
