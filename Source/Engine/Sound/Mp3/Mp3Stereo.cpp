#include "Engine/Sound/Mp3/Mp3Stereo.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Base/Rtl/Float4.h"

namespace {

constexpr float SQRT_HALF = 0.70710678f;
constexpr uint8_t NOT_INTENSITY = 255;
constexpr uint8_t CENTER_MPEG1 = 3, CENTER_MPEG2 = 0;  // the positions that are equally loud on both sides

struct StereoFactors {
    float left, right;
};

StereoFactors IntensityFactors(const Mp3Header& header, bool isScaleFine, uint8_t position) {
    if (header.isMpeg1) {
        const float ratio = std::tan(static_cast<float>(position) * 0.26179939f);
        return {ratio / (1 + ratio), 1 / (1 + ratio)};
    }
    const float step = isScaleFine ? 0.70710678f : 0.84089642f;
    if (position & 1) return {std::pow(step, static_cast<float>((position + 1) / 2)), 1};
    return {1, std::pow(step, static_cast<float>(position / 2))};
}

// The right channel's intensity position of every band; bands at or below its last sounding line, for short
// blocks that of each window, have none.
std::array<uint8_t, MP3_BANDS_MAX> IntensityPositions(const Mp3Header& header, const Mp3BandList& list,
                                                      const Mp3Scales& scales, const float* right) {
    auto sounds = [&](const Mp3Band& band) {
        return std::any_of(right + band.start, right + band.start + band.width,
                           [](float x) { return x != 0; });
    };
    int lastLong = -1;
    int lastShort[3] = {-1, -1, -1};
    for (int i = 0; i < list.count; ++i) {
        const Mp3Band& band = list.bands[i];
        if (sounds(band)) (band.isShort ? lastShort[band.window] : lastLong) = i;
    }
    // The long part of a mixed block takes part only when nothing sounds above it.
    if (list.longCount < list.count && *std::max_element(lastShort, lastShort + 3) >= 0)
        lastLong = list.longCount;

    std::array<uint8_t, MP3_BANDS_MAX> positions;
    positions.fill(NOT_INTENSITY);
    for (int i = 0; i < list.count; ++i) {
        const Mp3Band& band = list.bands[i];
        const int lastSounding = band.isShort ? lastShort[band.window] : lastLong;
        if (i <= lastSounding) continue;
        // The last band has no scale factor, and goes with the one before if that has a position.
        const int step = band.isShort ? 3 : 1;
        const int source = i + step >= list.count ? i - step : i;
        if (source <= lastSounding) {
            positions[static_cast<size_t>(i)] = header.isMpeg1 ? CENTER_MPEG1 : CENTER_MPEG2;
            continue;
        }
        const uint8_t position = scales.values[source];
        const bool isMarked = position == scales.notIntensity[source] || (header.isMpeg1 && position > 7);
        if (!isMarked) positions[static_cast<size_t>(i)] = position;
    }
    return positions;
}

void MidSide(float* left, float* right, int count) {
    for (int i = 0; i < count; i += 2) {
        for (int k = i; k < i + 2; ++k) {
            const float mid = left[k], side = right[k];
            left[k] = (mid + side) * SQRT_HALF;
            right[k] = (mid - side) * SQRT_HALF;
        }
    }
}

}  // namespace

void Mp3StereoApply(const Mp3Header& header, const Mp3Granule& left, const Mp3Granule& right,
                    const Mp3Scales& rightScales, int rightCount, float* leftSpectrum, float* rightSpectrum) {
    if (!header.isIntensity) {
        if (!header.isMidSide) return;
        for (int i = 0; i < MP3_LINES; i += 4) {
            const Float4 mid = Load4(leftSpectrum + i), side = Load4(rightSpectrum + i);
            Store4(leftSpectrum + i, (mid + side) * SQRT_HALF);
            Store4(rightSpectrum + i, (mid - side) * SQRT_HALF);
        }
        return;
    }
    const Mp3BandList& list = Mp3GetBands(header, left);
    std::fill(rightSpectrum + rightCount, rightSpectrum + MP3_LINES, 0.0f);
    const auto positions = IntensityPositions(header, list, rightScales, rightSpectrum);
    for (int i = 0; i < list.count; ++i) {
        const Mp3Band& band = list.bands[i];
        float *l = leftSpectrum + band.start, *r = rightSpectrum + band.start;
        const uint8_t position = positions[static_cast<size_t>(i)];
        if (position != NOT_INTENSITY) {
            const StereoFactors factors = IntensityFactors(header, right.scaleCompress & 1, position);
            for (int k = 0; k < band.width; ++k) {
                r[k] = l[k] * factors.right;
                l[k] *= factors.left;
            }
        } else if (header.isMidSide) {
            MidSide(l, r, band.width);
        }
    }
}

void Mp3Reorder(const Mp3BandList& list, float* spectrum) {
    float ordered[MP3_LINES];
    const int first = list.longCount ? list.bands[list.longCount].start : 0;
    for (int i = list.longCount; i < list.count; ++i) {
        const Mp3Band& band = list.bands[i];
        for (int k = 0; k < band.width; ++k) {
            const int line = band.shortStart + k;
            ordered[18 * (line / 6) + 6 * band.window + line % 6] = spectrum[band.start + k];
        }
    }
    std::copy(ordered + first, ordered + MP3_LINES, spectrum + first);
}
