// How glyphs are stored: each is a record, a small grey picture in run lengths (RLE) that are written in half
// bytes. A glyph file is one record after the other, for consecutive characters, and nothing else.
#pragma once

#include <array>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

// A record has 16 levels. Most of them are bright: half-covered pixels must shine more than half as bright as
// whole ones to look right.
constexpr std::array<uint8_t, 16> FNT_INTENSITIES = {0,   102, 121, 141, 151, 165, 175, 189,
                                                     198, 206, 214, 222, 231, 239, 247, 255};

// The part of the character cell that a glyph covers. Rows count from the cell's top.
struct FntBox {
    uint32_t top = 0;
    Coord2u dims{};
};

struct FntSpan {
    uint8_t coverage;
    uint32_t count;  // of pixels, which may go on in the next rows
};

// Reads the record that the bytes start with. It never reads past their end, whatever they hold.
class CFntReader {
public:
    explicit CFntReader(std::span<const std::byte> bytes);

    const FntBox& GetBox() const { return m_box; }
    // False after the last pixel, and where the record is broken.
    bool Next(FntSpan& span) {
        if (!m_remaining) return false;
        if (m_isMixed) {
            m_level = ReadNibble();
            span.count = m_level == 0 || m_level == 15 ? ReadRun() : 1;
        } else {
            span.count = ReadRun();
        }
        span.coverage = FNT_INTENSITIES[m_level];
        m_level ^= 15;  // of two-level records, the only ones that keep it
        if (span.count > m_remaining || m_at > m_nibbleCount) return Break();
        m_remaining -= span.count;
        return true;
    }
    // Goes behind the last pixel without looking at any. False when the record is broken.
    bool SkipAll();
    // After the last pixel
    bool IsBroken() const { return m_isBroken; }
    size_t GetRecordBytes() const { return (m_at + 1) / 2; }

private:
    uint32_t ReadNibble() {
        const size_t at = m_at++;
        if (at >= m_nibbleCount) return 0;
        return static_cast<uint32_t>(m_bytes[at / 2]) >> (at % 2 * 4) & 15;
    }
    uint32_t ReadNumber();
    uint32_t ReadRun() {
        const uint32_t first = ReadNibble();
        return first < 15 ? first + 1 : ReadLongRun();
    }
    uint32_t ReadLongRun();
    bool Break();

    const std::byte* m_bytes;
    size_t m_nibbleCount;
    size_t m_at = 0;  // in half bytes
    FntBox m_box;
    uint32_t m_remaining = 0;
    uint32_t m_level = 0;
    bool m_isMixed = false;
    bool m_isBroken = false;
};

// Calls visit(x, y, count, coverage) for each run of equal pixels within a row of the box.
template <class Visit>
void FntForEachRun(std::span<const std::byte> record, Visit&& visit) {
    CFntReader reader(record);
    const uint32_t width = reader.GetBox().dims.x;
    uint32_t x = 0, y = 0;
    for (FntSpan span; reader.Next(span);)
        while (span.count) {
            const uint32_t count = std::min(span.count, width - x);
            visit(x, y, count, span.coverage);
            span.count -= count;
            x += count;
            if (x == width) x = 0, ++y;
        }
}

// Appends a record. `levels` has one value from 0 to 15 for each pixel of the box, whose sides are 1 to 2048.
void FntWrite(ByteArray& file, const FntBox& box, std::span<const uint8_t> levels);
