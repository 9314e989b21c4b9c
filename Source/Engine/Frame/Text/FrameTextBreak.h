// Where lines of text end: at spaces and line feeds, and between the characters of East Asian scripts, whose
// punctuation stays with what it belongs to.
#pragma once

#include "Engine/Frame/Text/FrameFont.h"

struct FrameLineFit {
    size_t drawn;
    size_t consumed;  // with the blanks at the line's end
    float width;
};

// The first line of a text without zeros. The font's flags are those that it is drawn with.
FrameLineFit IFrameTextFitSingleLine(const FrameFont& font, std::u16string_view text, float width);
// A line that isn't indented consumes at least one character, whether that fits or not.
FrameLineFit IFrameTextFitWrappedLine(const FrameFont& font, std::u16string_view text, float width,
                                      float indent);
