// The glyphs of a run of characters, from a glyph file that is read when the first of them is needed.
#pragma once

#include <memory>

#include "Base/File/File.h"
#include "Engine/Gr/Fnt/FntLevels.h"

// For spacing, the character cell is cut into four bands of equal height. Letters move together until they
// touch in one of them, so that an "o" goes under the arm of a "T"; everything else has the box's width in
// all.
struct FntGlyph {
    std::span<const std::byte> record;
    FntBox box;
    bool isLetter = false;
    std::array<uint32_t, 4> left{}, width{};  // of the ink; a width of 0 where there is none
};

class CFntRange {
public:
    CFntRange(char16_t first, char16_t end, FilePath file);
    // Built into the program. The records outlive the range.
    CFntRange(char16_t first, std::span<const std::byte> records);

    bool Contains(char16_t ch) const { return ch >= m_first && ch < m_end; }
    // Reads the file if need be. Null for a character that it lacks.
    const FntGlyph* Find(char16_t ch, uint32_t nowMs);
    // Null as long as there are no glyphs.
    const FntHistogram* GetHistogram();
    // To be called before the spacing of glyphs is used, whenever there may be new ones or other levels.
    void FitLetters(uint32_t cellHeight, uint32_t threshold);
    // Gives the glyphs back when nobody has used them for so long. They come again when they are needed.
    void Purge(uint32_t nowMs, uint32_t idleMs);

    bool IsLoaded() const { return !m_glyphs.IsEmpty(); }

private:
    void Load();
    bool Parse(std::span<const std::byte> file);

    enum EState : uint8_t { REGISTERED, LOADED, FAILED, BUILT_IN };

    char16_t m_first, m_end;
    EState m_state;
    FilePath m_file;
    uint32_t m_lastUseMs = 0;
    HFile m_data;                // which the glyphs point into
    TArray<FntGlyph> m_glyphs;   // from the first character on
    uint32_t m_threshold = ~0u;  // that the letters fit
    std::unique_ptr<FntHistogram> m_histogram;
};

// See GrFontTakeArrivals.
bool FntTakeArrivals();

// Whether the character moves together with its neighbours.
constexpr bool FntIsLetter(char16_t ch) {
    return ch >= u'A' && ch < 384 && !(ch > u'Z' && ch < u'a') && !(ch > u'z' && ch < 192);
}

// Appends the glyph of a character to a glyph file. `levels` shows it as it stands in the cell, from the
// cell's top and as wide as the character goes, with values from 0 to 15.
void FntWriteGlyph(ByteArray& file, char16_t ch, Coord2u dims, std::span<const uint8_t> levels);
