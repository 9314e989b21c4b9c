// The encoder for terrain heights: a Haar transform of each block, and a Huffman code for each chunk.
#include <queue>

#include "Engine/Map/Terrain/Ground/TrnBitStore.h"
#include "Engine/Map/Terrain/Ground/TrnCodecHeight.h"
#include "Sandbox/Content/Land/TerrainWriter.h"

namespace {

constexpr uint32_t COUNT_BITS = 11;  // a code length can apply to all symbols

// The inverse of the decoder's step.
void TransformLine(double* line, int32_t stride) {
    const double a = line[0], b = line[stride], c = line[2 * stride], d = line[3 * stride];
    line[0] = (a + b + c + d) / 4;
    line[stride] = (c + d - a - b) / 4;
    line[2 * stride] = (b - a) / 2;
    line[3 * stride] = (d - c) / 2;
}

TrnHeightBlock GetCoefficients(const TTrnGrid<float>& heights, Coord2i first) {
    std::array<double, TrnHeightBlock().size()> block;
    for (int32_t i = 0; i < std::ssize(block); ++i)
        block[i] = heights[first + Coord2i{i % TRN_BLOCK_SIZE, i / TRN_BLOCK_SIZE}];
    for (int32_t row = 0; row < TRN_BLOCK_SIZE; ++row) TransformLine(&block[row * TRN_BLOCK_SIZE], 1);
    for (int32_t column = 0; column < TRN_BLOCK_SIZE; ++column) TransformLine(&block[column], TRN_BLOCK_SIZE);
    TrnHeightBlock coefficients;
    std::ranges::transform(block, coefficients.begin(), [](double value) { return std::lround(value); });
    return coefficients;
}

uint32_t GetSymbol(int32_t coefficient) {
    return std::min<uint32_t>(coefficient + TRN_SYMBOL_ZERO, TRN_SYMBOL_ESCAPE);
}

// Numbers that are written as plain bits, relative to their minimum.
class CRawField {
public:
    void Add(int32_t value) {
        ASSERT(value >= INT16_MIN && value <= INT16_MAX);
        m_range = m_range ? std::pair(std::min(m_range->first, value), std::max(m_range->second, value))
                          : std::pair(value, value);
    }
    void WriteHeader(CTrnBitWriter& bits) const {
        bits.Write(16, static_cast<uint16_t>(m_range ? m_range->first : 0));
        bits.Write(4, GetBitCount() - 1);
    }
    void Write(CTrnBitWriter& bits, int32_t value) const {
        bits.Write(GetBitCount(), value - m_range->first);
    }

private:
    uint32_t GetBitCount() const {
        return m_range ? MathHighBitPos(m_range->second - m_range->first) + 1 : 1;
    }

    std::optional<std::pair<int32_t, int32_t>> m_range;
};

// A chunk has 960 symbols, so no code is longer than 14 bits.
class CHuffmanCode {
public:
    explicit CHuffmanCode(const std::array<uint32_t, TRN_SYMBOLS>& counts) {
        using Tree = std::pair<uint32_t, std::vector<uint32_t>>;  // total frequency, and the symbols
        std::priority_queue<Tree, std::vector<Tree>, std::greater<>> trees;
        for (uint32_t symbol = 0; symbol < TRN_SYMBOLS; ++symbol)
            if (counts[symbol]) trees.push({counts[symbol], {symbol}});
        do {
            Tree joined;
            for (int32_t i = 0; i < 2 && !trees.empty(); ++i, trees.pop()) {
                joined.first += trees.top().first;
                joined.second.insert(joined.second.end(), trees.top().second.begin(),
                                     trees.top().second.end());
            }
            for (const uint32_t symbol : joined.second) ++m_lengths[symbol];
            trees.push(std::move(joined));
        } while (trees.size() > 1);

        m_symbols = trees.top().second;
        std::ranges::sort(m_symbols, {},
                          [&](uint32_t symbol) { return std::pair(m_lengths[symbol], symbol); });
        for (uint32_t code = 0, length = 0; const uint32_t symbol : m_symbols) {
            code <<= m_lengths[symbol] - std::exchange(length, m_lengths[symbol]);
            m_codes[symbol] = code++;
        }
    }

    void WriteTable(CTrnBitWriter& bits) const {
        bits.Write(8, COUNT_BITS - 1);
        for (uint32_t length = 1; length <= TRN_CODE_LENGTH_MAX; ++length)
            bits.Write(COUNT_BITS, static_cast<uint32_t>(std::ranges::count(m_lengths, length)));
        for (const uint32_t symbol : m_symbols) bits.Write(TRN_SYMBOL_BITS, symbol);
    }
    void Write(CTrnBitWriter& bits, uint32_t symbol) const { bits.Write(m_lengths[symbol], m_codes[symbol]); }

private:
    std::vector<uint32_t> m_symbols;  // sorted by code
    std::array<uint32_t, TRN_SYMBOLS> m_lengths{}, m_codes{};
};

void EncodeChunk(const TTrnGrid<float>& heights, Coord2i first, CTrnBitWriter& bits) {
    TArray<TrnHeightBlock> blocks;
    CRawField means, escapes;
    std::array<uint32_t, TRN_SYMBOLS> counts{};
    MapForEachCell({0, 0, CHUNK_SIZE / TRN_BLOCK_SIZE, CHUNK_SIZE / TRN_BLOCK_SIZE}, [&](Coord2i block) {
        blocks.Add(GetCoefficients(heights, first + block * TRN_BLOCK_SIZE));
        means.Add(blocks.Top()[0]);
        for (const int32_t coefficient : std::span(blocks.Top()).subspan(1)) {
            ++counts[GetSymbol(coefficient)];
            if (GetSymbol(coefficient) == TRN_SYMBOL_ESCAPE) escapes.Add(coefficient);
        }
    });

    const CHuffmanCode code(counts);
    means.WriteHeader(bits);
    escapes.WriteHeader(bits);
    code.WriteTable(bits);
    for (const TrnHeightBlock& block : blocks) {
        means.Write(bits, block[0]);
        for (const int32_t coefficient : std::span(block).subspan(1)) {
            code.Write(bits, GetSymbol(coefficient));
            if (GetSymbol(coefficient) == TRN_SYMBOL_ESCAPE) escapes.Write(bits, coefficient);
        }
    }
    bits.Align();
}

}  // namespace

ByteArray TerrainEncodeHeights(const TTrnGrid<float>& heights) {
    CTrnBitWriter bits;
    MapForEachCell({0, 0, heights.GetDims().x / CHUNK_SIZE, heights.GetDims().y / CHUNK_SIZE},
                   [&](Coord2i chunk) { EncodeChunk(heights, chunk * CHUNK_SIZE, bits); });
    return bits.Finish();
}
