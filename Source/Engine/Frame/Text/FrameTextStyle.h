// Text styles: a font with its effects and a colour, by number. Every frame has one, and markup finds them by
// name. The client defines them at start-up; they last until the frame engine stops. On the interactive
// thread.
//
//     FrameDefineTextStyle(TEXT_STYLE_HEADER1, {FONT_HEADING, GR_FONT_FLAG_GLOW, 0xFFFFF5DF, u"Header1"});
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Where a text is laid out: the frame's own style.
constexpr int32_t FRAME_TEXT_STYLE_DEFAULT = -1;

struct FrameTextStyle {
    uint32_t fontIndex = 0;
    uint32_t fontFlags = 0;       // EGrFontFlags
    uint32_t color = 0xFFFFFFFF;  // ARGB, not transparent
    std::u16string name = {};
};
void FrameDefineTextStyle(int32_t number, FrameTextStyle style);
// The first of that name, whatever its case; FRAME_TEXT_STYLE_DEFAULT when there is none.
int32_t FrameFindTextStyle(std::u16string_view name);

// For the frame engine. A number beyond the defined ones means the last.
const FrameTextStyle& IFrameTextStyleGet(int32_t number);
void IFrameTextStyleShutdown();
