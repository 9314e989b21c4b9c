#include "Engine/Gr/Fnt/FntFont.h"

#include <algorithm>

namespace {

// Moves along a line and keeps how far ink reaches in each of the four bands of the character cell.
class CPen {
public:
    CPen(Coord2u cellSize, bool isBold)
        : m_spacing((cellSize.y + 23) / 24 + isBold), m_bold(isBold), m_spaceWidth((cellSize.y + 3) / 4) {}

    // Where the glyph's box begins.
    uint32_t Place(const FntGlyph& glyph) {
        if (!glyph.isLetter && !m_afterLetter) return m_x = std::max(m_x, m_right[0]);
        uint32_t extent = 0;
        for (size_t band = 0; band < 4; ++band) {
            if (!glyph.width[band]) continue;
            const uint32_t left = glyph.left[band], right = m_right[band];
            m_x = std::max(m_x, right < left ? right : right - left);
            extent = std::max(extent, left + glyph.width[band]);
        }
        if (glyph.isLetter && !m_afterLetter) m_x += m_spacing;
        // However well two letters fit into each other, most of the second stays behind the first.
        for (const uint32_t right : m_right)
            if (right >= extent / 3) m_x = std::max(m_x, right - extent / 3);
        return m_x;
    }
    // Goes behind the glyph that was placed.
    void Advance(const FntGlyph& glyph) {
        const uint32_t spacing = glyph.isLetter ? m_spacing : m_bold;
        m_x += spacing;
        if (glyph.isLetter)
            for (size_t band = 0; band < 4; ++band)
                m_right[band] = std::max(m_right[band] + spacing, m_x + glyph.left[band] + glyph.width[band]);
        else
            m_right.fill(std::max(m_x + glyph.width[0], m_right[0] + spacing));
        m_afterLetter = glyph.isLetter;
    }
    void AdvanceSpace() {
        m_x = GetWidth() + m_spaceWidth;
        m_right.fill(m_x);
        m_afterLetter = true;
    }
    uint32_t GetWidth() const { return std::max(m_x, std::ranges::max(m_right)); }

private:
    const uint32_t m_spacing, m_bold, m_spaceWidth;
    uint32_t m_x = 0;
    std::array<uint32_t, 4> m_right{};
    bool m_afterLetter = true;
};

}  // namespace

constinit TList<CGrFont, &CGrFont::m_link> CGrFont::s_fonts;

CGrFont::CGrFont(Coord2u cellSize, bool automaticLevels)
    : m_cellSize(cellSize), m_hasAutomaticLevels(automaticLevels) {
    ASSERT(cellSize.x && cellSize.y);
    s_fonts.LinkTail(*this);
}

void CGrFont::AddRange(std::unique_ptr<CFntRange> range) {
    m_isStale = m_isStale || range->IsLoaded();
    m_ranges.Add(std::move(range));
}

const FntGlyph* CGrFont::Find(char16_t ch) {
    if (ch == u' ') return nullptr;
    const auto found = std::ranges::find_if(m_ranges, [&](const auto& range) { return range->Contains(ch); });
    if (found == m_ranges.end()) return nullptr;
    if (found != m_ranges.begin()) std::rotate(m_ranges.begin(), found, found + 1);
    CFntRange& range = *m_ranges[0];
    const bool wasLoaded = range.IsLoaded();
    const FntGlyph* glyph = range.Find(ch, m_shared->GetNowMs());
    m_isStale = m_isStale || wasLoaded != range.IsLoaded();
    return glyph;
}

void CGrFont::Prepare() {
    m_isStale = false;
    if (m_hasAutomaticLevels) {
        TArray<const FntHistogram*> histograms;
        for (const auto& range : m_ranges)
            if (const FntHistogram* histogram = range->GetHistogram()) histograms.Add(histogram);
        m_levels = FntLevelsFit(histograms);
    }
    for (const auto& range : m_ranges) range->FitLetters(m_cellSize.y, m_levels.GetThreshold());
}

const FntLine& CGrFont::LayOut(std::u16string_view text, uint32_t flags, uint32_t maxWidth) {
    m_line.items.Clear();
    m_line.accelerator.reset();
    m_line.characters = 0;
    m_line.width = 0;
    CPen pen(m_cellSize, flags & GR_FONT_FLAG_BOLD);
    bool isMarked = false;
    for (size_t i = 0; i < text.size() && text[i]; ++i) {
        if (flags & GR_FONT_FLAG_ACCEL && text[i] == u'_' && !isMarked) {
            isMarked = true;
            continue;
        }
        const FntGlyph* glyph = Find(text[i]);
        if (m_isStale) {
            Prepare();
            return LayOut(text, flags, maxWidth);
        }
        uint32_t x = 0;
        if (glyph) {
            x = pen.Place(*glyph);
            pen.Advance(*glyph);
        } else {
            pen.AdvanceSpace();
        }
        // A mark stays with its character.
        if (pen.GetWidth() > maxWidth) return m_line;
        if (glyph) m_line.items.Add({glyph, x});
        if (glyph && isMarked && text[i] != u'_' && !m_line.accelerator)
            m_line.accelerator = m_line.items.Count() - 1;
        isMarked = false;
        m_line.width = pen.GetWidth();
        m_line.characters = i + 1;
    }
    m_line.characters = std::min(text.size(), text.find(u'\0'));
    return m_line;
}

void CGrFont::PurgeAll(uint32_t idleMs) {
    for (CGrFont& font : s_fonts)
        for (const auto& range : font.m_ranges) range->Purge(font.m_shared->GetNowMs(), idleMs);
}
