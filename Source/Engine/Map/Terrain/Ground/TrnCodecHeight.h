// The heights of a Stripped terrain. Each chunk has a canonical Huffman code of its own over the Haar
// coefficients of its blocks of 4 x 4 samples. Any thread.
#pragma once

#include <array>

#include "Base/Rtl/Result.h"
#include "Engine/Map/Terrain/Ground/TrnGrid.h"

constexpr int32_t TRN_BLOCK_SIZE = 4;
constexpr uint32_t TRN_CODE_LENGTH_MAX = 18;
constexpr uint32_t TRN_SYMBOL_BITS = 10;
constexpr uint32_t TRN_SYMBOLS = 1 << TRN_SYMBOL_BITS;
constexpr uint32_t TRN_SYMBOL_ESCAPE = TRN_SYMBOLS - 1;  // the coefficient follows as plain bits
constexpr int32_t TRN_SYMBOL_ZERO = 512;                 // the others count from this one

// Row by row. The first coefficient is the block's mean.
using TrnHeightBlock = std::array<int32_t, TRN_BLOCK_SIZE * TRN_BLOCK_SIZE>;
TrnHeightBlock TrnCodecHeightTransform(TrnHeightBlock coefficients);

// Fills the grid, whose size says how much there is to read, and passes the bytes that it took.
Result<void> TrnCodecHeightDecode(ByteCursor& cursor, TTrnGrid<float>& heights);
