#include "Engine/Gr/Fnt/FntRange.h"

#include <algorithm>
#include <set>

#include "Base/File/PendingFile.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"

// Glyph files that a text has had to do without.
static std::set<FileId> s_fetching;

bool FntTakeArrivals() {
    return std::erase_if(s_fetching, [](FileId fileId) { return FileExists(fileId); }) != 0;
}

CFntRange::CFntRange(char16_t first, char16_t end, FilePath file)
    : m_first(first), m_end(end), m_state(REGISTERED), m_file(std::move(file)) {
    ASSERT(first && first < end);
}

CFntRange::CFntRange(char16_t first, std::span<const std::byte> records)
    : m_first(first), m_end(0xFFFF), m_state(BUILT_IN) {
    const bool isSound = Parse(records);
    ASSERT(isSound);
    m_end = static_cast<char16_t>(first + m_glyphs.Count());
}

const FntGlyph* CFntRange::Find(char16_t ch, uint32_t nowMs) {
    m_lastUseMs = nowMs;
    if (m_state == REGISTERED) Load();
    const size_t index = ch - size_t{m_first};
    return index < m_glyphs.Count() ? &m_glyphs[index] : nullptr;
}

void CFntRange::Load() {
    // Until a download brings the file, its characters are blank.
    CPendingFile pending(m_file);
    if (pending.Wait() == FILE_FETCHING) {
        s_fetching.insert(m_file.GetFileId());
        return;
    }
    m_data = pending.Take();
    m_state = Parse(FileLockData(m_data)) ? LOADED : FAILED;
    if (m_state == LOADED) return;
    LogPrintf(LOG_ERROR, "Failed to load font range 0x%x - 0x%x", m_first, m_end);
    m_data = nullptr;
    m_glyphs.Free();
}

// False when there are no glyphs, more than the range has characters, or broken ones.
bool CFntRange::Parse(std::span<const std::byte> file) {
    m_threshold = ~0u;
    for (size_t ch = m_first; !file.empty(); ++ch) {
        if (ch >= m_end) return false;
        CFntReader reader(file);
        if (!reader.SkipAll()) return false;
        const FntBox& box = reader.GetBox();
        FntGlyph& glyph = m_glyphs.Emplace();
        glyph = {file.first(reader.GetRecordBytes()), box, FntIsLetter(static_cast<char16_t>(ch))};
        glyph.width.fill(box.dims.x);
        file = file.subspan(reader.GetRecordBytes());
    }
    return !m_glyphs.IsEmpty();
}

const FntHistogram* CFntRange::GetHistogram() {
    if (!IsLoaded()) return nullptr;
    if (!m_histogram) {
        m_histogram = std::make_unique<FntHistogram>();
        for (const FntGlyph& glyph : m_glyphs) m_histogram->Add(glyph.record);
    }
    return m_histogram.get();
}

void CFntRange::FitLetters(uint32_t cellHeight, uint32_t threshold) {
    if (threshold == std::exchange(m_threshold, threshold)) return;
    for (FntGlyph& glyph : m_glyphs) {
        if (!glyph.isLetter) continue;
        std::array<uint32_t, 4> right{};
        glyph.left.fill(glyph.box.dims.x);
        FntForEachRun(glyph.record, [&](uint32_t x, uint32_t y, uint32_t count, uint8_t coverage) {
            if (coverage < threshold) return;
            const uint32_t band = std::min(4 * (glyph.box.top + y) / cellHeight, 3u);
            glyph.left[band] = std::min(glyph.left[band], x);
            right[band] = std::max(right[band], x + count);
        });
        for (size_t band = 0; band < 4; ++band) {
            glyph.width[band] = right[band] ? right[band] - glyph.left[band] : 0;
            if (!right[band]) glyph.left[band] = 0;
        }
    }
}

void CFntRange::Purge(uint32_t nowMs, uint32_t idleMs) {
    if (m_state != LOADED || nowMs - m_lastUseMs <= idleMs) return;
    m_state = REGISTERED;
    m_data = nullptr;
    m_glyphs.Free();
    m_histogram.reset();
}

void FntWriteGlyph(ByteArray& file, char16_t ch, Coord2u dims, std::span<const uint8_t> levels) {
    ASSERT(levels.size() == size_t{dims.x} * dims.y);
    TRect<uint32_t> ink = {dims.x, dims.y, 0, 0};
    for (uint32_t y = 0; y < dims.y; ++y)
        for (uint32_t x = 0; x < dims.x; ++x)
            if (levels[y * dims.x + x]) ink = MathRectUnion(ink, {x, y, x + 1, y + 1});
    if (!ink.x1) ink = {0, 0, 1, 1};
    // The room beside them belongs to all but letters.
    if (!FntIsLetter(ch)) ink.x0 = 0, ink.x1 = dims.x;

    const FntBox box = {ink.y0, ink.Size()};
    TArray<uint8_t> pixels;
    for (uint32_t y = ink.y0; y < ink.y1; ++y) pixels.Append(levels.subspan(y * dims.x + ink.x0, box.dims.x));
    FntWrite(file, box, pixels);
}
