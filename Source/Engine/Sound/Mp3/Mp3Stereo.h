// Undoes joint stereo, and puts the lines of short blocks into the order of the filter bank.
#pragma once

#include "Engine/Sound/Mp3/Mp3Spectrum.h"

// `rightCount` values of the right spectrum came from the stream. Both spectra are changed in place.
void Mp3StereoApply(const Mp3Header& header, const Mp3Granule& left, const Mp3Granule& right,
                    const Mp3Scales& rightScales, int rightCount, float* leftSpectrum, float* rightSpectrum);

// Afterwards each subband of 18 lines holds six of each window, one window after the other.
void Mp3Reorder(const Mp3BandList& list, float* spectrum);
