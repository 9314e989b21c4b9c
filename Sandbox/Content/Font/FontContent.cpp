#include "Sandbox/Content/Font/FontContent.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <mutex>
#include <random>

#include "Base/File/File.h"
#include "Engine/Gr/Fnt/FntRange.h"
#include "Sandbox/Content/Catalog/Catalog.h"

namespace {

struct Typeface {
    const char* path;
    float emsPerLine;  // the largest size that leaves room for accents and descenders
};

class CFace {
public:
    CFace(FT_Library library, const Typeface& typeface, float lineHeight) {
        const FT_Error error = FT_New_Face(library, typeface.path, 0, &m_face);
        ASSERT(!error);
        FT_Set_Pixel_Sizes(m_face, 0, static_cast<FT_UInt>(std::lround(lineHeight * typeface.emsPerLine)));
    }
    ~CFace() { FT_Done_Face(m_face); }
    CFace(const CFace&) = delete;
    CFace& operator=(const CFace&) = delete;
    FT_Face operator->() const { return m_face; }
    operator FT_Face() const { return m_face; }

private:
    FT_Face m_face = nullptr;
};

class CLibrary {
public:
    CLibrary() {
        const FT_Error error = FT_Init_FreeType(&m_library);
        ASSERT(!error);
    }
    ~CLibrary() { FT_Done_FreeType(m_library); }
    operator FT_Library() const { return m_library; }

private:
    FT_Library m_library = nullptr;
};

constexpr std::array<Typeface, FONT_FACES> TYPEFACES = {{
    {"/usr/share/fonts/truetype/lato/Lato-Regular.ttf", 0.86f},
    {"/usr/share/fonts/truetype/lato/Lato-Bold.ttf", 0.86f},
    {"/usr/share/fonts/truetype/vollkorn/Vollkorn-SemiBold.ttf", 0.84f},
}};
// For characters that the main fonts lack.
constexpr Typeface SYMBOLS = {"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 0.8f};
constexpr Typeface ASIAN = {"/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", 0.86f};
// From the top of the line. All faces have the same baseline, so that they can be mixed in one line.
constexpr float BASELINE = 0.79f;

// Avoids the serif font's default old-style figures, which are hard to read in prices and tables.
FT_UInt FindGlyph(FT_Face face, char16_t ch) {
    constexpr const char* digits[] = {"zero", "one", "two",   "three", "four",
                                      "five", "six", "seven", "eight", "nine"};
    if (ch >= u'0' && ch <= u'9')
        if (const FT_UInt lining = FT_Get_Name_Index(face, StrPrintf("%s.lf", digits[ch - u'0']).c_str()))
            return lining;
    return FT_Get_Char_Index(face, ch);
}

void Append(ByteArray& file, char16_t ch, FT_Face face, uint32_t cellHeight, int32_t baseline) {
    const FT_GlyphSlot glyph = face->glyph;
    const FT_Bitmap& bitmap = glyph->bitmap;
    const int32_t left = std::max(glyph->bitmap_left, 0), top = baseline - glyph->bitmap_top;
    const auto advance = static_cast<uint32_t>((glyph->advance.x + 32) >> 6);
    const Coord2u dims = {std::max({advance, static_cast<uint32_t>(left) + bitmap.width, 1u}), cellHeight};
    TArray<uint8_t> levels;
    levels.SetCount(size_t{dims.x} * dims.y);
    for (uint32_t y = 0; y < bitmap.rows; ++y) {
        const int32_t row = top + static_cast<int32_t>(y);
        if (row < 0 || row >= static_cast<int32_t>(cellHeight)) continue;
        for (uint32_t x = 0; x < bitmap.width; ++x)
            levels[static_cast<size_t>(row) * dims.x + static_cast<size_t>(left) + x] = static_cast<uint8_t>(
                (bitmap.buffer[static_cast<int32_t>(y) * bitmap.pitch + static_cast<int32_t>(x)] * 15 + 127) /
                255);
    }
    FntWriteGlyph(file, ch, dims, levels);
}

// A letter's signed distance field, as FreeType renders it: 128 is the edge, and higher values are inside.
struct LetterField {
    static constexpr int SPREAD = 32;  // the distance at which values reach their limit, in pixels

    static constexpr float EM_PIXELS = 256;

    Coord2f corner = {};
    Coord2u dims = {1, 1};
    float advance = 0;
    TArray<uint8_t> values;

    float GetDistance(Coord2f point) const {
        const Coord2f at = point - corner - Coord2f{0.5f, 0.5f};
        if (at.x < 0 || at.y < 0 || at.x >= static_cast<float>(dims.x - 1) ||
            at.y >= static_cast<float>(dims.y - 1))
            return SPREAD;
        const Coord2f whole = {std::floor(at.x), std::floor(at.y)}, part = at - whole;
        const auto getRow = [&](size_t y) {
            const size_t i = y * dims.x + static_cast<size_t>(whole.x);
            return std::lerp(static_cast<float>(values[i]), static_cast<float>(values[i + 1]), part.x);
        };
        const auto y = static_cast<size_t>(whole.y);
        return (1 - std::lerp(getRow(y), getRow(y + 1), part.y) / 128) * SPREAD;
    }
};

LetterField RenderLetter(char16_t ch, EConstFontFace faceIndex) {
    const CLibrary library;
    FT_Property_Set(library, "bsdf", "spread", &LetterField::SPREAD);
    const CFace face(library, {TYPEFACES[faceIndex].path, 1}, LetterField::EM_PIXELS);
    // Rendered from a bitmap, since overlapping outlines would leave seams.
    const bool isDrawn = !FT_Load_Glyph(face, FindGlyph(face, ch), FT_LOAD_RENDER | FT_LOAD_NO_HINTING) &&
                         !FT_Render_Glyph(face->glyph, FT_RENDER_MODE_SDF);
    const FT_GlyphSlot glyph = face->glyph;
    LetterField letter;
    letter.advance = static_cast<float>(glyph->advance.x) / 64;
    if (const FT_Bitmap& bitmap = glyph->bitmap; isDrawn && bitmap.rows) {
        letter.corner = {static_cast<float>(glyph->bitmap_left), static_cast<float>(-glyph->bitmap_top)};
        letter.dims = {static_cast<uint32_t>(bitmap.pitch), bitmap.rows};
        for (const uint8_t value : std::span(bitmap.buffer, size_t{letter.dims.x} * letter.dims.y))
            letter.values.Add(value);
    }
    return letter;
}

// Cached, since rendering a letter takes longer than painting a whole title.
const LetterField& GetLetter(char16_t ch, EConstFontFace face) {
    // Never destroyed, since a worker may still be painting when the program ends.
    static auto& s_letters = *new std::map<std::pair<char16_t, EConstFontFace>, LetterField>;
    static std::mutex s_mutex;
    const std::lock_guard lock(s_mutex);
    const auto [entry, isNew] = s_letters.try_emplace({ch, face});
    if (isNew) entry->second = RenderLetter(ch, face);
    return entry->second;
}

}  // namespace

Sdf FontContentLetter(std::u16string_view word, EConstFontFace face, float spacing) {
    constexpr float em = LetterField::EM_PIXELS;
    TArray<std::pair<const LetterField*, float>> letters;
    float pen = 0;
    for (const char16_t ch : word) {
        letters.Add({&GetLetter(ch, face), pen});
        pen += letters.Top().first->advance + spacing * em;
    }
    return [letters, middle = (pen - spacing * em) / 2](Coord2f point) {
        float distance = LetterField::SPREAD;
        for (const auto& [letter, x] : letters)
            distance = std::min(distance, letter->GetDistance(point * em + Coord2f{middle - x, 0}));
        return distance / em;
    };
}

ByteArray FontContentBuildFile(const ConstGlyphFile& glyphs) {
    const CLibrary library;
    const auto height = static_cast<float>(glyphs.height);
    const CFace own(library, TYPEFACES[glyphs.face], height), symbols(library, SYMBOLS, height),
        asian(library, ASIAN, height);

    ByteArray file;
    const auto [first, end] = ConstFontGetRanges()[glyphs.range];
    for (char16_t ch = first; ch < end; ++ch) {
        const FT_Face face = FT_Get_Char_Index(own, ch)       ? own
                             : FT_Get_Char_Index(symbols, ch) ? symbols
                                                              : asian;
        // The autohinter puts stems on whole pixels, which makes small letters sharp.
        FT_Load_Glyph(face, FindGlyph(face, ch), FT_LOAD_FORCE_AUTOHINT);
        FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL);
        Append(file, ch, face, glyphs.height, static_cast<int32_t>(std::lround(height * BASELINE)));
    }
    return file;
}

void FontListFiles(CCatalog& catalog) {
    constexpr const char* faceNames[FONT_FACES] = {"Plain", "Bold", "Serif"};
    for (uint32_t row = 0; row < CONST_FONTS; ++row)
        for (uint8_t range = 0; range < FONT_RANGES; ++range) {
            const ConstGlyphFile glyphs = ConstFontGetGlyphFile(row, static_cast<EConstFontRange>(range));
            const FileId fileId = ConstFontGetFileId(glyphs);
            if (catalog.Find(fileId)) continue;
            // Large ranges take long to make, and are downloaded when a text needs them.
            const bool isCommon = range <= FONT_RANGE_CYRILLIC;
            catalog.Add(
                fileId, StrPrintf("Font/%s%u-%u", faceNames[glyphs.face], glyphs.height, range),
                [glyphs] { return FontContentBuildFile(glyphs); }, isCommon ? uint32_t{CATALOG_AT_START} : 0);
        }
}

HGrFont FontContentCreate(uint32_t cellHeight, std::u16string_view characters, EConstFontFace face) {
    HGrFont font = GrFontCreate({cellHeight, cellHeight});
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / StrPrintf("tessarine-glyphs-%x", std::random_device()());
    for (uint8_t i = 0; i < FONT_RANGES; ++i) {
        const auto [first, end] = ConstFontGetRanges()[i];
        const bool isUsed = std::ranges::any_of(
            characters, [first = first, end = end](char16_t ch) { return ch >= first && ch < end; });
        if (!isUsed && !characters.empty()) continue;
        const auto written =
            FileWrite(FilePath::FromDisk(path),
                      FontContentBuildFile({face, cellHeight, static_cast<EConstFontRange>(i)}));
        ASSERT(written);
        GrFontAddRange(font, first, end, FilePath::FromDisk(path));
        // Makes the font read the file.
        GrFontMeasureText(font, {&first, 1}, 1);
    }
    std::filesystem::remove(path);
    return font;
}
