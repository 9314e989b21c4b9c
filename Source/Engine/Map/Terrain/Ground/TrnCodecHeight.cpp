#include "Engine/Map/Terrain/Ground/TrnCodecHeight.h"

#include <bitset>

#include "Engine/Map/Terrain/Ground/TrnBitStore.h"

namespace {

class CTrnHuffman {
public:
    Result<void> ReadLengths(CTrnBitReader& reader) {
        const uint32_t countBits = reader.Read(8) + 1;
        if (countBits > 31) return Fail("height code's counts are too wide");
        uint32_t symbolCount = 0;
        uint64_t code = 0;
        for (uint32_t length = 1; length <= TRN_CODE_LENGTH_MAX; ++length, code *= 2) {
            const uint32_t count = reader.Read(countBits);
            m_lengths[length] = {symbolCount, static_cast<uint32_t>(code), count};
            symbolCount += count;
            code += count;
            if (code > 1u << length || symbolCount > TRN_SYMBOLS)
                return Fail("height code has too many symbols");
        }
        if (reader.GetBitsLeft() <= symbolCount * TRN_SYMBOL_BITS) return Fail("height code cut short");

        std::bitset<TRN_SYMBOLS> seen;
        for (uint16_t& symbol : std::span(m_symbols).first(symbolCount)) {
            symbol = static_cast<uint16_t>(reader.Read(TRN_SYMBOL_BITS));
            if (seen[symbol]) return Fail("height code repeats a symbol");
            seen[symbol] = true;
        }
        BuildFastTable();
        return {};
    }

    // Bits that are no code give symbol 0.
    uint32_t Decode(CTrnBitReader& reader) const {
        if (const Entry entry = m_fast[reader.Peek(FAST_BITS)]; entry.length) {
            reader.Consume(entry.length);
            return entry.symbol;
        }
        for (uint32_t length = FAST_BITS + 1; length <= TRN_CODE_LENGTH_MAX; ++length) {
            const uint32_t index = reader.Peek(length) - m_lengths[length].firstCode;
            if (index >= m_lengths[length].count) continue;
            reader.Consume(length);
            return m_symbols[m_lengths[length].firstIndex + index];
        }
        reader.Consume(TRN_CODE_LENGTH_MAX);
        return 0;
    }

private:
    static constexpr uint32_t FAST_BITS = 8;

    struct Entry {
        uint16_t symbol, length;
    };
    struct Length {
        uint32_t firstIndex, firstCode, count;
    };

    void BuildFastTable() {
        for (uint16_t length = 1; length <= FAST_BITS; ++length) {
            const auto [firstIndex, firstCode, count] = m_lengths[length];
            const uint32_t spread = 1u << (FAST_BITS - length);
            for (uint32_t i = 0; i < count; ++i)
                std::fill_n(&m_fast[(firstCode + i) * spread], spread,
                            Entry{m_symbols[firstIndex + i], length});
        }
    }

    std::array<Length, TRN_CODE_LENGTH_MAX + 1> m_lengths;
    std::array<uint16_t, TRN_SYMBOLS> m_symbols;
    std::array<Entry, 1 << FAST_BITS> m_fast{};
};

// Numbers that are stored as plain bits, counted from a base.
struct RawField {
    explicit RawField(CTrnBitReader& reader)
        : base(static_cast<int16_t>(reader.Read(16))), bitCount(reader.Read(4) + 1) {}
    int32_t Read(CTrnBitReader& reader) const { return base + static_cast<int32_t>(reader.Read(bitCount)); }

    int32_t base;
    uint32_t bitCount;
};

void TransformLine(int32_t* line, int32_t stride) {
    const int32_t p = line[0], q = line[stride], s = line[2 * stride], t = line[3 * stride];
    line[0] = p - q - s;
    line[stride] = p - q + s;
    line[2 * stride] = p + q - t;
    line[3 * stride] = p + q + t;
}

Result<void> DecodeChunk(CTrnBitReader& reader, Coord2i first, TTrnGrid<float>& heights) {
    const RawField mean(reader), escape(reader);
    CTrnHuffman code;
    TRY(code.ReadLengths(reader));
    for (int32_t y = 0; y < CHUNK_SIZE; y += TRN_BLOCK_SIZE) {
        for (int32_t x = 0; x < CHUNK_SIZE; x += TRN_BLOCK_SIZE) {
            TrnHeightBlock block = {mean.Read(reader)};
            for (int32_t& coefficient : std::span(block).subspan(1)) {
                if (!reader.GetBitsLeft()) return Fail("heights cut short");
                const uint32_t symbol = code.Decode(reader);
                coefficient = symbol == TRN_SYMBOL_ESCAPE ? escape.Read(reader)
                                                          : static_cast<int32_t>(symbol) - TRN_SYMBOL_ZERO;
            }
            block = TrnCodecHeightTransform(block);
            for (int32_t row = 0; row < TRN_BLOCK_SIZE; ++row)
                std::copy_n(&block[row * TRN_BLOCK_SIZE], TRN_BLOCK_SIZE,
                            &heights[first + Coord2i{x, y + row}]);
        }
    }
    reader.Align();
    return {};
}

}  // namespace

TrnHeightBlock TrnCodecHeightTransform(TrnHeightBlock block) {
    for (int32_t column = 0; column < TRN_BLOCK_SIZE; ++column) TransformLine(&block[column], TRN_BLOCK_SIZE);
    for (int32_t row = 0; row < TRN_BLOCK_SIZE; ++row) TransformLine(&block[row * TRN_BLOCK_SIZE], 1);
    return block;
}

Result<void> TrnCodecHeightDecode(ByteCursor& cursor, TTrnGrid<float>& heights) {
    CTrnBitReader reader(*ByteCursor(cursor).ReadBytes(cursor.Remaining()));
    for (int32_t y = 0; y < heights.GetDims().y; y += CHUNK_SIZE)
        for (int32_t x = 0; x < heights.GetDims().x; x += CHUNK_SIZE)
            TRY(DecodeChunk(reader, {x, y}, heights));
    heights.FillBorder();
    cursor.Skip(reader.GetBytesUsed());
    return {};
}
