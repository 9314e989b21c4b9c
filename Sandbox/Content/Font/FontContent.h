// The glyph files of the game's fonts (Vq/Const/ConstFont.h), for everything that its eleven languages write,
// drawn from free fonts of the system. Tests can have a font of any height too:
//
//     HGrFont font = FontContentCreate(20);
//     ByteArray file = FontContentBuildFile({FONT_FACE_SERIF, 20, FONT_RANGE_CYRILLIC});
#pragma once

#include "Engine/Gr/Fnt/GrFont.h"
#include "Vq/Const/ConstFont.h"

// What the fonts lack is blank. Any thread may call.
ByteArray FontContentBuildFile(const ConstGlyphFile& glyphs);

// With all ranges, or only those that the characters belong to, which takes less time. It has read them
// already.
HGrFont FontContentCreate(uint32_t cellHeight, std::u16string_view characters = {},
                          EConstFontFace face = FONT_FACE_PLAIN);
