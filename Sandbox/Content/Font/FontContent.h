// The glyph files of the game's fonts (Vq/Const/ConstFont.h), for the characters of its eleven languages,
// drawn from free system fonts. Tests can also create a font of any height:
//
//     HGrFont font = FontContentCreate(20);
//     ByteArray file = FontContentBuildFile({FONT_FACE_SERIF, 20, FONT_RANGE_CYRILLIC});
#pragma once

#include "Engine/Gr/Fnt/GrFont.h"
#include "Sandbox/Content/Paint/Sdf.h"
#include "Vq/Const/ConstFont.h"

// Missing characters are blank. Any thread may call.
ByteArray FontContentBuildFile(const ConstGlyphFile& glyphs);

// A word as a shape for painting. An em is 1, and the origin is the middle of the baseline. `spacing` is the
// additional distance between letters. Distances are accurate only up to about a tenth of an em.
Sdf FontContentLetter(std::u16string_view word, EConstFontFace face, float spacing = 0);

// Loads all ranges, or only those of the given characters, which is faster. The files have been read when
// this returns.
HGrFont FontContentCreate(uint32_t cellHeight, std::u16string_view characters = {},
                          EConstFontFace face = FONT_FACE_PLAIN);
