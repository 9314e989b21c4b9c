#include "Vq/Const/ConstFont.h"

#include "Base/Rtl/Assert.h"
#include "Engine/Text/Text.h"

namespace {

constexpr std::array<ConstFontRange, FONT_RANGES> s_ranges = {{
    {0x21, 0x80},
    {0xA1, 0x100},
    {0x100, 0x181},
    {0x391, 0x461},
    {0x2010, 0x266C},
    {0x3000, 0x3021},
    {0x3041, 0x3101},
    {0x3105, 0x312B},
    {0x3131, 0x3190},
    {0xAC00, 0xD7A5},
    {0x4E00, 0x9FA7},
    {0xF900, 0xFA6C},
    {0xFF01, 0xFFE8},
}};

struct Design {
    EConstFontFace face;
    uint32_t height;  // at the first size step
};
constexpr std::array<Design, FONT_INDICES> DESIGNS = {{
    {FONT_FACE_PLAIN, 16},  // body
    {FONT_FACE_BOLD, 16},   // emphasis
    {FONT_FACE_SERIF, 18},  // title
    {FONT_FACE_SERIF, 20},  // header 1
    {FONT_FACE_SERIF, 24},  // header 2
    {FONT_FACE_PLAIN, 14},  // small
    {FONT_FACE_SERIF, 22},  // banner's second line
    {FONT_FACE_SERIF, 30},  // banner
}};

constexpr ETextLanguage SETS[] = {TEXT_LANGUAGE_ENGLISH, TEXT_LANGUAGE_KOREAN,
                                  TEXT_LANGUAGE_CHINESE_TRADITIONAL, TEXT_LANGUAGE_CHINESE_SIMPLIFIED,
                                  TEXT_LANGUAGE_JAPANESE};
// Each step adds a quarter, which matches 96, 120, 144, 168 and 192 DPI exactly.
constexpr uint32_t SIZE_STEPS = 5;
static_assert(std::size(SETS) * SIZE_STEPS * FONT_INDICES == CONST_FONTS);

constexpr FileId FIRST_FILE = 0x104000;
constexpr uint32_t HEIGHTS = 64;

constexpr FileId GetFileId(const ConstGlyphFile& file) {
    ASSERT(file.height < HEIGHTS);
    return FIRST_FILE + (file.face * HEIGHTS + file.height) * FONT_RANGES + file.range;
}

constexpr ConstGlyphFile GetGlyphFile(const ConstFont& font, EConstFontRange range) {
    EConstFontFace face = DESIGNS[font.fontIndex].face;
    // East Asian characters exist in a single face. Latin headings have no serifs in these languages, to
    // match.
    if (face == FONT_FACE_SERIF && font.set != TEXT_LANGUAGE_ENGLISH) face = FONT_FACE_BOLD;
    if (range >= FONT_RANGE_CJK_PUNCTUATION) face = FONT_FACE_PLAIN;
    return {face, font.cellSize.y, range};
}

constexpr ConstFont MakeFont(uint32_t set, uint32_t step, EConstFont fontIndex) {
    const uint32_t height = (DESIGNS[fontIndex].height * (4 + step) + 2) / 4;
    ConstFont font = {set, step, fontIndex, 0, {height, height}, 0, {}};
    for (uint8_t range = 0; range < FONT_RANGES; ++range)
        font.files[range] = GetFileId(GetGlyphFile(font, static_cast<EConstFontRange>(range)));
    return font;
}

constexpr std::array<ConstFont, CONST_FONTS> s_font = [] {
    std::array<ConstFont, CONST_FONTS> rows = {};
    size_t count = 0;
    for (const ETextLanguage set : SETS)
        for (uint32_t step = 0; step < SIZE_STEPS; ++step)
            for (uint32_t font = 0; font < FONT_INDICES; ++font)
                rows[count++] = MakeFont(set, step, static_cast<EConstFont>(font));
    return rows;
}();

}  // namespace

std::span<const ConstFontRange, FONT_RANGES> ConstFontGetRanges() { return s_ranges; }

FileId ConstFontGetFileId(const ConstGlyphFile& file) { return GetFileId(file); }

ConstGlyphFile ConstFontGetGlyphFile(uint32_t index, EConstFontRange range) {
    return GetGlyphFile(ConstFontGet(index), range);
}

const ConstFont& ConstFontGet(uint32_t index) {
    ASSERT(index < s_font.size());
    return s_font[index];
}
