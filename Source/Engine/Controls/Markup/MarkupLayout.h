// Where markup's lines and images stand at one width. Measuring, placing the links and drawing all use the
// same result. Positions are UI units from the upper left corner, with y DOWN, so the height plays no part.
#pragma once

#include "Engine/Controls/Markup/Markup.h"
#include "Engine/Frame/FrameText.h"

struct MarkupLook {
    int32_t textStyle = 0;
    uint32_t fontFlags = 0;
    uint32_t linkFontFlags = GR_FONT_FLAG_UNDERLINE;
    bool isSingleLine = false;  // the text ends where it no longer fits
    bool hidesLinks = false;

    // Without a colour.
    FrameTextFormat GetFormat(const MarkupState& state) const;
};

// One line's share of a text item, or an image. A bullet's position is its upper right corner.
struct MarkupPiece {
    size_t item;
    size_t start, length;  // in the text
    Coord2f position, size;
};

struct MarkupLayout {
    TArray<MarkupPiece> pieces;
    Coord2f size = {};  // that it needs
    // The layout comes out the same at all widths between these.
    float leastWidth = 0, greatestWidth = 0;

    bool Serves(float width) const;
};

MarkupLayout MarkupLayOut(const Markup& markup, const MarkupLook& look, float width);
