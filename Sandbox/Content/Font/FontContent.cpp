#include "Sandbox/Content/Font/FontContent.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "Base/File/File.h"
#include "Base/Rtl/Time.h"
#include "Engine/Gr/Fnt/FntRange.h"

namespace {

class CFace {
public:
    CFace(FT_Library library, const char* path) {
        const FT_Error error = FT_New_Face(library, path, 0, &m_face);
        ASSERT(!error);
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
        // The one that puts stems on whole pixels
        FT_UInt version = 35;
        FT_Property_Set(m_library, "truetype", "interpreter-version", &version);
    }
    ~CLibrary() { FT_Done_FreeType(m_library); }
    operator FT_Library() const { return m_library; }

private:
    FT_Library m_library = nullptr;
};

// Stems on whole pixels make small letters sharp. Only Latin ones have good hints of their own for that, and
// dense characters need the steps between.
int32_t GetHinting(EFontContent which) {
    if (which <= FONT_CONTENT_LATIN_EXTENDED) return FT_LOAD_DEFAULT;
    if (which == FONT_CONTENT_CYRILLIC) return FT_LOAD_FORCE_AUTOHINT | FT_LOAD_TARGET_MONO;
    return FT_LOAD_FORCE_AUTOHINT;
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

}  // namespace

ByteArray FontContentBuildFile(EFontContent which, uint32_t cellHeight) {
    const CLibrary library;
    const CFace latin(library, "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
    const CFace asian(library, "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc");
    // The first font sets the line: its highest and lowest letters fill the cell.
    const uint32_t emHeight =
        cellHeight * latin->units_per_EM / static_cast<uint32_t>(latin->ascender - latin->descender);
    const int32_t baseline =
        std::lround(static_cast<float>(emHeight) * static_cast<float>(latin->ascender) / latin->units_per_EM);
    FT_Set_Pixel_Sizes(latin, 0, emHeight);
    FT_Set_Pixel_Sizes(asian, 0, emHeight);

    ByteArray file;
    const auto [first, end] = FONT_CONTENT_RANGES[which];
    for (char16_t ch = first; ch < end; ++ch) {
        const FT_Face face = FT_Get_Char_Index(latin, ch) ? latin : asian;
        FT_Load_Char(face, ch, GetHinting(which));
        FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL);
        Append(file, ch, face, cellHeight, baseline);
    }
    return file;
}

HGrFont FontContentCreate(uint32_t cellHeight, std::u16string_view characters) {
    HGrFont font = GrFontCreate({cellHeight, cellHeight});
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / StrPrintf("tessarine-glyphs-%x", TimeGetRealNs());
    for (uint8_t i = 0; i < FONT_CONTENTS; ++i) {
        const auto [first, end] = FONT_CONTENT_RANGES[i];
        const bool isUsed = std::ranges::any_of(
            characters, [first = first, end = end](char16_t ch) { return ch >= first && ch < end; });
        if (!isUsed && !characters.empty()) continue;
        const auto written = FileWrite(FilePath::FromDisk(path),
                                       FontContentBuildFile(static_cast<EFontContent>(i), cellHeight));
        ASSERT(written);
        GrFontAddRange(font, first, end, FilePath::FromDisk(path));
        // Reads the file.
        GrFontMeasureText(font, {&first, 1}, 1);
    }
    std::filesystem::remove(path);
    return font;
}
