// The bands of a granule with their scale factors. A band of a short block counts once for each of its three
// windows, so that the list follows the order of the spectrum in the stream.
#pragma once

#include "Engine/Sound/Mp3/Mp3Bits.h"
#include "Engine/Sound/Mp3/Mp3Header.h"

struct Mp3Band {
    uint16_t start;  // position in the stream's order
    uint16_t width;
    uint8_t window;  // 0 to 2 for short bands
    bool isShort;
    uint16_t shortStart;  // first line within its window
};

constexpr int MP3_BANDS_MAX = 39;

struct Mp3BandList {
    int count;
    int longCount;
    Mp3Band bands[MP3_BANDS_MAX];
};
const Mp3BandList& Mp3GetBands(const Mp3Header& header, const Mp3Granule& granule);

struct Mp3Scales {
    uint8_t values[MP3_BANDS_MAX];
    // The value that says "not intensity-coded" in the right channel, for each band.
    uint8_t notIntensity[MP3_BANDS_MAX];
    bool preflag;
};

// `scales` holds the first granule's when the second is read, since it may take some over.
void Mp3ScalesRead(CMp3Bits& bits, const Mp3Header& header, const Mp3Granule& granule,
                   bool isIntensityChannel, uint8_t reuse, Mp3Scales& scales);
// The factor of every value in each band.
void Mp3ScalesToGains(const Mp3BandList& list, const Mp3Granule& granule, const Mp3Scales& scales,
                      float* gains);
