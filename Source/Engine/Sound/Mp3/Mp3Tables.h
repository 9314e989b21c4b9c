// The constants of MPEG audio Layer III that are too long to stand in code.
#pragma once

#include <cstdint>

// Boundaries of the scale-factor bands, in spectral lines; the short ones in lines of one window.
struct Mp3Bands {
    uint16_t longStart[23];
    uint16_t shortStart[14];
};
// Indexed by version (MPEG-1, 2, 2.5) × 3 + sampling-frequency index.
extern const Mp3Bands MP3_BANDS[9];

// The synthesis window's coefficients, × 65536.
extern const int32_t MP3_SYNTHESIS_WINDOW[512];

struct Mp3Code {
    uint8_t length;
    uint16_t bits;
};
struct Mp3CodeBook {
    const Mp3Code* codes;  // of the pair x, y at x · size + y; null for a table that reads no bits
    uint8_t size;
    uint8_t linbits;
};
// 0 to 31 by table_select. 32 and 33 are the quadruples, whose values v w x y are the index's bits.
extern const Mp3CodeBook MP3_CODE_BOOKS[34];
