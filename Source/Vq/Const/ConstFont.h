// The game's fonts: eight for each font set and size step. The interface defines them in the frame engine
// when it starts. Constant: any thread may call.
//
//     for (uint32_t i = 0; i < CONST_FONTS; ++i) Define(ConstFontGet(i), ConstFontGetRanges());
#pragma once

#include <array>
#include <span>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Coord.h"

// The fonts that text styles refer to.
enum EConstFont : uint32_t {
    FONT_BODY,
    FONT_EMPHASIS,
    FONT_TITLE,
    FONT_HEADER1,
    FONT_HEADER2,
    FONT_SMALL,
    FONT_BANNER_SUB,
    FONT_BANNER,
    FONT_INDICES,
};

// Ranges of characters. Each font has a glyph file for each range.
enum EConstFontRange : uint8_t {
    FONT_RANGE_ASCII,
    FONT_RANGE_LATIN,
    FONT_RANGE_LATIN_EXTENDED,
    FONT_RANGE_CYRILLIC,  // and Greek
    FONT_RANGE_SYMBOLS,
    FONT_RANGE_CJK_PUNCTUATION,
    FONT_RANGE_KANA,
    FONT_RANGE_BOPOMOFO,
    FONT_RANGE_JAMO,
    FONT_RANGE_HANGUL,
    FONT_RANGE_HAN,
    FONT_RANGE_HAN_COMPATIBLE,
    FONT_RANGE_FULL_WIDTH,
    FONT_RANGES,
};
struct ConstFontRange {
    char16_t first, end;
};
std::span<const ConstFontRange, FONT_RANGES> ConstFontGetRanges();

enum EConstFontFace : uint8_t { FONT_FACE_PLAIN, FONT_FACE_BOLD, FONT_FACE_SERIF, FONT_FACES };

// Describes a glyph file, and determines its id. So fonts that look alike share their files.
struct ConstGlyphFile {
    EConstFontFace face;
    uint32_t height;  // of a line, in pixels
    EConstFontRange range;
};
FileId ConstFontGetFileId(const ConstGlyphFile& file);
// The glyph file that a font uses for the range.
ConstGlyphFile ConstFontGetGlyphFile(uint32_t index, EConstFontRange range);

struct ConstFont {
    uint32_t set;  // ETextLanguage; languages without a set use the English one
    uint32_t sizeStep;
    EConstFont fontIndex;
    uint32_t flags;  // EGrFontFlags
    Coord2u cellSize;
    int32_t baselineOffset;
    std::array<FileId, FONT_RANGES> files;
};
constexpr uint32_t CONST_FONTS = 200;
const ConstFont& ConstFontGet(uint32_t index);
