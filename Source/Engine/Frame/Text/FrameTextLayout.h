// How a text is broken into lines and placed in a rectangle. Frames get here through FrameText.h. All lengths
// are UI units, with y up. On the interactive thread.
#pragma once

#include "Engine/Frame/Text/FrameTextStyle.h"
#include "Engine/Gr/Fnt/GrFont.h"

// Without any, lines begin at the top left.
enum EFrameTextFlags : uint32_t {
    FRAME_TEXT_CENTER = 0x1,
    FRAME_TEXT_RIGHT = 0x2,  // wins over centring
    FRAME_TEXT_VCENTER = 0x4,
    FRAME_TEXT_BOTTOM = 0x8,        // wins over centring
    FRAME_TEXT_SINGLE_LINE = 0x10,  // takes what fits, without regard to words
};

struct FrameTextFormat {
    uint32_t layoutFlags = 0;  // EFrameTextFlags
    int32_t style = FRAME_TEXT_STYLE_DEFAULT;
    uint32_t fontFlags = 0;  // EGrFontFlags, besides the style's
    uint32_t color = 0;      // ARGB; a transparent one means the style's
};

struct FrameTextLine {
    size_t start;     // in the text
    size_t drawn;     // characters
    size_t consumed;  // with the blanks at its end
    RectF box;
};

// Where a layout leaves what its caller wants to know. Everything is optional, and borrowed for the call.
struct FrameTextLayoutParams {
    RectF* bounds = nullptr;                 // around all lines; inverted when there is none
    size_t* chars = nullptr;                 // that found room
    TArray<FrameTextLine>* lines = nullptr;  // are appended
    // Where the text goes on from another, measured from the rectangle's top left. It is moved to the end.
    Coord2f* pen = nullptr;
};

// For the frame engine: the format names a style, and a pixel has `pixelSize` units. The text ends at a zero,
// if it has one. Each line's model is appended to `models`, which may be null.
void IFrameTextLayOut(std::u16string_view text, RectF rect, const FrameTextFormat& format, float pixelSize,
                      const FrameTextLayoutParams& params, TArray<HGrModel>* models);
