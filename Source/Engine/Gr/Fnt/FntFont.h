// The font behind its handle: its ranges, and how it lines up their glyphs.
#pragma once

#include "Engine/Gr/Fnt/FntRange.h"
#include "Engine/Gr/Fnt/FntShared.h"
#include "Engine/Gr/Fnt/GrFont.h"

// In the font's own pixels. Glyphs and line are valid until the font lays out the next one.
struct FntLine {
    struct Item {
        const FntGlyph* glyph;
        uint32_t x;  // of its box
    };
    TArray<Item> items;
    std::optional<size_t> accelerator;  // the item that is marked as one
    size_t characters = 0;              // of the text that fit
    uint32_t width = 0;
};

class CGrFont final : public CHandleObject {
public:
    CGrFont(Coord2u cellSize, bool automaticLevels);

    void AddRange(std::unique_ptr<CFntRange> range);
    const FntLine& LayOut(std::u16string_view text, uint32_t flags, uint32_t maxWidth = ~0u);
    // Frees the ranges of all fonts that nobody has used for so long.
    static void PurgeAll(uint32_t idleMs);

    Coord2u GetCellSize() const { return m_cellSize; }
    const FntLevels& GetLevels() const { return m_levels; }
    CFntShared& GetShared() const { return *m_shared; }

private:
    const FntGlyph* Find(char16_t ch);
    void Prepare();

    const Coord2u m_cellSize;
    const bool m_hasAutomaticLevels;
    FntLevels m_levels;
    TArray<std::unique_ptr<CFntRange>> m_ranges;  // those that were used last stand first
    bool m_isStale = false;  // there are new glyphs, which may need other levels and spacing
    FntLine m_line;
    const std::shared_ptr<CFntShared> m_shared = CFntShared::Get();
    TLink<CGrFont> m_link;
    static TList<CGrFont, &CGrFont::m_link> s_fonts;
};
