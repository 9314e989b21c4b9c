// The non-client area: a window's title bar, edges and caption buttons. Its class draws them and names them
// in OnFrameHitTest (FRAME_HIT_TITLE and the others); the engine then moves, resizes and closes the frame,
// and keeps its title. On the interactive thread.
//
//     FrameSetTitle(m_frame, TextEncodeId(TEXT_FRIENDS));
//     FrameAddText(m_frame, FrameGetTitleText(m_frame), bar, {FRAME_TEXT_VCENTER}, layer);       in the skin
#pragma once

#include "Engine/Frame/Input/FrameInputMsg.h"
#include "Engine/Text/CodedString.h"

// The frame's content is built anew when the text is decoded.
void FrameSetTitle(FrameId frame, CodedView title);
void FrameSetHotkeyText(FrameId frame, CodedView text);
CodedString FrameGetTitle(FrameId frame);
// Empty until they are decoded. They last until the next change.
std::u16string_view FrameGetTitleText(FrameId frame);
std::u16string_view FrameGetHotkeyText(FrameId frame);
