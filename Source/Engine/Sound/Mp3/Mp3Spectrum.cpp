#include "Engine/Sound/Mp3/Mp3Spectrum.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <vector>

#include "Engine/Sound/Mp3/Mp3Tables.h"

namespace {

// A look-up takes the next ROOT_BITS bits. An entry is the pair and its code's length, or, for longer codes,
// where the table for the bits behind stands and how many these are.
constexpr int ROOT_BITS = 8;

struct Entry {
    uint16_t value;  // x in the high four bits of a byte, y in the low ones; or the further table's offset
    uint8_t length;
    uint8_t moreBits;  // of the further table; 0 for a pair
};

// Most pairs with their signs are short enough to be looked up whole.
constexpr int FAST_BITS = 10;
struct alignas(4) FastPair {
    int8_t x, y;
    uint8_t length;  // 0 when the pair is longer
};
// A quadruple always is.
struct alignas(8) Quadruple {
    int8_t values[4];
    uint8_t length;
};

struct Table {
    std::vector<FastPair> fast;
    std::vector<Entry> entries;
    uint32_t linbits = 0;
};

void AddFastPair(Table& table, const Mp3Code& code, int x, int y) {
    const int length = code.length + (x != 0) + (y != 0);
    if (length > FAST_BITS || (table.linbits && (x == 15 || y == 15))) return;
    for (int signs = 0; signs < 1 << (length - code.length); ++signs) {
        const bool isXNegative = x && (signs >> (y != 0) & 1), isYNegative = y && (signs & 1);
        const FastPair pair = {static_cast<int8_t>(isXNegative ? -x : x),
                               static_cast<int8_t>(isYNegative ? -y : y), static_cast<uint8_t>(length)};
        const int bits = code.bits << (length - code.length) | signs;
        const auto start = table.fast.begin() + (bits << (FAST_BITS - length));
        std::fill(start, start + (1 << (FAST_BITS - length)), pair);
    }
}

Table MakeTable(const Mp3CodeBook& book) {
    Table table;
    table.linbits = book.linbits;
    if (!book.codes) return table;
    const int count = book.size * book.size;
    table.fast.resize(1 << FAST_BITS);
    table.entries.resize(1 << ROOT_BITS);
    int longest[1 << ROOT_BITS] = {};
    auto prefix = [](const Mp3Code& code) { return code.bits >> (code.length - ROOT_BITS); };
    for (int i = 0; i < count; ++i)
        if (book.codes[i].length > ROOT_BITS)
            longest[prefix(book.codes[i])] =
                std::max<int>(longest[prefix(book.codes[i])], book.codes[i].length);
    for (int i = 0; i < 1 << ROOT_BITS; ++i) {
        if (!longest[i]) continue;
        const int moreBits = longest[i] - ROOT_BITS;
        table.entries[static_cast<size_t>(i)] = {static_cast<uint16_t>(table.entries.size()), ROOT_BITS,
                                                 static_cast<uint8_t>(moreBits)};
        table.entries.resize(table.entries.size() + (size_t(1) << moreBits));
    }
    for (int i = 0; i < count; ++i) {
        const Mp3Code code = book.codes[i];
        AddFastPair(table, code, i / book.size, i % book.size);
        size_t first = 0;
        int bits = ROOT_BITS, length = code.length;
        if (length > ROOT_BITS) {
            const Entry& further = table.entries[static_cast<size_t>(prefix(code))];
            first = further.value;
            bits = further.moreBits;
            length -= ROOT_BITS;
        }
        const auto value = static_cast<uint16_t>(i / book.size << 4 | i % book.size);
        const size_t start =
            first + (static_cast<size_t>(code.bits & ((1 << length) - 1)) << (bits - length));
        for (size_t k = 0; k < size_t(1) << (bits - length); ++k)
            table.entries[start + k] = {value, static_cast<uint8_t>(length), 0};
    }
    return table;
}

std::array<Quadruple, 1 << FAST_BITS> MakeQuadruples(const Mp3CodeBook& book) {
    std::array<Quadruple, 1 << FAST_BITS> table;
    for (int i = 0; i < 16; ++i) {
        const Mp3Code code = book.codes[i];
        const int length = code.length + std::popcount(static_cast<uint32_t>(i));
        for (int signs = 0; signs < 1 << (length - code.length); ++signs) {
            Quadruple quadruple{{}, static_cast<uint8_t>(length)};
            int sign = length - code.length;
            for (int k = 0; k < 4; ++k)
                if (i & 8 >> k) quadruple.values[k] = signs >> --sign & 1 ? -1 : 1;
            const int bits = code.bits << (length - code.length) | signs;
            const auto start = table.begin() + (bits << (FAST_BITS - length));
            std::fill(start, start + (1 << (FAST_BITS - length)), quadruple);
        }
    }
    return table;
}

struct Tables {
    std::array<Table, 32> books;
    std::array<std::array<Quadruple, 1 << FAST_BITS>, 2> quadruples;
    std::array<float, 8207> power;      // x^(4/3)
    std::array<float, 31> signedPower;  // the same for −15 to 15

    Tables() {
        for (size_t i = 0; i < books.size(); ++i) books[i] = MakeTable(MP3_CODE_BOOKS[i]);
        for (size_t i = 0; i < 2; ++i) quadruples[i] = MakeQuadruples(MP3_CODE_BOOKS[32 + i]);
        for (size_t x = 0; x < power.size(); ++x)
            power[x] = static_cast<float>(std::pow(static_cast<double>(x), 4.0 / 3.0));
        for (size_t x = 0; x < 16; ++x) {
            signedPower[15 - x] = -power[x];
            signedPower[15 + x] = power[x];
        }
    }
};

const Tables& GetTables() {
    static const Tables s_tables;
    return s_tables;
}

inline uint32_t ReadCode(CMp3Bits& bits, const Entry* entries) {
    Entry entry = entries[bits.Window() >> (64 - ROOT_BITS)];
    if (entry.moreBits) {
        bits.Skip(ROOT_BITS);
        entry = entries[entry.value + (bits.Window() >> (64 - entry.moreBits))];
    }
    bits.Skip(entry.length);
    return entry.value;
}

inline float ReadSigned(CMp3Bits& bits, uint32_t magnitude, float scaled) {
    const uint32_t hasSign = magnitude != 0;
    const auto sign = static_cast<uint32_t>(bits.Window() >> 63) & hasSign;
    bits.Skip(hasSign);
    return std::bit_cast<float>(std::bit_cast<uint32_t>(scaled) ^ sign << 31);
}

inline float ReadLong(CMp3Bits& bits, uint32_t magnitude, const Tables& tables, uint32_t linbits,
                      float gain) {
    if (magnitude == 15 && linbits) {
        magnitude += static_cast<uint32_t>(bits.Window() >> (64 - linbits));
        bits.Skip(linbits);
    }
    return ReadSigned(bits, magnitude, tables.power[magnitude] * gain);
}

void ReadPairs(CMp3Bits& stream, const Table& table, const Tables& tables, float gain, float* at,
               const float* end) {
    const FastPair* fast = table.fast.data();
    const float* power = tables.signedPower.data() + 15;
    CMp3Bits bits = stream;  // of its own, so that it stays in registers
    for (; at < end; at += 2) {
        bits.Refill();
        const FastPair pair = fast[bits.Window() >> (64 - FAST_BITS)];
        if (pair.length) [[likely]] {
            bits.Skip(pair.length);
            at[0] = power[pair.x] * gain;
            at[1] = power[pair.y] * gain;
        } else {
            const uint32_t values = ReadCode(bits, table.entries.data());
            at[0] = ReadLong(bits, values >> 4, tables, table.linbits, gain);
            at[1] = ReadLong(bits, values & 15, tables, table.linbits, gain);
        }
    }
    stream = bits;
}

}  // namespace

int Mp3SpectrumRead(CMp3Bits& bits, const Mp3Header& header, const Mp3Granule& granule, const float* gains,
                    size_t dataEnd, float* spectrum) {
    const Tables& tables = GetTables();
    const Mp3Bands& bands = MP3_BANDS[header.BandIndex()];
    const Mp3BandList& list = Mp3GetBands(header, granule);

    const int bigEnd = std::min<int>(granule.bigValues * 2, MP3_LINES);
    int regionEnds[3] = {0, MP3_LINES, MP3_LINES};
    if (!granule.isWindowSwitched) {
        regionEnds[0] = bands.longStart[granule.regionCounts[0] + 1];
        regionEnds[1] = bands.longStart[std::min(granule.regionCounts[0] + granule.regionCounts[1] + 2, 22)];
    } else if (granule.IsShort() && !granule.isMixed) {
        regionEnds[0] = 3 * bands.shortStart[3];
    } else {
        regionEnds[0] = bands.longStart[8];
    }

    // Bands and regions end at even places, so a pair never lies in two.
    int at = 0, band = 0, bandEnd = list.bands[0].width;
    for (int region = 0; region < 3; ++region) {
        const Table& table = tables.books[granule.tables[region]];
        const int regionEnd = std::min(regionEnds[region], bigEnd);
        while (at < regionEnd) {
            while (at >= bandEnd) bandEnd += list.bands[++band].width;
            const int end = std::min(regionEnd, bandEnd);
            if (table.entries.empty())
                std::fill(spectrum + at, spectrum + end, 0.0f);
            else
                ReadPairs(bits, table, tables, gains[band], spectrum + at, spectrum + end);
            at = end;
        }
    }

    const Quadruple* quadruples = tables.quadruples[granule.countTable].data();
    CMp3Bits tail = bits;
    while (at + 4 <= MP3_LINES && tail.Position() < dataEnd) {
        tail.Refill();
        const Quadruple& quadruple = quadruples[tail.Window() >> (64 - FAST_BITS)];
        tail.Skip(quadruple.length);
        if (tail.Position() > dataEnd) break;  // its last bits are others' data
        for (int k = 0; k < 4; k += 2, at += 2) {
            while (at >= bandEnd) bandEnd += list.bands[++band].width;
            spectrum[at] = static_cast<float>(quadruple.values[k]) * gains[band];
            spectrum[at + 1] = static_cast<float>(quadruple.values[k + 1]) * gains[band];
        }
    }
    std::fill(spectrum + at, spectrum + MP3_LINES, 0.0f);
    return at;
}
