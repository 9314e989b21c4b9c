// Bitmap fonts. A font has one size of its own and draws at any other: all heights and positions are in the
// caller's units, with y up. Its glyphs come from files, one for each range of characters, which are read
// when a character is first needed. On the interactive thread.
#pragma once

#include <string_view>

#include "Engine/Gr/Scene/GrModel.h"

class CGrFont;
using HGrFont = THandle<CGrFont>;

enum EGrFontFlags : uint32_t {
    GR_FONT_FLAG_BOLD = 0x1,
    GR_FONT_FLAG_ACCEL = 0x2,  // "_" underlines the next character, "__" is one underscore
    // At most one of these effects, or bold.
    GR_FONT_FLAG_INVERSE = 0x4,
    GR_FONT_FLAG_OUTLINE = 0x8,
    GR_FONT_FLAG_SHADOW = 0x10,
    GR_FONT_FLAG_SHADOW_UP = 0x20,
    GR_FONT_FLAG_GLOW = 0x40,
    GR_FONT_FLAG_STRIKE = 0x80,
    GR_FONT_FLAG_UNDERLINE = 0x100,
};

// `cellSize` is that of the characters in pixels. Automatic levels fit the contrast to the glyphs.
HGrFont GrFontCreate(Coord2u cellSize, bool automaticLevels = false);
// The built-in font, which needs no files and has ASCII only.
HGrFont GrFontCreateDefault();
// Characters from `first` to before `end`. Ranges don't overlap.
void GrFontAddRange(const HGrFont& font, char16_t first, char16_t end, const FilePath& glyphFile);
Coord2u GrFontGetCellSize(const HGrFont& font);

struct GrFontExtent {
    size_t characters;  // that fit, with what marks accelerators
    float width;
};
// For carets too: one stands at the width of the characters before it, and a click at x goes behind those
// that fit into x.
GrFontExtent GrFontMeasureText(const HGrFont& font, std::u16string_view text, float height,
                               uint32_t flags = 0, float maxWidth = 1e30f);

// A model of the line, with its lower left corner at `position`. Without a clip rectangle all of it is drawn.
HGrModel GrFontBuildModel(const HGrFont& font, std::u16string_view text, float height,
                          const Coord3f& position, uint32_t color, uint32_t flags = 0,
                          const RectF* clip = nullptr);

// Characters whose glyph file is still being downloaded are blank. Whether such a file has come since the
// last call, so that texts must be measured and built again.
bool GrFontTakeArrivals();

// Gives back the glyphs that nobody has used for five minutes.
void GrFontPurgePages();
