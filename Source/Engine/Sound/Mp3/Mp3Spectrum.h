// Huffman decoding: reads a granule's 576 spectral values, already scaled.
#pragma once

#include "Engine/Sound/Mp3/Mp3Scale.h"

constexpr int MP3_LINES = 576;

// Returns how many values the stream gave; those behind are zero. `dataEnd` is the bit position where the
// granule's data ends.
int Mp3SpectrumRead(CMp3Bits& bits, const Mp3Header& header, const Mp3Granule& granule, const float* gains,
                    size_t dataEnd, float* spectrum);
