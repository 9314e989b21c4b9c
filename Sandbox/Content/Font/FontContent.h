// Glyph files for everything that the game's eleven languages write, drawn from free fonts of the system.
// Fonts made of them have one size, which is the height of their lines in pixels.
//
//     HGrFont font = FontContentCreate(20);
//     ByteArray file = FontContentBuildFile(FONT_CONTENT_CYRILLIC, 20);
#pragma once

#include <array>

#include "Engine/Gr/Fnt/GrFont.h"

// The ranges that the game's fonts have, each with a glyph file.
enum EFontContent : uint8_t {
    FONT_CONTENT_ASCII,
    FONT_CONTENT_LATIN,
    FONT_CONTENT_LATIN_EXTENDED,
    FONT_CONTENT_CYRILLIC,  // and Greek
    FONT_CONTENT_SYMBOLS,
    FONT_CONTENT_CJK_PUNCTUATION,
    FONT_CONTENT_KANA,
    FONT_CONTENT_BOPOMOFO,
    FONT_CONTENT_JAMO,
    FONT_CONTENT_HANGUL,
    FONT_CONTENT_HAN,
    FONT_CONTENT_HAN_COMPATIBLE,
    FONT_CONTENT_FULL_WIDTH,
    FONT_CONTENTS,
};
struct FontContentRange {
    char16_t first, end;
};
constexpr std::array<FontContentRange, FONT_CONTENTS> FONT_CONTENT_RANGES = {{
    {0x21, 0x7F},
    {0xA1, 0xFF},
    {0x100, 0x180},
    {0x391, 0x460},
    {0x2010, 0x266B},
    {0x3000, 0x3020},
    {0x3041, 0x3100},
    {0x3105, 0x312A},
    {0x3131, 0x318F},
    {0xAC00, 0xD7A4},
    {0x4E00, 0x9FA6},
    {0xF900, 0xFA6B},
    {0xFF01, 0xFFE7},
}};

// What the fonts lack is blank. Any thread may call.
ByteArray FontContentBuildFile(EFontContent which, uint32_t cellHeight);

// With all ranges, or only those that the characters belong to, which takes less time. It has read them
// already.
HGrFont FontContentCreate(uint32_t cellHeight, std::u16string_view characters = {});
