// How loud a sound is to the ear: its integrated loudness after EBU R 128, in LUFS.
#pragma once

#include <span>

#include "Base/Rtl/Array.h"

// A sound shorter than 0.4 seconds counts as if silence followed.
float LoudnessMeasure(std::span<const TArray<float>> channels, uint32_t rate);
