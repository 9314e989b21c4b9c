// How a sequence is played.
#pragma once

#include <cstdint>

enum EModelPlayFlags : uint32_t {
    MODEL_PLAY_FROM_END = 0x1,
    MODEL_PLAY_CUT = 0x2,   // without a cross-fade; it also ends a blend
    MODEL_PLAY_ONCE = 0x4,  // holds at the end
    MODEL_PLAY_FROZEN = 0x8,
    MODEL_PLAY_CONTINUE = 0x10,  // a sequence that plays already only takes the new flags
};
