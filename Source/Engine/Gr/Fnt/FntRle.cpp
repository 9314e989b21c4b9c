#include "Engine/Gr/Fnt/FntRle.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr uint32_t NUMBER_MAX = 2047;

// What three half bytes of a record with many levels tell, up to the first run that isn't whole in them.
// Large files are skimmed from end to end for where their records begin, which goes three times as fast this
// way.
struct Skim {
    uint8_t nibbles, pixels;
};
constexpr auto SKIMS = [] {
    std::array<Skim, 4096> skims{};
    for (uint32_t window = 0; window < skims.size(); ++window) {
        const std::array<uint32_t, 3> nibbles = {window & 15, window >> 4 & 15, window >> 8};
        uint32_t at = 0, pixels = 0;
        while (at < 3) {
            if (nibbles[at] > 0 && nibbles[at] < 15) {
                ++at, ++pixels;
            } else if (at < 2 && nibbles[at + 1] < 15) {
                pixels += nibbles[at + 1] + 1;
                at += 2;
            } else {
                break;
            }
        }
        skims[window] = {static_cast<uint8_t>(at), static_cast<uint8_t>(pixels)};
    }
    return skims;
}();

class CNibbleWriter {
public:
    explicit CNibbleWriter(ByteArray& bytes) : m_bytes(bytes) {}

    void Write(uint32_t nibble) {
        if (m_isHigh)
            m_bytes.Top() |= static_cast<std::byte>(nibble << 4);
        else
            m_bytes.Add(static_cast<std::byte>(nibble));
        m_isHigh = !m_isHigh;
    }
    void WriteNumber(uint32_t number) {
        ASSERT(number <= NUMBER_MAX);
        if (number < 8) return Write(number);
        Write(8 | (number & 7));
        if (number < 15 * 8) return Write(number >> 3);
        Write(15);
        Write(number >> 3 & 15);
        Write(number >> 7);
    }
    void WriteRun(size_t count) {
        if (count <= 15) return Write(static_cast<uint32_t>(count - 1));
        Write(15);
        for (count -= 16; count >= 15; count -= 15) Write(15);
        Write(static_cast<uint32_t>(count));
    }

private:
    ByteArray& m_bytes;
    bool m_isHigh = false;
};

}  // namespace

CFntReader::CFntReader(std::span<const std::byte> bytes)
    : m_bytes(bytes.data()), m_nibbleCount(bytes.size() * 2) {
    m_box.top = ReadNumber();
    m_box.dims.x = ReadNumber() + 1;
    m_box.dims.y = ReadNumber() + 1;
    m_level = ReadNibble();
    m_isMixed = m_level == 1;
    m_remaining = m_box.dims.x * m_box.dims.y;
    if (m_at > m_nibbleCount || (m_level > 1 && m_level < 15)) Break();
}

bool CFntReader::SkipAll() {
    FntSpan span;
    do {
        while (m_isMixed && m_at / 2 + 2 <= m_nibbleCount / 2) {
            uint16_t window;
            std::memcpy(&window, m_bytes + m_at / 2, sizeof(window));
            const auto [nibbles, pixels] = SKIMS[window >> m_at % 2 * 4 & 0xFFF];
            if (!nibbles || pixels > m_remaining) break;
            m_at += nibbles;
            m_remaining -= pixels;
        }
    } while (Next(span));
    return !m_isBroken;
}

uint32_t CFntReader::ReadNumber() {
    const uint32_t low = ReadNibble();
    if (low < 8) return low;
    const uint32_t middle = ReadNibble();
    if (middle < 15) return (low & 7) + middle * 8;
    const uint32_t high = ReadNibble();
    return (low & 7) + high * 8 + ReadNibble() * 128;
}

uint32_t CFntReader::ReadLongRun() {
    uint32_t run = 16;
    for (;;) {
        const uint32_t more = ReadNibble();
        run += more;
        if (more < 15 || run > m_remaining) return run;
    }
}

bool CFntReader::Break() {
    m_remaining = 0;
    m_isBroken = true;
    return false;
}

void FntWrite(ByteArray& file, const FntBox& box, std::span<const uint8_t> levels) {
    ASSERT(box.dims.x && box.dims.y && levels.size() == size_t{box.dims.x} * box.dims.y);
    CNibbleWriter writer(file);
    writer.WriteNumber(box.top);
    writer.WriteNumber(box.dims.x - 1);
    writer.WriteNumber(box.dims.y - 1);
    const bool isMixed = std::ranges::any_of(levels, [](uint8_t level) { return level > 0 && level < 15; });
    writer.Write(isMixed ? 1 : levels[0]);
    for (size_t at = 0; at < levels.size();) {
        const uint8_t level = levels[at];
        ASSERT(level < 16);
        if (isMixed) writer.Write(level);
        size_t end = at + 1;
        if (level == 0 || level == 15) {
            while (end < levels.size() && levels[end] == level) ++end;
            writer.WriteRun(end - at);
        }
        at = end;
    }
}
