// The glyph files of the game's fonts (Vq/Const/ConstFont.h), for everything that its eleven languages write,
// drawn from free fonts of the system. Tests can have a font of any height too:
//
//     HGrFont font = FontContentCreate(20);
//     ByteArray file = FontContentBuildFile({FONT_FACE_SERIF, 20, FONT_RANGE_CYRILLIC});
#pragma once

#include "Engine/Gr/Fnt/GrFont.h"
#include "Sandbox/Content/Paint/Sdf.h"
#include "Vq/Const/ConstFont.h"

// What the fonts lack is blank. Any thread may call.
ByteArray FontContentBuildFile(const ConstGlyphFile& glyphs);

// A word as a shape to paint: an em is 1, and the middle of its baseline the origin. Its letters stand so
// much further apart than usual. Distances are true only to about a tenth of an em.
Sdf FontContentLetter(std::u16string_view word, EConstFontFace face, float spacing = 0);

// With all ranges, or only those that the characters belong to, which takes less time. It has read them
// already.
HGrFont FontContentCreate(uint32_t cellHeight, std::u16string_view characters = {},
                          EConstFontFace face = FONT_FACE_PLAIN);
