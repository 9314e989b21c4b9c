// The programs of the full-screen passes, as material files.
#pragma once

#include <span>

#include "Base/Rtl/Array.h"

enum EPostProgram : uint8_t {
    POST_PROGRAM_COPY,
    POST_PROGRAM_BRIGHT,
    POST_PROGRAM_BLUR_H,
    POST_PROGRAM_BLUR_V,
    POST_PROGRAM_BLOOM_FIRST,
    POST_PROGRAM_BLOOM_DOWN,
    POST_PROGRAM_BLOOM_UP,
    POST_PROGRAM_COMPOSITE,
    POST_PROGRAM_COMPOSITE_SCREEN,
    POST_PROGRAM_COMPOSITE_SATURATION,
    POST_PROGRAM_COMPOSITE_TINT,
    POST_PROGRAM_COMPOSITE_DISTORTION,  // for a grid
    POST_PROGRAM_MOTION_BLUR,
    POST_PROGRAM_TRANSFER,
    POST_PROGRAM_SSAO,
    POST_PROGRAM_FXAA,
    POST_PROGRAMS,
};
// The material file's bytes. They are made at the first call and stay.
std::span<const std::byte> PostProcGetProgram(EPostProgram program);
