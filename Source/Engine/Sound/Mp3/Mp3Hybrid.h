// Alias reduction and the IMDCT: from 576 spectral lines to 18 samples in each of 32 subbands.
#pragma once

#include "Base/Rtl/Float4.h"
#include "Engine/Sound/Mp3/Mp3Header.h"

constexpr int MP3_SUBBANDS = 32;
constexpr int MP3_SLOTS = 18;

// What one granule leaves for the next. Four subbands lie side by side, as everywhere here.
struct Mp3Overlap {
    Float4 values[MP3_SUBBANDS / 4][MP3_SLOTS];
};

// `count` lines from the start may be nonzero; the spectrum is used up. Sample s of subband b goes to
// out[b][s], each row being `stride` floats long.
void Mp3HybridRun(const Mp3Granule& granule, int count, float* spectrum, Mp3Overlap& overlap, float* out,
                  size_t stride);
