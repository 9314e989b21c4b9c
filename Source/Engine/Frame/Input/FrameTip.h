// Tips. While the pointer is over a frame that has one, the engine makes a popup from its recipe and puts it
// beside the frame. There is one at a time, and a disabled frame shows its own too. On the interactive
// thread.
//
//     FrameSetTip(m_frame, 0, UiTipTextProc(TextEncodeId(TEXT_SELL_HINT)));
//     FrameSetTipPlacement(m_frame, FRAME_TIP_BOTTOM, FRAME_TIP_TOP, {0, -4});           centred below it
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/FrameRecipe.h"

void FrameSetTip(FrameId frame, uint32_t styles, const FrameRecipe& recipe);
// The placement stays.
void FrameClearTip(FrameId frame);
bool FrameHasTip(FrameId frame);

// A point of a rectangle; where neither edge is named, the middle between them.
constexpr uint32_t FRAME_TIP_BOTTOM = 0x1, FRAME_TIP_LEFT = 0x2, FRAME_TIP_RIGHT = 0x4, FRAME_TIP_TOP = 0x8;
// Puts the tip's point `alignment` on the frame's point `placement`. At first its bottom left corner is on
// the frame's top right one.
void FrameSetTipPlacement(FrameId frame, uint32_t placement, uint32_t alignment, Coord2f offset = {});
